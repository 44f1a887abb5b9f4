#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

// The base of the panels that pop up during a guide. <GuidePanel> is their frame. A panel is its own scene object.
class GuidesBasePanel : public engine::Component {
  RECORD(GuidesBasePanel);

 public:
  virtual void Initialise();                             // makes it closable and hides it
  virtual void ShowPanel() { SetPanelIsShowing(true); }  // also when it is unavailable
  virtual void SetPanelIsShowing(bool isShowing);
  virtual void ClosePanel();                           // hides it and makes it unavailable
  virtual void SetPanelIsAvailable(bool isAvailable);  // hides it, but never shows it

  bool IsAvailable() const { return isAvailable_; }
  bool IsShowing() const { return isShowing_; }

 protected:
  void InitialisePanel() { hasPanelInitialised_ = true; }
  void MoveToSpawnPosition();  // beside the step panel, in place of another pop-up

  bool isAvailable_ = true;
  bool isShowing_ = true;
  bool canBeClosed_ = false;
  bool hasPanelInitialised_ = false;
};

using GuidesBasePanelVR = GuidesBasePanel;

}  // namespace brindlow
