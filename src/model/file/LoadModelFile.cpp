/*
 * Opens a model file, checks its version byte and has the parser turn it into a result. Load does
 * this on the calling thread, while LoadModelAsync runs the same static Read as a job and passes
 * progress back to the main thread. Read turns exceptions into an Outcome with a state, and
 * LoadModelAsync turns a cancelled or failed state back into an exception for its caller.
 */
#include "model/file/LoadModelFile.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include "engine/core/Log.h"
#include "engine/core/Tasks.h"
#include "model/file/ModelFileParser.h"
#include "model/file/ModelFormat.h"

namespace brindlow {
namespace {

// Read rather than mapped: a mapped file that is cut while in use would end the program.
class OpenFile final : public ByteSource {
 public:
  explicit OpenFile(const std::string& name) : descriptor_(open(name.c_str(), O_RDONLY | O_CLOEXEC)) {
    struct stat status {};
    if (descriptor_ < 0 || fstat(descriptor_, &status) != 0) {
      throw std::system_error(errno, std::generic_category(), "Failed to open " + name);
    }
    size_ = static_cast<uint64_t>(status.st_size);
    // Only a hint to the kernel to read ahead, so its result is not looked at.
    posix_fadvise(descriptor_, 0, 0, POSIX_FADV_SEQUENTIAL);
  }
  ~OpenFile() override {
    if (descriptor_ >= 0) close(descriptor_);
  }
  // A copy would close the same descriptor a second time.
  OpenFile(const OpenFile&) = delete;
  OpenFile& operator=(const OpenFile&) = delete;

  uint64_t Size() const override { return size_; }

  // pread takes the offset as an argument and leaves the shared file position alone, so threads
  // don't disturb each other. It may deliver less than asked for, hence the loop.
  void Read(uint64_t offset, std::span<std::byte> target) const override {
    while (!target.empty()) {
      ssize_t count = pread(descriptor_, target.data(), target.size(), static_cast<off_t>(offset));
      if (count < 0 && errno == EINTR) continue;
      // Zero means the end of the file, which is reached here when the file became shorter after
      // size_ was taken.
      if (count <= 0) throw std::runtime_error("The model file could not be read to its end");
      offset += static_cast<uint64_t>(count);
      target = target.subspan(static_cast<size_t>(count));
    }
  }

 private:
  int descriptor_;
  uint64_t size_ = 0;
};

}  // namespace

// Empties the shared objects themselves, so everyone who holds them sees them cleared. A default
// result has neither.
void LoadModelFileResult::Clear() {
  if (details_) details_->Clear();
  if (assembly_) assembly_->Clear();
}

LoadModelFile::LoadModelFile(std::string fileName) : fileName_(std::move(fileName)) {
  if (fileName_.empty()) throw std::invalid_argument("Invalid file name");
  std::error_code ignored;
  // With an error code the check returns false instead of throwing, so a missing or unreachable
  // path ends in the same invalid_argument.
  if (!std::filesystem::is_regular_file(fileName_, ignored)) {
    throw std::invalid_argument("Failed to access file " + fileName_);
  }
}

void LoadModelFile::Load(bool isDoubleSided, std::stop_token cancel, const ProgressHandler& progress) {
  outcome_.state = EProcessingState::Processing;
  outcome_ = Read(fileName_, isDoubleSided, cancel, progress);
}

engine::Task<LoadModelFileResult> LoadModelFile::LoadModelAsync(bool isDoubleSided, std::stop_token cancel,
                                                                ProgressHandler progress) {
  outcome_.state = EProcessingState::Processing;
  // Stops the reader and its progress reports when this routine ends.
  auto handler = std::make_shared<ProgressHandler>(std::move(progress));
  struct StopSource : std::stop_source {
    ~StopSource() { request_stop(); }
  } stop;
  // Declared after stop, and so destroyed before it, because the callback refers to it. If cancel
  // was already requested, the callback runs right here.
  std::stop_callback forward(cancel, [&stop] { stop.request_stop(); });

  // Called by the reading threads. The weak pointer is locked only on the main thread, so a report
  // that arrives after the handler is gone does nothing.
  ProgressHandler tell = [weak = std::weak_ptr(handler)](int percent) {
    engine::OnMainThread([weak, percent] {
      if (auto handler = weak.lock(); handler && *handler) (*handler)(percent);
    });
  };
  // Holds copies and calls a static function, so the worker needs nothing from this object or the
  // coroutine's frame.
  auto job = [fileName = fileName_, isDoubleSided, token = stop.get_token(), tell] {
    return Read(fileName, isDoubleSided, token, tell);
  };
  outcome_ = co_await engine::StartJob(job);

  // Taking the handler away makes reports still in the queue find nothing, so that none can follow
  // the final 100.
  ProgressHandler last = std::move(*handler);
  handler.reset();
  if (last && !cancel.stop_requested()) last(100);
  if (outcome_.state == EProcessingState::Cancelled) throw std::runtime_error("Cancelled");
  if (outcome_.state == EProcessingState::Failed) throw std::runtime_error(outcome_.error);
  co_return outcome_.result;
}

LoadModelFile::Outcome LoadModelFile::Read(const std::string& fileName, bool isDoubleSided,
                                           const std::stop_token& cancel, const ProgressHandler& progress) {
  if (progress) progress(0);
  try {
    return ReadOrThrow(fileName, isDoubleSided, cancel, progress);
  } catch (const engine::Cancelled&) {
    return {EProcessingState::Cancelled, {}, {}};
  } catch (const std::exception& failure) {
    engine::Log::Error("Exception reading file: {}", failure.what());
    return Failure(failure.what());
  }
}

LoadModelFile::Outcome LoadModelFile::ReadOrThrow(const std::string& fileName, bool isDoubleSided,
                                                  const std::stop_token& cancel, const ProgressHandler& progress) {
  OpenFile file(fileName);
  // Checked before the version is read, which would otherwise fail with a less telling message
  // about the file's end.
  if (file.Size() == 0) return Failure("The model file '" + fileName + "' is empty");

  // This reader is used for one byte and dropped; the parser is given the file, not a reader that
  // has moved on.
  auto version = ByteReader(file).Read<uint8_t>();
  if (version > format::kNewestVersion) {
    engine::Log::Error("Unsupported file format (version={})", version);
    return Failure(
        fmt::format("{} could not be processed: this program doesn't know its format, version {}", fileName, version));
  }

  ReadProgress bytesDone(file.Size() * 2, progress);
  auto result = ModelFileParser(file, isDoubleSided, cancel, bytesDone).Parse();
  if (progress) progress(100);
  return {EProcessingState::Completed, {}, std::move(result)};
}

}  // namespace brindlow
