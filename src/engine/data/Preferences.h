#pragma once

#include <cstdint>
#include <filesystem>
#include <map>
#include <mutex>
#include <string>
#include <string_view>
#include <variant>

namespace engine {

// Values that outlive the program: texts, integers and floats by key. Any thread. A value asked for
// as another type than it was stored with reads as the default.
class Preferences {
 public:
  // The program's own. Kept in memory only until a file is opened.
  static Preferences& Instance();

  Preferences() = default;
  explicit Preferences(std::filesystem::path file) { Open(std::move(file)); }
  ~Preferences();  // flushes
  Preferences(const Preferences&) = delete;
  Preferences& operator=(const Preferences&) = delete;

  // Replaces what is held by the file's content. Of a damaged file all that can be read is kept, and
  // the file is set aside beside the new one, with a message in the log.
  void Open(std::filesystem::path file);

  bool Has(std::string_view key) const;
  std::string GetText(std::string_view key, std::string_view fallback = {}) const;
  int GetInt(std::string_view key, int fallback = 0) const;
  float GetFloat(std::string_view key, float fallback = 0) const;
  void SetText(std::string_view key, std::string_view value);
  void SetInt(std::string_view key, int value);
  void SetFloat(std::string_view key, float value);
  void Delete(std::string_view key);
  void DeleteAll();

  // Writes the changes since the last time; the file is replaced whole or not at all. False, with a
  // message in the log, when that fails; the changes are then written by the next call.
  bool Flush();

 private:
  using Value = std::variant<std::string, int, float>;
  void Set(std::string_view key, Value value);
  template <class T>
  T Get(std::string_view key, T fallback) const;

  mutable std::mutex mutex_;
  std::filesystem::path file_;
  std::map<std::string, Value, std::less<>> values_;
  bool changed_ = false;
};

}  // namespace engine
