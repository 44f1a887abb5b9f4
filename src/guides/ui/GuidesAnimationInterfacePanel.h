#pragma once

#include "experiences/animation/panels/AnimationInterfacePanel.h"

namespace brindlow {

// Takes the place of the program's animations panel while a guide is open.
class GuidesAnimationInterfacePanel : public AnimationInterfacePanel {
  RECORD(GuidesAnimationInterfacePanel);

 public:
  void DestroyPanel() override;  // gives the place back

 protected:
  void OnStart() override;
  void OnDestroy() override { DestroyPanel(); }

 private:
  engine::Ref<IAnimationUI> layoutsPanel_;  // the one that it has replaced
};

}  // namespace brindlow
