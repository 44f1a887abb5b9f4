#pragma once

#include <stdexcept>
#include <string>
#include <string_view>

#include <fmt/format.h>

namespace engine {

// Data from outside that can't be used. The message names the file, the line and the element.
class DataError : public std::runtime_error {
 public:
  explicit DataError(const std::string& message) : std::runtime_error(message), text_(message) {}
  DataError(std::string_view file, int line, std::string_view text)
      : std::runtime_error(fmt::format("{}:{}: {}", file, line, text)), line_(line), text_(text) {}

  int Line() const { return line_; }                 // 0 when not known
  const std::string& Text() const { return text_; }  // without file and line, if they are known

 private:
  int line_ = 0;
  std::string text_;
};

}  // namespace engine
