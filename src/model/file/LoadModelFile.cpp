#include "model/file/LoadModelFile.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include "engine/core/Log.h"
#include "engine/core/Tasks.h"
#include "model/file/MemoryBlock.h"
#include "model/file/ModelFileParser.h"
#include "model/file/ModelFormat.h"

namespace brindlow {
namespace {

// One huge page, and little enough that a slow disk does not hold up a cancel.
constexpr size_t kReadSize = 2 << 20;

class OpenFile {
 public:
  explicit OpenFile(const std::string& name) : descriptor_(open(name.c_str(), O_RDONLY | O_CLOEXEC)) {
    if (descriptor_ < 0) throw std::system_error(errno, std::generic_category(), "Failed to open " + name);
  }
  ~OpenFile() { close(descriptor_); }
  OpenFile(const OpenFile&) = delete;
  OpenFile& operator=(const OpenFile&) = delete;

  size_t Size() const {
    struct stat status {};
    return fstat(descriptor_, &status) == 0 ? static_cast<size_t>(status.st_size) : 0;
  }

  // False when the file ends or can't be read before the target is full.
  bool Read(size_t offset, std::span<std::byte> target) const {
    while (!target.empty()) {
      ssize_t count = pread(descriptor_, target.data(), target.size(), static_cast<off_t>(offset));
      if (count < 0 && errno == EINTR) continue;
      if (count <= 0) return false;
      offset += static_cast<size_t>(count);
      target = target.subspan(static_cast<size_t>(count));
    }
    return true;
  }

 private:
  int descriptor_;
};

// Copied rather than mapped: a mapped file that is cut while it is read would end the program.
MemoryBlock ReadWhole(const OpenFile& file, size_t size, const std::stop_token& cancel, ReadProgress& progress) {
  MemoryBlock block(size);
  std::atomic<bool> isComplete = true;
  engine::ParallelFor((size + kReadSize - 1) / kReadSize, 1, [&](size_t i) {
    if (cancel.stop_requested() || !isComplete) return;
    size_t offset = i * kReadSize;
    auto target = block.Bytes().subspan(offset, std::min(kReadSize, size - offset));
    if (!file.Read(offset, target)) isComplete = false;
    progress.Add(target.size());
  });
  if (cancel.stop_requested()) throw engine::Cancelled();
  if (!isComplete) throw std::runtime_error("The model file could not be read to its end");
  return block;
}

}  // namespace

void LoadModelFileResult::Clear() {
  if (details_) details_->Clear();
  if (assembly_) assembly_->Clear();
}

LoadModelFile::LoadModelFile(std::string fileName) : fileName_(std::move(fileName)) {
  if (fileName_.empty()) throw std::invalid_argument("Invalid file name");
  std::error_code ignored;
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
  // Both end with this routine, however it ends: the reading, and what is told of it.
  auto handler = std::make_shared<ProgressHandler>(std::move(progress));
  struct StopSource : std::stop_source {
    ~StopSource() { request_stop(); }
  } stop;
  std::stop_callback forward(cancel, [&stop] { stop.request_stop(); });

  ProgressHandler tell = [weak = std::weak_ptr(handler)](int percent) {
    engine::OnMainThread([weak, percent] {
      if (auto handler = weak.lock(); handler && *handler) (*handler)(percent);
    });
  };
  auto job = [fileName = fileName_, isDoubleSided, token = stop.get_token(), tell] {
    return Read(fileName, isDoubleSided, token, tell);
  };
  outcome_ = co_await engine::OnWorker(job);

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
  size_t size = file.Size();
  if (size == 0) return Failure("The model file '" + fileName + "' is empty");

  uint8_t version = 0;
  file.Read(0, std::as_writable_bytes(std::span(&version, 1)));
  if (version > format::kNewestVersion) {
    engine::Log::Error("Unsupported file format (version={})", version);
    return Failure(fileName + " could not be processed");
  }

  ReadProgress bytesDone(size * 2, progress);  // read, then decoded
  MemoryBlock bytes = ReadWhole(file, size, cancel, bytesDone);
  auto result = ModelFileParser(bytes.Bytes(), isDoubleSided, cancel, bytesDone).Parse();
  if (progress) progress(100);
  return {EProcessingState::Completed, {}, std::move(result)};
}

}  // namespace brindlow
