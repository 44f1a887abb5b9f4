#pragma once

#include <filesystem>
#include <memory>
#include <string>

namespace platform {

// Thrown by an endpoint: the client shows the text to its user.
struct Refusal {
  int status;
  std::string text;
};

// An open file stays whole for its reader, even when it is replaced meanwhile.
class OpenFile {
 public:
  explicit OpenFile(const std::filesystem::path& path);  // throws a Refusal when it can't be opened
  ~OpenFile();
  OpenFile(const OpenFile&) = delete;
  OpenFile& operator=(const OpenFile&) = delete;

  size_t Size() const { return size_; }
  // Bytes read, 0 on failure.
  size_t Read(char* buffer, size_t size, size_t offset) const;

 private:
  int descriptor_;
  size_t size_ = 0;
};

struct Reply {
  std::string type = "text/plain; charset=utf-8";
  std::shared_ptr<const std::string> text;
  std::shared_ptr<const OpenFile> file;  // in place of a text
  std::string cookie;
  int status = 200;
};

Reply Text(std::string text);
Reply Xml(std::string document);
Reply Xml(std::shared_ptr<const std::string> document);
Reply File(const std::filesystem::path& path, std::string type = "application/octet-stream");

}  // namespace platform
