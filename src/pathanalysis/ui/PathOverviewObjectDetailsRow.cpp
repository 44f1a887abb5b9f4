/*
 * Fills a row with a path's name, icon, times, length and colour, and keeps the row and the drawn
 * line in step. SetLinkedContent binds the row to the path's display, and the other methods work
 * through that link, so it has to run first. Colour and visibility changes go to the base row and
 * then to the display. The length may arrive later, when the display reports its line as
 * completed.
 */
#include "pathanalysis/ui/PathOverviewObjectDetailsRow.h"

#include "engine/data/Fields.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "pathanalysis/display/PathDisplay.h"
#include "pathanalysis/PathAnalysisManager.h"
#include "shell/ColorExtensions.h"
#include "shell/DisplayText.h"
#include "shell/StringExtensions.h"
#include "ui/tooltips/HoverTooltips.h"
#include "web/records/CADFile.h"

namespace brindlow {

COMPONENT(PathOverviewObjectDetailsRow, BASE(PathAnalysisDetailsRow), FIELD(nameText_).Required(),
          FIELD(startTimeText_).Required(), FIELD(endTimeText_).Required(), FIELD(distanceText_).Required(),
          FIELD(iconImage_).Required(), FIELD(typeIconUser_).Required(), FIELD(typeIconComponent_).Required(),
          FIELD(showHidePathDisplayButtonTooltip_).Required())

void PathOverviewObjectDetailsRow::SetLinkedContent(Path& path) {
  // Set before anything else, since ShowDistance, StoreColor and UpdatePathDisplayColor all go
  // through it. The path must therefore have a current display.
  linkedPathDisplay_ = path.CurrentPathDisplay;
  nameText_->SetText(path.DisplayName());
  ShowIcon(path);
  startTimeText_->SetText(VantorHelpers::GetTimeDisplayString(path.StartTime()));
  endTimeText_->SetText(VantorHelpers::GetTimeDisplayString(path.EndTime()));
  // Shows what is known now; the subscription below calls the same method again once the line is
  // complete.
  ShowDistance();
  linkedPathDisplay_->LineCompleted.Add(this, &PathOverviewObjectDetailsRow::ShowDistance);

  // StoreColor writes to the path held by the display, and the next line reads the colour back
  // from this path. That works because both are the same path.
  if (path.Color.empty()) StoreColor(PathAnalysisManager::DEFAULT_PATH_COLOR);
  UpdatePathDisplayColor(StringExtensions::ToColor(path.Color));
  linkedPathDisplay_->SetPathVisualsVisibility(true, true);
  ResetUIState();
  UpdateShowHidePathDisplayButtonTooltip(true);
}

void PathOverviewObjectDetailsRow::ShowIcon(const Path& path) {
  // A path that does not follow a component gets the user icon.
  if (path.TrackedObjectType != TrackedObjectType::Component) return iconImage_->SetSprite(typeIconUser_);
  const ComponentInstance* component = path.LinkedComponentInstance();
  // The component, its file and the file's image can each be missing; in all three cases the row
  // falls back to the component icon.
  const auto thumbnail = component && component->CADFile() ? component->CADFile()->ImageSprite() : nullptr;
  iconImage_->SetSprite(thumbnail ? engine::Sprite::Of(thumbnail) : typeIconComponent_);
}

// Measuring a long path takes several frames; the display does it with the line.
void PathOverviewObjectDetailsRow::ShowDistance() {
  const std::optional<float> metres = linkedPathDisplay_->Distance();
  // An absent distance shows as an ellipsis, which tells a path still being measured from one of
  // zero length.
  distanceText_->SetText(metres ? ShortDecimalText(*metres, 6) + "m" : "…");
}

void PathOverviewObjectDetailsRow::OnShowHidePathDisplayButtonPressed() {
  // The base goes first, because the line and the tooltip below follow the visibility it leaves
  // behind.
  PathAnalysisDetailsRow::OnShowHidePathDisplayButtonPressed();
  linkedPathDisplay_->SetPathVisualsVisibility(LinkedContentCurrentlyVisible(), true);
  UpdateShowHidePathDisplayButtonTooltip(LinkedContentCurrentlyVisible());
}

void PathOverviewObjectDetailsRow::UpdatePathDisplayColor(const engine::Color& colour) {
  PathAnalysisDetailsRow::UpdatePathDisplayColor(colour);
  linkedPathDisplay_->SetPathVisualsColor(colour);
}

void PathOverviewObjectDetailsRow::StoreColor(const engine::Color& colour) {
  // Kept on the path as text, which SetLinkedContent turns back into a colour when a row is next
  // filled.
  linkedPathDisplay_->PathToDisplay()->Color = ColorExtensions::ToRGBAString(colour);
}

// The argument is the state of the line, so the text names the opposite action: a visible line
// offers Hide.
void PathOverviewObjectDetailsRow::UpdateShowHidePathDisplayButtonTooltip(bool isShown) {
  UITooltipBehaviour& tooltip = *showHidePathDisplayButtonTooltip_;
  tooltip.SetName(isShown ? "Hide the Path Line and Node Visuals" : "Show the Path Line and Node Visuals");
  tooltip.SetEnabled(false);  // hides the old text
  tooltip.SetEnabled(true);
}

}  // namespace brindlow
