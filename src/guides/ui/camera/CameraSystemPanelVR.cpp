/*
 * Pins the panel by switching off the billboard that turns it to the user, and keeps the toggle in
 * line when OnWake unpins it.
 */
#include "guides/ui/camera/CameraSystemPanelVR.h"

#include "engine/data/Fields.h"
#include "engine/ui/Toggle.h"
#include "ui/space/CameraFacingBillboard.h"

using namespace engine;

namespace brindlow {

COMPONENT(CameraSystemPanelVR, BASE(CameraSystemPanel), FIELD(lookAtPlayer_).Required(),
          FIELD(pinPanelToggle_).Required(), METHOD(SetPinned))

void CameraSystemPanelVR::SetPinned(bool isPinned) {
  lookAtPlayer_->SetEnabled(!isPinned);
  pinPanelToggle_->SetOnQuietly(isPinned);
}

}  // namespace brindlow
