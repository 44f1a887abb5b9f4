#pragma once

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/ui/PointerEvent.h"

namespace engine {
class InputField;
}

namespace brindlow {

class KeyboardViewModel;

// On an input field: a click opens the keyboard in the scene. An open keyboard switches to the field that is being
// edited.
class InputFieldSelectBehaviour : public engine::Component, public engine::IPointerClickHandler {
  RECORD(InputFieldSelectBehaviour);

 public:
  engine::InputField* InputField() const;
  void BeginTyping();  // as a click does
  void HideKeyboard();
  void SetAnchorOverride(engine::SceneObject* anchor) { anchorOverride_ = anchor; }  // the keyboard stands below it

  void OnPointerClick(const engine::PointerEvent& event) override;

 protected:
  void OnWake() override;
  void OnDisable() override;

 private:
  void FetchKeyboard();
  engine::Ref<KeyboardViewModel> keyboardVM_;  // the program's keyboard unless another is given
  engine::Ref<engine::SceneObject> anchorOverride_;
  mutable engine::Ref<engine::InputField> inputField_;
};

}  // namespace brindlow
