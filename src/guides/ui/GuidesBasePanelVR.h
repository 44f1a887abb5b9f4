#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

// A panel of a guide that is opened and closed without knowing its kind. It is its own scene object.
class GuidesBasePanelVR : public engine::Component {
  RECORD(GuidesBasePanelVR);

 public:
  virtual void ShowPanel() { SetPanelIsShowing(true); }  // also when it is unavailable
  virtual void SetPanelIsShowing(bool isShowing);
  virtual void ClosePanel() {}
  virtual void SetPanelIsAvailable(bool) {}

  bool IsAvailable() const { return isAvailable_; }
  bool IsShowing() const { return isShowing_; }
  bool CanBeClosed() const { return canBeClosed_; }

 protected:
  void InitialisePanel() { hasPanelInitialised_ = true; }
  void MoveToSpawnPosition();  // beside the step panel, in place of another pop-up

  bool isAvailable_ = true;
  bool isShowing_ = true;
  bool canBeClosed_ = false;
  bool hasPanelInitialised_ = false;
};

}  // namespace brindlow
