#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <string>
#include <string_view>

#include <fmt/format.h>

namespace engine {

enum class LogLevel { Information, Warning, Error };

// The program's log: console and, once opened, a file. Any thread.
//   Log::Info("[Load] {} parts", count);
// Some ordinary steps are logged as errors, such as "AutoSavedSession Complete"; tests and scripts then allow them.
class Log {
 public:
  template <class... Args>
  static void Info(fmt::format_string<Args...> text, Args&&... args) {
    Write(LogLevel::Information, fmt::format(text, std::forward<Args>(args)...));
  }
  template <class... Args>
  static void Warning(fmt::format_string<Args...> text, Args&&... args) {
    Write(LogLevel::Warning, fmt::format(text, std::forward<Args>(args)...));
  }
  template <class... Args>
  static void Error(fmt::format_string<Args...> text, Args&&... args) {
    Write(LogLevel::Error, fmt::format(text, std::forward<Args>(args)...));
  }
  static void Write(LogLevel level, std::string_view text);
  // While an exception is being handled: an error, that `what` failed and why.
  static void Failure(std::string_view what);

  static bool OpenFile(const std::filesystem::path& file);  // false when it can't be written
  static void SetConsole(bool on);

  // Called for each line, on the thread that writes it. Returns what RemoveListener takes.
  using Listener = std::function<void(LogLevel, std::string_view)>;
  static uint64_t AddListener(Listener listener);
  static void RemoveListener(uint64_t listener);
};

}  // namespace engine
