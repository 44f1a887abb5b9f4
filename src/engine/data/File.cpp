#include "engine/data/File.h"

#include <cerrno>
#include <cstdio>

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include "engine/data/DataError.h"

namespace engine {
namespace {

[[noreturn]] void Fail(std::string_view what, const std::filesystem::path& file) {
  throw DataError(fmt::format("{}: {}: {}", file.string(), what, std::strerror(errno)));
}

class Descriptor {
 public:
  explicit Descriptor(int number) : number_(number) {}
  ~Descriptor() { Close(); }
  Descriptor(const Descriptor&) = delete;
  Descriptor& operator=(const Descriptor&) = delete;
  int Number() const { return number_; }
  bool Close() { return number_ < 0 || close(std::exchange(number_, -1)) == 0; }

 private:
  int number_;
};

}  // namespace

std::string ReadFile(const std::filesystem::path& file) {
  const Descriptor opened(open(file.c_str(), O_RDONLY | O_CLOEXEC));
  struct stat status {};
  if (opened.Number() < 0 || fstat(opened.Number(), &status) != 0) Fail("cannot be opened", file);
  if (S_ISDIR(status.st_mode)) throw DataError(file.string() + ": is a folder");
  std::string content;
  // The size is only a guess: some files have none, and others grow while they are read.
  content.resize(static_cast<size_t>(std::max<off_t>(status.st_size, 0)) + 1);
  size_t filled = 0;
  for (;;) {
    const ssize_t got = read(opened.Number(), content.data() + filled, content.size() - filled);
    if (got < 0 && errno == EINTR) continue;
    if (got < 0) Fail("cannot be read", file);
    if (got == 0) break;
    filled += static_cast<size_t>(got);
    if (filled == content.size()) content.resize(content.size() * 2);
  }
  content.resize(filled);
  return content;
}

void WriteFile(const std::filesystem::path& file, std::string_view content) {
  std::string aside = file.string() + ".XXXXXX";
  Descriptor opened(mkostemp(aside.data(), O_CLOEXEC));
  if (opened.Number() < 0) Fail("cannot be written", file);
  const auto giveUp = [&] {
    const int reason = errno;
    unlink(aside.c_str());
    errno = reason;
    Fail("cannot be written", file);
  };
  while (!content.empty()) {
    const ssize_t put = write(opened.Number(), content.data(), content.size());
    if (put < 0 && errno == EINTR) continue;
    if (put < 0) giveUp();
    content.remove_prefix(static_cast<size_t>(put));
  }
  // Keeps the rights of the file it replaces; a new one gets the usual ones.
  struct stat old {};
  const mode_t mask = umask(0);
  umask(mask);
  fchmod(opened.Number(), stat(file.c_str(), &old) == 0 ? old.st_mode & 07777 : 0666 & ~mask);
  // On disk before the rename, or a power cut could leave an empty file in place of the old one.
  if (fsync(opened.Number()) != 0 || !opened.Close() || rename(aside.c_str(), file.c_str()) != 0) giveUp();
}

}  // namespace engine
