/*
 * Keeps typed settings in memory and stores them in a text file. Open fills values_; setters and
 * Delete go through Change, which updates values_ and notes the key in changes_. Flush merges a
 * copy of changes_ into the file as it then stands and strikes off what was written. FlushSoon
 * starts that as a job after a short delay, and the destructor does it a last time. mutex_ guards
 * the values and changes, fileMutex_ the writing; where both are needed, fileMutex_ comes first.
 */
#include "engine/data/Preferences.h"

#include "engine/core/Log.h"
#include "engine/core/Tasks.h"
#include "engine/data/DataError.h"
#include "engine/data/File.h"
#include "engine/data/FolderLock.h"
#include "engine/data/SetAside.h"
#include "engine/data/Text.h"

// The file: one value a line as type, key and value parted by tabs, and the number of values at the
// end, which tells a whole file from one cut short.
namespace engine {
namespace {

namespace fs = std::filesystem;

// Paired by position with kEscaped: a tab, second here, is written as a backslash and the second
// character there, "t".
constexpr std::string_view kPlain = "\\\t\n\r";
constexpr std::string_view kEscaped = "\\tnr";

void AppendEscaped(std::string& line, std::string_view text) {
  for (const char c : text) {
    const size_t special = kPlain.find(c);
    if (special == kPlain.npos)
      line += c;
    else
      (line += '\\') += kEscaped[special];
  }
}

std::string Unescaped(std::string_view text) {
  std::string plain;
  for (size_t i = 0; i < text.size(); ++i) {
    // A backslash at the end or before an unknown character stands for itself, so no input is
    // refused.
    const size_t special = text[i] == '\\' && i + 1 < text.size() ? kEscaped.find(text[i + 1]) : text.npos;
    plain += special == text.npos ? text[i] : kPlain[special];
    // An escape used up two characters.
    i += special != text.npos;
  }
  return plain;
}

// None for an unknown type or an unreadable number. Read then skips the line, and the count at the
// end no longer matches.
template <class Value>
std::optional<Value> ParseValue(std::string_view type, std::string_view text) {
  if (type == "text") return Unescaped(text);
  if (type == "int")
    if (const auto number = ParseInt(text)) return *number;
  if (type == "float")
    if (const auto number = ParseFloat(text)) return *number;
  return std::nullopt;
}

}  // namespace

Preferences& Preferences::Instance() {
  static Preferences preferences;
  return preferences;
}

Preferences::~Preferences() {
  Flush();
}

// Adds to `values` and tells whether the file was complete. The count is compared with the size of
// `values`, so that must be empty at the start. After false it may hold the part that could be
// read.
bool Preferences::Read(const fs::path& file, Values& values) {
  bool isWhole = false;
  try {
    const std::string content = ReadFile(file);
    const std::vector<std::string_view> lines = Split(content, '\n');
    // Without this rule, "end" with 12 cut down to 1 could pass for a valid count.
    for (size_t i = 0; i + 1 < lines.size(); ++i) {  // the last piece has no line end: cut, or empty
      const std::vector<std::string_view> parts = Split(lines[i], '\t');
      // A key given twice counts once, as Format wrote the size of a map.
      if (parts.size() == 2 && parts[0] == "end") isWhole = parts[1] == NumberText(static_cast<int64_t>(values.size()));
      if (parts.size() != 3) continue;
      if (auto value = ParseValue<Value>(parts[0], parts[2]))
        values.insert_or_assign(Unescaped(parts[1]), std::move(*value));
    }
  } catch (const DataError& unreadable) {
    Log::Error("[Preferences] {}", unreadable.what());
  }
  return isWhole;
}

// Starts afresh: values and changes of a file opened before are dropped, so flush those first.
void Preferences::Open(fs::path file) {
  std::lock_guard lock(mutex_);
  file_ = std::move(file);
  values_.clear();
  changes_.clear();
  std::error_code error;
  if (!fs::exists(file_, error) || Read(file_, values_)) return;
  // What could be read of a damaged file is queued as changes, so the next flush carries it into
  // the new file.
  for (const auto& [key, value] : values_) changes_.emplace(key, value);
  // With no file name, Flush writes nothing and the values live in memory only.
  if (!SetAside(file_)) file_.clear();  // not to overwrite what may still be rescued
}

bool Preferences::Has(std::string_view key) const {
  std::lock_guard lock(mutex_);
  return values_.contains(key);
}

template <class T>
T Preferences::Get(std::string_view key, T fallback) const {
  std::lock_guard lock(mutex_);
  const auto found = values_.find(key);
  if (found == values_.end()) return fallback;
  // Types aren't converted: a value stored by SetInt gives GetFloat its fallback.
  const T* value = std::get_if<T>(&found->second);
  return value ? *value : fallback;
}

std::string Preferences::GetText(std::string_view key, std::string_view fallback) const {
  return Get(key, std::string(fallback));
}
int Preferences::GetInt(std::string_view key, int fallback) const {
  return Get(key, fallback);
}
float Preferences::GetFloat(std::string_view key, float fallback) const {
  return Get(key, fallback);
}

// No value means delete. Setting what is already there, or deleting what isn't, leaves no change
// and causes no write.
void Preferences::Change(std::string_view key, std::optional<Value> value) {
  std::lock_guard lock(mutex_);
  const auto found = values_.find(key);
  const bool isSame = found == values_.end() ? !value : found->second == value;
  if (isSame) return;
  // Before the next line, which moves the value away.
  Apply({{std::string(key), value}}, values_);
  changes_.insert_or_assign(std::string(key), std::move(value));
  isFlushDue_ = true;
}

void Preferences::Apply(const Changes& changes, Values& values) {
  for (const auto& [key, value] : changes) {
    if (value)
      values.insert_or_assign(key, *value);
    else
      values.erase(key);
  }
}

void Preferences::SetText(std::string_view key, std::string_view value) {
  Change(key, std::string(value));
}
void Preferences::SetInt(std::string_view key, int value) {
  Change(key, value);
}
void Preferences::SetFloat(std::string_view key, float value) {
  Change(key, value);
}
void Preferences::Delete(std::string_view key) {
  Change(key, std::nullopt);
}

// Delete takes mutex_ itself and erases from values_, so the keys are copied first and the lock is
// let go. Only keys known here are deleted; those that another program added to the file stay.
void Preferences::DeleteAll() {
  std::vector<std::string> keys;
  {
    std::lock_guard lock(mutex_);
    for (const auto& [key, value] : values_) keys.push_back(key);
  }
  for (const std::string& key : keys) Delete(key);
}

std::string Preferences::Format(const Values& values) {
  std::string content;
  for (const auto& [key, value] : values) {
    // In the order of the variant's alternatives, since index() picks the name. The names must
    // match those in ParseValue.
    constexpr std::string_view kTypes[] = {"text", "int", "float"};
    (content += kTypes[value.index()]) += '\t';
    AppendEscaped(content, key);
    content += '\t';
    if (const auto* text = std::get_if<std::string>(&value)) AppendEscaped(content, *text);
    if (const auto* number = std::get_if<int>(&value)) content += NumberText(*number);
    if (const auto* number = std::get_if<float>(&value)) content += NumberText(*number);
    content += '\n';
  }
  return content + fmt::format("end\t{}\n", values.size());
}

// Into the file as it is by now: another program may have stored changes of its own.
void Preferences::Write(const fs::path& file, const Changes& changes) {
  // Made absolute because a bare file name has no parent path to create or lock.
  const fs::path folder = fs::absolute(file).parent_path();
  fs::create_directories(folder);
  // Held from the reading to the rename. Otherwise two programs could start from the same old
  // file, and the later one would undo the changes of the first.
  const FolderLock turn(folder);
  Values values;
  // A file that is missing or damaged by now is rebuilt from all the values in memory. This locks
  // mutex_, so the caller must not hold it.
  if (!fs::exists(file) || !Read(file, values)) {
    std::lock_guard lock(mutex_);
    values = values_;
  }
  Apply(changes, values);
  WriteFile(file, Format(values));
}

// True also when there was nothing to write or no file to write to. After a failure changes_ is
// untouched and a later call tries again.
bool Preferences::Flush() {
  std::lock_guard writing(fileMutex_);
  fs::path file;
  Changes changes;
  {
    // Copied so that getters and setters don't wait for the disk.
    std::lock_guard lock(mutex_);
    file = file_;
    changes = changes_;
  }
  if (changes.empty() || file.empty()) return true;
  try {
    // Creating folders throws other exceptions than DataError, hence the wide catch.
    Write(file, changes);
  } catch (const std::exception& error) {
    Log::Error("[Preferences] {}", error.what());
    return false;
  }
  std::lock_guard lock(mutex_);  // what was changed again meanwhile is still to be written
  // If a key was copied as 5 and set to 6 during the write, the two differ and the 6 stays queued.
  std::erase_if(changes_, [&](const auto& change) {
    const auto written = changes.find(change.first);
    return written != changes.end() && written->second == change.second;
  });
  return true;
}

// Meant to be called again and again with a rising time; a single call after a change only sets
// the moment.
void Preferences::FlushSoon(double now) {
  constexpr double kDelay = 1;
  std::lock_guard lock(mutex_);
  if (!isFlushDue_) return;
  // Later changes don't push the moment back: first seen at 10, the flush starts at 11 and takes
  // along a change made at 10.9.
  if (!flushFrom_) flushFrom_ = now + kDelay;
  if (now < *flushFrom_) return;
  isFlushDue_ = false;  // after a failure the next change, or the program's end, tries again
  flushFrom_.reset();
  StartJob([this] { Flush(); });
}

}  // namespace engine
