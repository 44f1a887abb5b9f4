#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "shell/InteractionMenuMode.h"

namespace engine {
class Toggle;
}

namespace brindlow {

// Pins the interaction menu to its place in the world, or attaches it, smaller, to the left controller.
class MenuPinBehaviour : public engine::Component {
  RECORD(MenuPinBehaviour);

 public:
  static inline engine::Ref<MenuPinBehaviour> Instance;

  bool IsPinned() const { return isPinned_; }
  void Pin();
  void Unpin();  // the menu flies to the controller
  void OnPinToggleValueChanged(bool isOn) { isOn ? Pin() : Unpin(); }

  // No caller yet.
  void SetIsPinned(bool isPinned) { isPinned_ = isPinned; }  // the flag alone

 protected:
  void OnWake() override;

 private:
  engine::Routine ReturnToController();
  void Shrink(float amount);
  void OnSummoned();
  void OnMenuModeChanged(InteractionMenuMode mode);

  bool isPinned_ = true;
  engine::Ref<engine::Toggle> pinToggle_;
  engine::Ref<engine::SceneObject> body_;  // everything visible of the menu
  engine::Vec3 carriedOffset_{0};          // of the body from the controller
  float carriedScale_ = 1;
  engine::Ref<engine::SceneObject> worldParent_;
  engine::RoutineHandle returning_;
};

}  // namespace brindlow
