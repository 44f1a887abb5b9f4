#pragma once

#include "ui/menu/InteractionMenuRow.h"

namespace engine {
class Toggle;
}

namespace brindlow {

class IncrementalOptionsViewModel;

// The menu row of the tools that act on a layout's components.
class MenuRowLayoutManipulate : public InteractionMenuRow {
  RECORD(MenuRowLayoutManipulate);

 public:
  static inline engine::Ref<MenuRowLayoutManipulate> Instance;

  void Initialise() override;

  float IncrementalMoveValue() const;  // the chosen step in metres, also while incremental moves are off
  InteractionMenuToggle* GrabModeToggle() const { return grabModeToggle_; }
  InteractionMenuToggle* ManipulationBoxToggle() const { return manipulationBoxToggle_; }

  void SetUngroupModeToggleActiveState(bool isActive);  // whether there is anything to ungroup
  void SetIncrementalMoveToggleState(bool isOn);
  void SetGrabModeToggleState(bool isOn);
  void SetManipBoxToggleState(bool isOn);
  void SetComponentManipulationModeToggleActive() { ChooseBoxMode(false); }
  void SetRootManipulationModeToggleActive() { ChooseBoxMode(true); }
  void ShowRootManipulationChosen();  // without switching the box on

  // No caller yet.
  QuickSelectableHandler* MenuRowLayoutManipulateQuickSelectable() const { return LinkedQuickSelectable(); }

 protected:
  void OnMenuModeChanged(InteractionMenuMode mode) override;
  void OnMenuOverrideStateChanged(InteractionMenuOverrideState state) override;
  void OnExclusiveMenuRowStateChanged(brindlow::ExclusiveMenuRowType type, bool isOn) override;

 private:
  void ChooseBoxMode(bool isRoot);

  engine::Ref<InteractionMenuToggle> grabModeToggle_, manipulationBoxToggle_, ungroupModeToggle_, toolsToggle_,
      incrementalMoveToggle_;
  engine::Ref<engine::Toggle> componentManipulationToggle_, rootManipulationToggle_;
  engine::Ref<IncrementalOptionsViewModel> incrementalOptionsVM_;
  bool ungroupModeToggleAvailable_ = false;
};

}  // namespace brindlow
