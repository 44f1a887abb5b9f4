#pragma once

#include "guides/ui/GuidesBasePanel.h"

namespace engine {
class Toggle;
class UiTexture;
}  // namespace engine

namespace brindlow {

class CameraSystem;

// Shows the view of the hand-held camera.
class CameraSystemPanel : public GuidesBasePanel {
  RECORD(CameraSystemPanel);

 public:
  engine::UiTexture* Image() const;

  void Initialise() override;
  void ClosePanel() override;  // the camera goes too
  void SetPanelIsShowing(bool isShowing) override;
  void OnCameraVisibilityTogglePressed(bool isOn);

 private:
  engine::Ref<CameraSystem> camSystem_;
  engine::Ref<engine::UiTexture> image_;
  engine::Ref<engine::Toggle> cameraVisibilityToggle_;
};

}  // namespace brindlow
