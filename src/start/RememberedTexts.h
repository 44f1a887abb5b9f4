#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Object.h"

namespace engine {
class InputField;
}

namespace brindlow {

// What the user typed into a field before, kept in the preferences: the latest last, at most 50. The
// keyboard suggests them.
class RememberedTexts {
 public:
  explicit RememberedTexts(std::string_view key) : key_(key) {}
  void Load();
  void SuggestFor(engine::InputField& field, engine::Object* owner);  // as long as the owner lives
  // A text with a comma is not remembered: it could not be told from two.
  void Add(const std::string& text);
  const std::vector<std::string>& All() const { return texts_; }

 private:
  std::string_view key_;
  std::vector<std::string> texts_;
};

}  // namespace brindlow
