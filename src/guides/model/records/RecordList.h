// What the run-time records of a guide share. They compare by identity, and keep their addresses while they live.
#pragma once

#include <algorithm>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace engine {
class Sprite;
}  // namespace engine

namespace brindlow::Data {

using SpritePtr = std::shared_ptr<engine::Sprite>;

template <class Record>
using RecordList = std::vector<std::unique_ptr<Record>>;

template <class Record, class... Arguments>
Record& Append(RecordList<Record>& list, Arguments&&... arguments) {
  return *list.emplace_back(std::make_unique<Record>(std::forward<Arguments>(arguments)...));
}

// Destroys the record. False when it isn't in the list.
template <class Record>
bool Remove(RecordList<Record>& list, const Record& record) {
  return std::erase_if(list, [address = &record](const auto& held) { return held.get() == address; }) > 0;
}

}  // namespace brindlow::Data

// A text of a record, read as Name() and written as SetName(text). StoredName() tells one that the file never had from
// an empty one, so that saving keeps the difference. What follows the macro in the class is public.
#define TEXT_PROPERTY(Name)                                \
 public:                                                   \
  const std::string& Name() const {                        \
    static const std::string empty;                        \
    return Name##_ ? *Name##_ : empty;                     \
  }                                                        \
  void Set##Name(std::string text) {                       \
    Name##_ = std::move(text);                             \
  }                                                        \
  const std::optional<std::string>& Stored##Name() const { \
    return Name##_;                                        \
  }                                                        \
                                                           \
 private:                                                  \
  std::optional<std::string> Name##_;                      \
                                                           \
 public:
