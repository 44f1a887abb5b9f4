#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class Button;
class UiText;
}  // namespace engine

namespace brindlow {

class InputFieldSelectBehaviour;

// A text with a button that opens it for editing, in its place. However the typing ends, the new text is taken over:
// only the button that discards it, and Escape, bring the old one back.
class InputFieldEditGroup : public engine::Component {
  RECORD(InputFieldEditGroup);

 public:
  engine::Event<const std::string&> ValueEditAccepted;

  const std::string& Text() const;
  void SetText(const std::string& text);  // ends an edit without taking it over
  bool CanEdit() const { return canEdit_; }
  void SetCanEdit(bool canEdit);
  void SetInputFieldToDisplayText();

  // Its buttons.
  void OnEditTextButtonPressed();
  void OnAcceptEditButtonPressed();
  void OnDiscardEditButtonPressed();

  // No caller yet.
  const std::string& TextBeforeEdit() const { return textBeforeEdit_; }

 protected:
  void OnWake() override;

 private:
  void OnTypingEnded();
  void SetEditing(bool isEditing);
  engine::Routine OpenKeyboard();

  engine::Ref<engine::UiText> displayText_;
  engine::Ref<engine::SceneObject> textDisplayGroup_;
  engine::Ref<engine::Button> editTextButton_;
  engine::Ref<engine::SceneObject> editTextGroup_;
  engine::Ref<InputFieldSelectBehaviour> editTextInputField_;
  std::string textBeforeEdit_;
  bool currentlyEditingText_ = false;
  bool canEdit_ = true;
};

}  // namespace brindlow
