/*
 * Puts the save question to the user and runs the action that belongs to the pressed button. Show
 * stores three callbacks, fills in the name, time and warnings, and only then activates the panel
 * and raises PanelShowCallback. Each button goes through Answer, with cancel passing no action.
 * The callbacks stay stored until the next Show replaces them.
 */
#include "layout/editing/panels/LayoutSaveQuestionPanel.h"

#include <fmt/chrono.h>

#include "engine/data/Fields.h"
#include "engine/ui/UiText.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/ILayoutContent.h"
#include "shell/SceneObjectExtensions.h"

namespace brindlow {

COMPONENT(LayoutSaveQuestionPanel, FIELD(titleBarText_).Required(), FIELD(layoutNameHintText_).Required(),
          FIELD(layoutNameText_).Required(), FIELD(layoutTimeSavedHintText_).Required(),
          FIELD(layoutTimeSavedText_).Required(), FIELD(unsavedPathAnalysisWarningBodyText_).Required(),
          FIELD(unsavedPathAnalysisWarningPanel_).Required(), FIELD(PanelShowCallback),
          METHOD(OnSaveAsNewButtonPressed), METHOD(OnSaveOverwriteButtonPressed), METHOD(OnDoNotSaveButtonPressed),
          METHOD(OnCancelButtonPressed))

void LayoutSaveQuestionPanel::Show(const std::string& experienceType, const LayoutSaveInfo& saveInfo,
                                   Action saveAsNewCallback, Action saveOverwriteCallback, Action doNotSaveCallback) {
  saveAsNewCallback_ = std::move(saveAsNewCallback);
  saveOverwriteCallback_ = std::move(saveOverwriteCallback);
  doNotSaveCallback_ = std::move(doNotSaveCallback);
  titleBarText_->SetText(fmt::format("Save {}?", experienceType));
  layoutNameHintText_->SetText(fmt::format("Current {}:", experienceType));
  layoutNameText_->SetText(saveInfo.ExperienceName);
  // The same time field serves both cases, so the hint tells which one it is.
  layoutTimeSavedHintText_->SetText(saveInfo.HasBeenSaved ? "Last Saved:" : "Time Opened:");
  SetTimeLastSavedText(saveInfo.LastModificationTime);
  UpdateUnsavedPathAnalysisWarningVisibility();
  SceneObjectExtensions::EnsureActive(&Owner());
  PanelShowCallback();
}

void LayoutSaveQuestionPanel::SetTimeLastSavedText(engine::DateTime time) {
  const std::tm local = fmt::localtime(static_cast<std::time_t>(time.ToUnix()));
  layoutTimeSavedText_->SetText(fmt::format("{:%d %b %Y %H:%M:%S}", local));
}

// Puts each non-empty warning on its own line: "A", "" and "B" become "A", a line break and "B".
// With none at all the warning panel is hidden.
void LayoutSaveQuestionPanel::UpdateUnsavedPathAnalysisWarningVisibility() {
  std::string warnings;
  for (const ILayoutContent* content : BaseComponentManager::Instance->Contents())
    if (const std::string warning = content->UnsavedChanges(); !warning.empty())
      warnings += (warnings.empty() ? "" : "\n") + warning;
  unsavedPathAnalysisWarningBodyText_->SetText(warnings);
  unsavedPathAnalysisWarningPanel_->SetActive(!warnings.empty());
}

// Takes the action by value, so it survives even if it calls Show and replaces the stored
// callbacks while running.
void LayoutSaveQuestionPanel::Answer(Action action) {
  // Hidden first, so an action that opens this panel again is not undone.
  SceneObjectExtensions::DeactivateParentHierarchy(&Owner());
  if (action) action();
}

}  // namespace brindlow
