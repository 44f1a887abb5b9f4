#pragma once

#include <vector>

#include "ui/menu/InteractionMenuRow.h"

namespace brindlow {

class PanoramicCapture;

// The menu row for the layout as a whole: saving, the table top, the 360° picture.
class MenuRowLayoutManage : public InteractionMenuRow {
  RECORD(MenuRowLayoutManage);

 public:
  static inline engine::Ref<MenuRowLayoutManage> Instance;

  void Initialise() override;

  static bool CanSave();  // whether the save buttons are to show now
  void SetSaveState(bool isAvailable);
  void SetTabletopViewToggle(bool isOn);
  void SetTabletopViewToggleInteractable(bool isInteractable);
  void OnCapture360ImageButtonPressed();

 protected:
  void OnMenuModeChanged(InteractionMenuMode mode) override;
  void OnMenuOverrideStateChanged(InteractionMenuOverrideState state) override;

 private:
  void LeaveWallMode();

  engine::Ref<InteractionMenuToggle> tabletopViewToggle_;
  engine::Ref<InteractionMenuSelectable> layoutSaveOverwriteButton_, layoutSaveAsNewButton_;
  std::vector<engine::Ref<engine::SceneObject>> dynamicWallsControls_;  // for sites that enable them
  engine::Ref<PanoramicCapture> panoramicCapture_;
};

}  // namespace brindlow
