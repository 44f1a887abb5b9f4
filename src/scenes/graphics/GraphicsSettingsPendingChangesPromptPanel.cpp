/*
 * Shows a list of changes and keeps the caller's callbacks until a button answers, then closes and
 * runs the chosen one. The stored callbacks, the active flag and the owner object's active state
 * change together in ShowPendingChanges and Hide.
 */
#include "scenes/graphics/GraphicsSettingsPendingChangesPromptPanel.h"

#include "engine/data/Fields.h"

using namespace engine;

namespace brindlow {

COMPONENT(GraphicsSettingsPendingChangesPromptPanel, FIELD(pendingChangesContentArea_).Required(),
          FIELD(pendingChangeEntryUI_).Required(), FIELD(backButton_).Required(), METHOD(OnApplyButtonPressed),
          METHOD(OnDiscardButtonPressed), METHOD(OnBackButtonPressed))

void GraphicsSettingsPendingChangesPromptPanel::ShowPendingChanges(const std::vector<PendingChangeEntry>& changes,
                                                                   Actions actions) {
  pendingChangeEntries_.Show(*pendingChangeEntryUI_, *pendingChangesContentArea_, changes.size(),
                             [&](PendingChangeEntryUI& row, size_t i) { row.SetUI(changes[i]); });
  actions_ = std::move(actions);
  backButton_->SetActive(actions_.onBack != nullptr);
  panelActiveState_ = true;
  Owner().SetActive(true);
}

void GraphicsSettingsPendingChangesPromptPanel::Hide() {
  actions_ = {};
  panelActiveState_ = false;
  Owner().SetActive(false);
}

// Takes its own copy of the callback because Hide clears actions_, the place it came from. Hiding
// first lets the action show this panel again without having it closed afterwards.
void GraphicsSettingsPendingChangesPromptPanel::Answer(std::function<void()> action) {
  Hide();
  if (action) action();
}

}  // namespace brindlow
