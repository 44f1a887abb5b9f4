// The overview's comparison of several recordings.
#include <algorithm>
#include <array>

#include "engine/ui/UiImage.h"
#include "pathanalysis/display/PathDisplayManager.h"
#include "pathanalysis/ui/PathAnalysisDefinitionDetailsRow.h"
#include "pathanalysis/ui/PathAnalysisOverviewInterface.h"
#include "pathanalysis/ui/PathAnalysisPlaybackDurationIndicator.h"

namespace brindlow {

namespace {

constexpr std::array<engine::Color, 5> DEFAULT_COLORS_LIST{
    {{0, 0, 1, 1}, {1, 0, 0, 1}, {1, 0.92156863f, 0.015686275f, 1}, {0, 1, 0, 1}, {1, 0, 1, 1}}};

void Display(const PathAnalysisDefinition& definition) {
  PathDisplayManager::Instance->DisplayMultiplePaths(definition.Paths, definition.RecordingPlatform);
}

}  // namespace

void PathAnalysisOverviewInterface::DisplayMultiplePathAnalysisInstances(PathAnalysisDefinitionList definitions) {
  // ShowComparison dereferences the longest element, and an empty list has none.
  assert(!definitions.empty());
  // Stored before ShowComparison, which looks for the longest recording in it.
  currentPathAnalysisDefinitions_ = definitions;
  currentlyShowingPathAvatars_ = currentlyShowingPathLines_ = true;
  instantiatedDefinitionDetailsRows_.Show(
      *comparisonRowTemplate_, *comparisonRowParent_, definitions.size(),
      [&](PathAnalysisDefinitionDetailsRow& row, size_t i) {
        // The paths are displayed before the row is asked to colour them.
        Display(*definitions[i]);
        row.SetLinkedInstance(definitions[i]);
        // Recordings beyond the palette fall back to its first colour: index 4 takes the fifth
        // entry, while 5 and 6 both take entry 0.
        row.UpdatePathDisplayColor(DEFAULT_COLORS_LIST[i < DEFAULT_COLORS_LIST.size() ? i : 0]);
      });
  // Has to come before the bars, because it sets the longest recording, whose length PathDuration
  // returns.
  ShowComparison();

  durationBars_.Show(
      *durationBarTemplate_, *durationBarContainer_, definitions.size(),
      [&](PathAnalysisPlaybackDurationIndicator& bar, size_t i) {
        // Each bar is placed by its share of the longest recording: lengths of 30 and 60 give 0.5
        // and 1. If all lengths are zero, the bars go to 0 and nothing is divided by zero.
        bar.PositionIndicator(PathDuration() > 0 ? definitions[i]->GetTotalElapsedTime() / PathDuration() : 0);
        bar.SetIndicatorColor(instantiatedDefinitionDetailsRows_[i]->CurrentColor());
        instantiatedDefinitionDetailsRows_[i]->SetLinkedDurationIndicator(&bar);
      });
}

void PathAnalysisOverviewInterface::ReturnToMultiplePathOverview() {
  // Goes through the rows and not the list of definitions, because the rows still hold the current
  // colours.
  for (PathAnalysisDefinitionDetailsRow* row : instantiatedDefinitionDetailsRows_) {
    Display(*row->LinkedAnalysis());
    row->UpdatePathDisplayColor(row->CurrentColor());
  }
  ShowComparison();
}

// Of recordings that are equally long, the first gives the clock.
void PathAnalysisOverviewInterface::ShowComparison() {
  // With the longest recording as the clock, the slider reaches the end of every other one too.
  currentLongestPathAnalysisDefinition_ =
      *std::ranges::max_element(currentPathAnalysisDefinitions_, {}, &PathAnalysisDefinition::GetTotalElapsedTime);
  reviewingRecordingAfterCreation_ = false;
  SetOverviewState(OverviewState::MultiplePathsOverview);
  // The recordings were displayed again just before, so the switches have to be applied to them
  // anew.
  ApplyComparisonSwitches();
  SetPlaybackToStart();
}

void PathAnalysisOverviewInterface::ClearMultiplePathOverview() {
  currentPathAnalysisDefinitions_.clear();
  instantiatedDefinitionDetailsRows_.Hide();
  durationBars_.Hide();
}

void PathAnalysisOverviewInterface::OnShowHideAvatarsButtonPressed() {
  currentlyShowingPathAvatars_ = !currentlyShowingPathAvatars_;
  ApplyComparisonSwitches();
}

void PathAnalysisOverviewInterface::OnShowHidePathLinesButtonPressed() {
  currentlyShowingPathLines_ = !currentlyShowingPathLines_;
  ApplyComparisonSwitches();
}

void PathAnalysisOverviewInterface::ApplyComparisonSwitches() {
  // Each icon offers the opposite of the current state: while the avatars are shown, the button
  // carries the hide icon.
  avatarsButtonImage_->SetSprite(currentlyShowingPathAvatars_ ? hideAvatarsIcon_ : showAvatarsIcon_);
  linesButtonImage_->SetSprite(currentlyShowingPathLines_ ? hideLinesIcon_ : showLinesIcon_);
  for (PathAnalysisDefinitionDetailsRow* row : instantiatedDefinitionDetailsRows_) row->UpdatePathVisibility();
}

}  // namespace brindlow
