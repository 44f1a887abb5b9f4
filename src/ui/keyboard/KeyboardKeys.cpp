/*
 * Turns clicks on key buttons into characters or control codes and hands them to a callback. The
 * base class binds Press to the button while the key is enabled and plays the sounds from the
 * pointer events. The character keys read letter_ from their labels, and case or shift changes it
 * together with what is shown.
 */
#include "ui/keyboard/KeyboardKeys.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"
#include "engine/data/Text.h"
#include "engine/ui/Button.h"
#include "engine/ui/UiText.h"
#include "ui/feedback/AudioFeedbackManager.h"

using namespace engine;

namespace brindlow {

FIELDS(KeyboardKey)
FIELDS(CharacterKey)
COMPONENT(LetterViewModel)
COMPONENT(SymbolViewModel)
COMPONENT(ControlViewModel, FIELD(keyCode_).Required())

void KeyboardKey::OnWake() {
  button_ = Owner().Get<Button>();
}

void KeyboardKey::OnEnable() {
  button_->Clicked.Add(this, &KeyboardKey::Press);
}

void KeyboardKey::OnDisable() {
  // Without this, a key that is hidden and shown again would be bound twice and type twice.
  button_->Clicked.RemoveAll(this);
}

void KeyboardKey::OnPointerEnter(const PointerEvent&) {
  AudioFeedbackManager* sounds = AudioFeedbackManager::Instance();
  if (sounds && Sounds()) sounds->GazeOver(Owner().Position());
}

void KeyboardKey::OnPointerClick(const PointerEvent&) {
  AudioFeedbackManager* sounds = AudioFeedbackManager::Instance();
  if (sounds && Sounds()) sounds->Tap(Owner().Position());
}

void CharacterKey::Press() {
  const std::u32string characters = ToCharacters(letter_);
  // Types just the first character of letter_; an empty one or a missing callback does nothing.
  if (!characters.empty() && callback_) callback_(characters.front());
}

void LetterViewModel::OnWake() {
  KeyboardKey::OnWake();
  text_ = Owner().GetBelow<UiText>(Reach::InactiveToo);
  // SetCase may already have called OnWake, so a letter that is set is kept.
  if (letter_.empty()) letter_ = text_->Text();
}

bool LetterViewModel::Sounds() const {
  return button_->IsInteractable();
}

void LetterViewModel::SetCase(bool isUpper) {
  if (!text_) OnWake();  // a layout that has not been shown yet
  letter_ = isUpper ? ToUpper(letter_) : ToLower(letter_);
  text_->SetText(letter_);
}

void SymbolViewModel::OnWake() {
  KeyboardKey::OnWake();
  const std::vector<UiText*> labels = Owner().GetAllBelow<UiText>(Reach::InactiveToo);
  // At least one label is required: at() throws without it. The order of the labels decides which
  // is the shifted one.
  textMain_ = labels.at(0);
  if (labels.size() == 2) textShift_ = labels[1];
  letter_ = textMain_->Text();
}

void SymbolViewModel::SetShift(bool isShifted) {
  if (!textShift_) return;
  UiText& active = isShifted ? *textShift_ : *textMain_;
  UiText& other = isShifted ? *textMain_ : *textShift_;
  active.SetColor({1, 1, 1, 1});
  other.SetColor({0.5f, 0.5f, 0.5f, 1});
  // What is typed follows the bright label.
  letter_ = active.Text();
}

void ControlViewModel::Press() {
  if (callback_) callback_(keyCode_);
}

}  // namespace brindlow
