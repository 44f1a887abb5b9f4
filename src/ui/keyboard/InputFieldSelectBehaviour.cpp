/*
 * Links an input field to the keyboard in the scene. A click begins editing and opens a closed
 * keyboard, while the field's EditBegun event redirects one that is already open. Disabling the
 * component closes the keyboard if it serves this field.
 */
#include "ui/keyboard/InputFieldSelectBehaviour.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/ui/InputField.h"
#include "shell/ApplicationManager.h"
#include "ui/keyboard/KeyboardViewModel.h"

using namespace engine;

namespace brindlow {

COMPONENT(InputFieldSelectBehaviour, FIELD(keyboardVM_), FIELD(anchorOverride_))

engine::InputField* InputFieldSelectBehaviour::InputField() const {
  // Looked up on first use, so the getter also works before OnWake.
  if (!inputField_) inputField_ = Owner().Get<engine::InputField>();
  return inputField_;
}

void InputFieldSelectBehaviour::OnWake() {
  InputField()->EditBegun.Add(this, &InputFieldSelectBehaviour::FetchKeyboard);
}

void InputFieldSelectBehaviour::OnPointerClick(const PointerEvent&) {
  BeginTyping();
}

void InputFieldSelectBehaviour::BeginTyping() {
  if (!InputField()->IsInteractable() || InputField()->IsReadOnly()) return;
  if (!keyboardVM_) keyboardVM_ = ApplicationManager::Instance().KeyboardVM();
  // Editing begins even when no keyboard is found. An open keyboard is left to FetchKeyboard, so
  // the check below opens just a closed one.
  InputField()->BeginEdit();
  if (!keyboardVM_) return Log::Warning("Failed to find keyboard!");
  if (!keyboardVM_->IsShowing()) keyboardVM_->ShowKeyboard(InputField(), anchorOverride_);
}

// A keyboard that is open for another field switches to this one. Otherwise a password could be typed into the wrong
// field.
void InputFieldSelectBehaviour::FetchKeyboard() {
  if (InputField()->IsReadOnly()) return;
  if (!keyboardVM_) keyboardVM_ = ApplicationManager::Instance().KeyboardVM();
  // When the keyboard already serves this field it is left alone, since showing it again would
  // reset its text and suggestions.
  if (keyboardVM_ && keyboardVM_->IsShowing() && keyboardVM_->InputField() != InputField())
    keyboardVM_->ShowKeyboard(InputField(), anchorOverride_);
}

void InputFieldSelectBehaviour::HideKeyboard() {
  // Closes the keyboard whichever field it serves, unlike OnDisable.
  if (keyboardVM_ && keyboardVM_->IsShowing()) keyboardVM_->Close();
}

void InputFieldSelectBehaviour::OnDisable() {
  // A keyboard that has moved on to another field stays open.
  if (!keyboardVM_ || !keyboardVM_->IsShowing() || keyboardVM_->InputField() != InputField()) return;
  Log::Warning("InputFieldSelectBehaviour on {} has been disabled, closing linked keyboard now", Owner().Name());
  keyboardVM_->Close();
}

}  // namespace brindlow
