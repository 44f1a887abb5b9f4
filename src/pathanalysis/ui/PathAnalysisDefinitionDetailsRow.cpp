/*
 * Shows one recording's name, object count and duration, and applies the row's visibility and
 * colour to all of its paths. Linking a recording resets only the row's button and flag; the paths
 * follow when UpdatePathVisibility is called. Both that method and the colour update need a linked
 * recording whose paths have displays.
 */
#include "pathanalysis/ui/PathAnalysisDefinitionDetailsRow.h"

#include "engine/data/Fields.h"
#include "engine/ui/UiText.h"
#include "pathanalysis/display/PathDisplay.h"
#include "pathanalysis/PathAnalysisManager.h"
#include "pathanalysis/ui/PathAnalysisOverviewInterface.h"
#include "pathanalysis/ui/PathAnalysisPanel.h"
#include "pathanalysis/ui/PathAnalysisPlaybackDurationIndicator.h"

namespace brindlow {

COMPONENT(PathAnalysisDefinitionDetailsRow, BASE(PathAnalysisDetailsRow), FIELD(instanceNameText_).Required(),
          FIELD(objectCountText_).Required(), FIELD(totalTimeText_).Required(), METHOD(OnRowButtonPressed))

void PathAnalysisDefinitionDetailsRow::SetLinkedInstance(std::shared_ptr<PathAnalysisDefinition> definition) {
  linkedAnalysis_ = std::move(definition);
  instanceNameText_->SetText(linkedAnalysis_->Name);
  objectCountText_->SetText(ObjectCountText(*linkedAnalysis_));
  totalTimeText_->SetText(linkedAnalysis_->GetElapsedTimeString() + "s");
  ResetUIState();
}

void PathAnalysisDefinitionDetailsRow::OnShowHidePathDisplayButtonPressed() {
  // The base flips the flag that UpdatePathVisibility reads, so it has to run first.
  PathAnalysisDetailsRow::OnShowHidePathDisplayButtonPressed();
  UpdatePathVisibility();
}

// Lines need the row, the lines switch and, for avatar paths, the avatars switch. With the row on
// and avatars off, an avatar's path gets false for ghost and lines but true for
// SetPathVisualsVisible, which follows the row alone.
void PathAnalysisDefinitionDetailsRow::UpdatePathVisibility() {
  const PathAnalysisOverviewInterface& overview = *PathAnalysisManager::Instance->Panel()->OverviewPage();
  const bool isVisible = LinkedContentCurrentlyVisible();
  for (const std::shared_ptr<Path>& path : linkedAnalysis_->Paths) {
    PathDisplay& display = *path->CurrentPathDisplay;
    const bool showsGhost =
        isVisible && (!display.TrackedObjectIsAvatarRelated() || overview.CurrentlyShowingPathAvatars());
    display.SetPathGhostVisibility(showsGhost);
    display.SetPathVisualsVisibility(showsGhost && overview.CurrentlyShowingPathLines(), false);
    display.SetPathVisualsVisible(isVisible);
  }
}

void PathAnalysisDefinitionDetailsRow::UpdatePathDisplayColor(const engine::Color& colour) {
  PathAnalysisDetailsRow::UpdatePathDisplayColor(colour);
  currentColor_ = colour;
  for (const std::shared_ptr<Path>& path : linkedAnalysis_->Paths)
    path->CurrentPathDisplay->SetPathVisualsColor(colour);
  // The indicator is optional; without one, just the button and the paths take the colour.
  if (LinkedDurationIndicator()) LinkedDurationIndicator()->SetIndicatorColor(colour);
}

void PathAnalysisDefinitionDetailsRow::OnRowButtonPressed() {
  PathAnalysisManager::Instance->DisplayPathAnalysisDefinitionOverview(linkedAnalysis_, false);
}

}  // namespace brindlow
