#pragma once

#include "shell/InteractionMenuMode.h"
#include "ui/panels/BasePanelBehaviour.h"

namespace brindlow {

class ChecklistsManager;

// The floating panel with the checklist pages; listed only in a session's layout.
class ChecklistsPanel : public BasePanelBehaviour {
  RECORD(ChecklistsPanel);

 public:
  void Initialise(ChecklistsManager& manager);  // it is hidden afterwards
  void SetPanelIsShowing(bool isShowing) override;

 private:
  void OnMenuModeChanged(InteractionMenuMode mode);

  engine::Ref<ChecklistsManager> checklistsManager_;
};

}  // namespace brindlow
