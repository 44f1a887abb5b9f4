#pragma once

#include "engine/core/Event.h"
#include "ui/panels/BasePanelBehaviour.h"

namespace brindlow {

// The floating panel around an AnimationInterfacePanel.
class AnimationInterfacePanelBehaviour : public BasePanelBehaviour {
  RECORD(AnimationInterfacePanelBehaviour);

  engine::Callback<> PanelDestroyed;
  engine::Callback<bool> PanelShowing;  // when set, it shows and hides the panel instead

  void SetPanelIsShowing(bool isShowing) override;
  void DestroyPanel() override;
};

}  // namespace brindlow
