/*
 * Connects the panel's controls with the camera system, on top of the opening and closing that
 * GuidesBasePanel provides.
 */
#include "guides/ui/camera/CameraSystemPanel.h"

#include "engine/data/Fields.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiImage.h"
#include "guides/ui/camera/CameraSystem.h"
#include "ui/space/CameraFacingBillboard.h"

using namespace engine;

namespace brindlow {

COMPONENT(CameraSystemPanel, BASE(GuidesBasePanel), FIELD(camSystem_).Required(), FIELD(image_).Required(),
          FIELD(cameraVisibilityToggle_).Required(), FIELD(lookAtPlayer_).Required(), FIELD(pinPanelToggle_).Required(),
          METHOD(OnCameraVisibilityTogglePressed), METHOD(SetPinned))

UiTexture* CameraSystemPanel::Image() const {
  return image_;
}

void CameraSystemPanel::Initialise() {
  // Matches cameraVisible_ in CameraSystem, which also starts as true.
  cameraVisibilityToggle_->SetOnQuietly(true);
  GuidesBasePanel::Initialise();
}

void CameraSystemPanel::ClosePanel() {
  GuidesBasePanel::ClosePanel();
  // This calls back into SetPanelIsShowing(false), so hiding has to bear being done twice.
  camSystem_->HideCameraSystem();
}

void CameraSystemPanel::SetPanelIsShowing(bool isShowing) {
  GuidesBasePanel::SetPanelIsShowing(isShowing);
  // Each showing begins at the spawn position, wherever the panel was left.
  if (isShowing) MoveToSpawnPosition();
}

void CameraSystemPanel::OnCameraVisibilityTogglePressed(bool isOn) {
  camSystem_->SetCameraVisibility(isOn);
}

void CameraSystemPanel::SetPinned(bool isPinned) {
  lookAtPlayer_->SetEnabled(!isPinned);
  // OnWake calls this as well, so the toggle has to be brought into line here.
  pinPanelToggle_->SetOnQuietly(isPinned);
}

}  // namespace brindlow
