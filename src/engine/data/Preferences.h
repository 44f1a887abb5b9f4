#pragma once

#include <cstdint>
#include <filesystem>
#include <map>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <variant>

namespace engine {

// Values that outlive the program: texts, integers and floats by key. Any thread. A value asked for
// as another type than it was stored with reads as the default. Programs may share a file: each stores
// only what it has changed itself.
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
  // To be called in every frame, with the time in seconds: a second after a change a worker writes it.
  void FlushSoon(double now);

 private:
  using Value = std::variant<std::string, int, float>;
  using Values = std::map<std::string, Value, std::less<>>;
  using Changes = std::map<std::string, std::optional<Value>, std::less<>>;  // none: deleted
  static bool Read(const std::filesystem::path& file, Values& values);       // false: it is damaged
  static std::string Format(const Values& values);
  static void Apply(const Changes& changes, Values& values);
  void Change(std::string_view key, std::optional<Value> value);
  void Write(const std::filesystem::path& file, const Changes& changes);
  template <class T>
  T Get(std::string_view key, T fallback) const;

  mutable std::mutex mutex_;
  std::filesystem::path file_;
  Values values_;
  Changes changes_;  // since the file was written last
  bool isFlushDue_ = false;
  std::optional<double> flushFrom_;  // when FlushSoon writes them
  std::mutex fileMutex_;             // held while the file is written; taken before the other one
};

}  // namespace engine
