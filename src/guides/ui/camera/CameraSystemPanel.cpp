#include "guides/ui/camera/CameraSystemPanel.h"

#include "engine/data/Fields.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiImage.h"
#include "guides/ui/camera/CameraSystem.h"

using namespace engine;

namespace brindlow {

FIELDS(CameraSystemPanel, BASE(GuidesBasePanel), FIELD(camSystem_).Required(), FIELD(image_).Required(),
       FIELD(cameraVisibilityToggle_).Required(), METHOD(OnCameraVisibilityTogglePressed))

UiTexture* CameraSystemPanel::Image() const {
  return image_;
}

void CameraSystemPanel::Initialise() {
  cameraVisibilityToggle_->SetOnQuietly(true);
  GuidesBasePanel::Initialise();
}

void CameraSystemPanel::ClosePanel() {
  GuidesBasePanel::ClosePanel();
  camSystem_->HideCameraSystem();
}

void CameraSystemPanel::SetPanelIsShowing(bool isShowing) {
  GuidesBasePanel::SetPanelIsShowing(isShowing);
  if (isShowing) MoveToSpawnPosition();
}

void CameraSystemPanel::OnCameraVisibilityTogglePressed(bool isOn) {
  camSystem_->SetCameraVisibility(isOn);
}

}  // namespace brindlow
