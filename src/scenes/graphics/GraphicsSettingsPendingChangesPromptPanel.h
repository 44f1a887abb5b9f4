#pragma once

#include <functional>

#include "scenes/graphics/PendingChangeEntryUI.h"
#include "ui/lists/RowList.h"

namespace brindlow {

// Lists the graphics changes that are not applied yet, and asks what to do with them.
class GraphicsSettingsPendingChangesPromptPanel : public engine::Component {
  RECORD(GraphicsSettingsPendingChangesPromptPanel);

 public:
  struct Actions {
    std::function<void()> onApply, onDiscard;
    std::function<void()> onBack;  // none: there is no Back button
  };

  void ShowPendingChanges(const std::vector<PendingChangeEntry>& changes, Actions actions);
  void Hide();  // runs no action
  bool PanelActiveState() const { return panelActiveState_; }

  void OnApplyButtonPressed() { Answer(actions_.onApply); }
  void OnDiscardButtonPressed() { Answer(actions_.onDiscard); }
  void OnBackButtonPressed() { Answer(actions_.onBack); }

 private:
  void Answer(std::function<void()> action);

  engine::Ref<engine::SceneObject> pendingChangesContentArea_, backButton_;
  std::shared_ptr<engine::Template> pendingChangeEntryUI_;
  RowList<PendingChangeEntryUI> pendingChangeEntries_;
  Actions actions_;
  bool panelActiveState_ = false;
};

}  // namespace brindlow
