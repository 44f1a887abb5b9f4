/*
 * Shows one ghost and turns the controls of its row into calls on that ghost, its parent, the
 * ghost area or the manipulation handler. The ghost area fills a row through Show() and may give
 * it another ghost later, so the handlers work on the ghost shown last.
 */
#include "guides/author/ghosts/GhostRowUI.h"

#include "engine/data/Fields.h"
#include "engine/math/Types.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "guides/author/ghosts/GhostArea.h"
#include "guides/author/info/AuthorMenuInfoPanel.h"
#include "guides/hands/GuidesManipulationHandler.h"
#include "guides/hands/TooltipHandler.h"
#include "guides/objects/GhostParent.h"
#include "guides/objects/GhostType.h"
#include "guides/objects/GuidesGhost.h"
#include "guides/objects/GuidesObject.h"
#include "guides/ui/GuideSnapCommentManager.h"
#include "ui/feedback/ButtonBehaviour.h"

using namespace engine;

namespace brindlow {

COMPONENT(GhostRowUI, FIELD(number_).Required(), FIELD(automoverToggle_).Required(), FIELD(requiredToggle_).Required(),
          FIELD(manipulateToggle_).Required(), FIELD(manipulateImage_).Required(), FIELD(copyButton_).Required(),
          METHOD(OnCopyGhostPositionButtonPressed), METHOD(OnDeleteGhostButtonPressed),
          METHOD(OnManipulateGhostToggled), METHOD(OnAutoMovementToggled), METHOD(OnRequirementToggled),
          METHOD(OnSnapCommentButtonPressed))

GhostArea* GhostRowUI::GhostArea() const {
  return Owner().GetInParents<brindlow::GhostArea>(Reach::InactiveToo);
}

void GhostRowUI::Show(GuidesGhost& ghost) {
  ghost_ = &ghost;
  // The index counts from 0 and the display from 1: index 0 appears as "1" and names the row
  // "Ghost 1".
  const std::string number = std::to_string(ghost.GhostIndex() + 1);
  Owner().SetName("Ghost " + number);
  number_->SetText(number);
  // The target counts as on while its type is still Normal, because its tool is yet to be chosen.
  // Otherwise a list filled again in between would show the toggle off.
  automoverToggle_->SetOnQuietly(ghost.GhostType() != GhostType::Normal || GhostArea()->TargetGhost() == &ghost);
  requiredToggle_->SetOnQuietly(ghost.IsRequired());
  copyButton_->SetInteractable(ghost.IsLastGhost());
}

void GhostRowUI::AutoMoverDeleted() {
  automoverToggle_->SetOnQuietly(false);
}

void GhostRowUI::OnManipulationStateChange(const GuidesObject* guidesObject, bool isOn) {
  // The area tells each row of a change, so a change for another object switches this row off.
  const bool isOwn = isOn && guidesObject == ghost_.Get();
  manipulateImage_->SetColor(isOwn ? AuthorMenuInfoPanel::Instance->ManipulationVisualsColor() : Color{1, 1, 1, 1});
  manipulateToggle_->SetOnQuietly(isOwn);
}

void GhostRowUI::OnCopyGhostPositionButtonPressed() {
  ghost_->Parent()->CopyGhostPosition();
}

void GhostRowUI::OnDeleteGhostButtonPressed() {
  GuidesGhost& ghost = *ghost_;  // the row may show the next one meanwhile
  // Manipulation ends while the ghost still exists, before it is deleted.
  GuidesManipulationHandler::EndManipulationIfManipulatedObject(ghost);
  ghost.Delete();
  TooltipHandler::HideTooltip();
}

void GhostRowUI::OnManipulateGhostToggled(bool isOn) {
  // Whatever was being manipulated ends first, so one row can take over from another, and
  // switching off needs no more than this.
  GuidesManipulationHandler::EndManipulation();
  if (isOn) GuidesManipulationHandler::ManipulateObject(*ghost_);
}

void GhostRowUI::OnAutoMovementToggled(bool isOn) {
  // Off has to clear the target as well as the type, since Show() takes either one as a reason to
  // show the toggle on.
  GhostArea()->SetAutoMoverButtonsActive(isOn ? Ghost() : nullptr, isOn);
  if (!isOn) ghost_->SetType(GhostType::Normal, true);
}

void GhostRowUI::OnRequirementToggled(bool isOn) {
  ghost_->SetRequired(isOn);
}

void GhostRowUI::OnSnapCommentButtonPressed() {
  GuideSnapCommentManager::Instance->Hide();  // another ghost's message may still be open, and is kept
  GuideSnapCommentManager::Instance->Show(ghost_->SnapCommentText());
  GuideSnapCommentManager::Instance->SetCurrentGhost(ghost_);
}

}  // namespace brindlow
