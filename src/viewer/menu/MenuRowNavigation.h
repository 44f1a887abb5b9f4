#pragma once

#include <functional>
#include <string>

#include "experiences/snapshots/IManipulationBoxToggle.h"
#include "ui/menu/InteractionMenuRow.h"

namespace brindlow {

// The menu row that chooses how the thumbstick moves the model. While it shows, it also keeps the group of tools
// that exclude each other: its own toggles, and those of other rows and panels.
class MenuRowNavigation : public InteractionMenuRow, public IManipulationBoxToggle {
  RECORD(MenuRowNavigation);

 public:
  struct Actions {
    std::function<void()> resetScale;
    std::function<void(bool)> zoom, revolve, rotate, follow;
    std::function<void()> resetOrientation;
  };

  static inline engine::Ref<MenuRowNavigation> Instance;

  void Initialise() override;
  void SetActions(Actions actions) { actions_ = std::move(actions); }

  void DisableManipulationBoxToggle() override;
  void EnableManipulationBoxToggle() override;

  void OnResetScalePressed();
  void OnResetOrientationPressed();
  void OnZoomValueChanged(bool isOn) { ToggleGesture(actions_.zoom, isOn); }
  void OnRevolveValueChanged(bool isOn) { ToggleGesture(actions_.revolve, isOn); }
  void OnRotateValueChanged(bool isOn) { ToggleGesture(actions_.rotate, isOn); }
  void OnFollowValueChanged(bool isOn) { ToggleGesture(actions_.follow, isOn); }
  void OnManipulationBoxValueChange(bool isOn);

  // No caller yet.
  // Whether the row's toggles go off when the user starts to move about.
  bool ResetNavigationRow() const { return resetNavigationRow_; }

 protected:
  void OnStart() override;
  void OnMenuModeChanged(InteractionMenuMode mode) override;
  void OnExclusiveMenuRowStateChanged(brindlow::ExclusiveMenuRowType type, bool isOn) override;

 private:
  void ToggleGesture(const std::function<void(bool)>& action, bool isOn);
  void OnGestureEnded(bool enteringNavigation);
  void SetToggleGroup(bool isWanted);

  engine::Ref<InteractionMenuToggle> manipulationBoxToggle_;
  std::string activeActionKey_;
  InteractionMenuManager::Toggles activeActionToggles_;

  Actions actions_;
  bool toggleGroupEstablished_ = false;
  bool resetNavigationRow_ = false;
};

}  // namespace brindlow
