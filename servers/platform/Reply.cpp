/*
 * Builds the replies that endpoints return and reads the files that some of them send. An OpenFile
 * takes its size once, at opening, and holds the descriptor until it is destroyed.
 */
#include "Reply.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

namespace platform {

OpenFile::OpenFile(const std::filesystem::path& path) : descriptor_(open(path.c_str(), O_RDONLY | O_CLOEXEC)) {
  struct stat status {};
  if (descriptor_ < 0 || fstat(descriptor_, &status) != 0) {
    // The destructor doesn't run when the constructor throws, so the descriptor is closed here.
    if (descriptor_ >= 0) close(descriptor_);
    throw Refusal{404, "The file is no longer available."};
  }
  size_ = static_cast<size_t>(status.st_size);
}

OpenFile::~OpenFile() {
  close(descriptor_);
}

size_t OpenFile::Read(char* buffer, size_t size, size_t offset) const {
  // pread leaves the descriptor's position alone, so several threads can read from one OpenFile at
  // once.
  const ssize_t read = pread(descriptor_, buffer, size, static_cast<off_t>(offset));
  return read > 0 ? static_cast<size_t>(read) : 0;
}

Reply Text(std::string text) {
  return {.text = std::make_shared<const std::string>(std::move(text))};
}

Reply Xml(std::string document) {
  return Xml(std::make_shared<const std::string>(std::move(document)));
}

Reply Xml(std::shared_ptr<const std::string> document) {
  return {.type = "application/xml; charset=utf-8", .text = std::move(document)};
}

Reply File(const std::filesystem::path& path, std::string type) {
  return {.type = std::move(type), .file = std::make_shared<const OpenFile>(path)};
}

}  // namespace platform
