#pragma once

#include <optional>

#include "guides/objects/Toolbox.h"

namespace brindlow {

// Puts the chosen tool into the right hand, and takes it away while the overlay menu is open.
class ToolboxVR : public Toolbox {
  RECORD(ToolboxVR);

 public:
  void EquipTool(GuidesTool tool) override;
  void UseTool(GuidesTool, ToolActivator&) override {}  // the hand does that
  void UseToolForAutoPlayback(ToolActivator&) override {}

 protected:
  void OnStart() override;
  void OnDestroy() override;

 private:
  void OnOverlayMenuActiveStateChanged(bool isOpen);
  void CancelAnimations();
  void PutEverythingAway();

  std::optional<GuidesTool> putAwayForMenu_;
};

}  // namespace brindlow
