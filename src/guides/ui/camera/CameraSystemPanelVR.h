#pragma once

#include "guides/ui/camera/CameraSystemPanel.h"

namespace brindlow {

class CameraFacingBillboard;

// The camera's panel in the room: it turns to the user until it is pinned.
class CameraSystemPanelVR : public CameraSystemPanel {
  RECORD(CameraSystemPanelVR);

 public:
  void SetPinned(bool isPinned);

 protected:
  void OnWake() override { SetPinned(false); }

 private:
  engine::Ref<CameraFacingBillboard> lookAtPlayer_;
  engine::Ref<engine::Toggle> pinPanelToggle_;
};

}  // namespace brindlow
