#pragma once

#include "experiences/animation/panels/AnimationInterfacePanelBehaviour.h"

namespace brindlow {

// The frame of a guide's animations panel: it pops up beside the step panel, and isn't in the list of panels.
class GuidesAnimationInterfacePanelBehaviour : public AnimationInterfacePanelBehaviour {
  RECORD(GuidesAnimationInterfacePanelBehaviour);

 public:
  void InitialisePanel() override {}
  void SetPanelIsShowing(bool isShowing) override;
};

}  // namespace brindlow
