/*
 * Keeps the texts as one comma-separated preference: Load splits it into the list, Add extends the
 * list and writes it back at once, and SuggestFor offers it to the keyboard.
 */
#include "start/RememberedTexts.h"

#include "engine/data/Preferences.h"
#include "engine/data/Text.h"
#include "engine/ui/InputField.h"
#include "shell/ListExtensions.h"
#include "ui/keyboard/KeyboardViewModel.h"

namespace brindlow {

namespace {
constexpr size_t kLimit = 50;
}  // namespace

void RememberedTexts::Load() {
  texts_.clear();
  const std::string stored = engine::Preferences::Instance().GetText(key_);
  // Empty parts are skipped: "a,,b" gives two texts, and an empty preference gives none.
  for (const std::string_view text : engine::Split(stored, ','))
    if (!text.empty()) texts_.emplace_back(text);
}

void RememberedTexts::SuggestFor(engine::InputField& field, engine::Object* owner) {
  // The event comes for any field, hence the comparison. The handler holds this object and the
  // field by reference, so both must last as long as the owner.
  KeyboardViewModel::KeyboardInvoked().Add(owner, [this, &field](KeyboardViewModel* keyboard) {
    if (keyboard->InputField() == &field && !texts_.empty()) keyboard->SetSuggestions(texts_);
  });
}

void RememberedTexts::Add(const std::string& text) {
  if (text.find(',') != std::string::npos) return;
  CollectionExtensions::Append(texts_, text, kLimit);
  engine::Preferences::Instance().SetText(key_, CollectionExtensions::ToCSV(texts_));
}

}  // namespace brindlow
