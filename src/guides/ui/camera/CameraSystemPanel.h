#pragma once

#include "guides/ui/GuidesBasePanel.h"

namespace engine {
class Toggle;
class UiTexture;
}  // namespace engine

namespace brindlow {

class CameraFacingBillboard;
class CameraSystem;

// Shows the view of the hand-held camera. It turns to the user until it is pinned.
class CameraSystemPanel : public GuidesBasePanel {
  RECORD(CameraSystemPanel, "CameraSystemPanelVR");

 public:
  engine::UiTexture* Image() const;

  void Initialise() override;
  void ClosePanel() override;  // the camera goes too
  void SetPanelIsShowing(bool isShowing) override;
  void OnCameraVisibilityTogglePressed(bool isOn);
  void SetPinned(bool isPinned);

 protected:
  void OnWake() override { SetPinned(false); }

 private:
  engine::Ref<CameraSystem> camSystem_;
  engine::Ref<engine::UiTexture> image_;
  engine::Ref<engine::Toggle> cameraVisibilityToggle_, pinPanelToggle_;
  engine::Ref<CameraFacingBillboard> lookAtPlayer_;
};

using CameraSystemPanelVR = CameraSystemPanel;

}  // namespace brindlow
