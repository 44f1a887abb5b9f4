/*
 * Keeps one list row in step with its analysis target: SetLinkedContent fills the row and stores
 * the target, and later calls refresh single parts of it. The choice about rotation lives in the
 * row itself, flipped by its button, and reaches the target only through SetCMAState. Until a
 * target is linked, the reset button and the state change leave targets alone.
 */
#include "pathanalysis/analysis/PathAnalysisTargetDetailsRow.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "pathanalysis/analysis/AnalysisTargetComponent.h"
#include "pathanalysis/setup/SetUpComponent.h"
#include "ui/feedback/ButtonBehaviour.h"
#include "ui/tooltips/HoverTooltips.h"

namespace brindlow {

COMPONENT(PathAnalysisTargetDetailsRow, FIELD(iconImage_).Required(), FIELD(movedStatusImage_).Required(),
          FIELD(rotationRequiredImage_).Required(), FIELD(nameText_).Required(), FIELD(selectedStateMarker_).Required(),
          FIELD(resetButton_).Required(), FIELD(movedStatusTooltip_).Required(),
          FIELD(rotationRequiredTooltip_).Required(), FIELD(defaultComponentIcon_), FIELD(rotationRequiredSprite_),
          FIELD(rotationNotRequiredSprite_), FIELD(notMovedColour_), FIELD(movedColour_), FIELD(notMovedText_),
          FIELD(movedText_), FIELD(rotationRequiredText_), FIELD(rotationNotRequiredText_),
          METHOD(OnResetAnalysisTargetButtonPressed), METHOD(OnRotationIsRequiredButtonPressed))

void PathAnalysisTargetDetailsRow::SetLinkedContent(AnalysisTargetComponent* target) {
  // Without a target the row keeps the one it had, with its icon and texts.
  if (!target)
    return engine::Log::Error("SetLinkedContent called on {}, but no analysis target provided", Owner().Name());
  target_ = target;
  const auto thumbnail = SetUpComponent::Thumbnail(*target->LinkedComponent());
  iconImage_->SetSprite(thumbnail ? thumbnail : defaultComponentIcon_);
  nameText_->SetText(target->Name());
  UpdateMovedStatus(target->IsAtEndPositionAndRotation());
  UpdateRotationIsRequiredButtonTooltip();
}

void PathAnalysisTargetDetailsRow::UpdateMovedStatus(bool isAtEndPositionAndRotation) {
  // True means the target stands at its end pose: it counts as not moved, and the reset button is
  // off because SetToEnd would change nothing.
  movedStatusImage_->SetColor(isAtEndPositionAndRotation ? notMovedColour_ : movedColour_);
  resetButton_->SetInteractable(!isAtEndPositionAndRotation);
  movedStatusTooltip_->SetDescription(isAtEndPositionAndRotation ? notMovedText_ : movedText_);
}

void PathAnalysisTargetDetailsRow::SetCMAState(CMAState state) {
  // The new state is stored before the comparison, so a repeated state ends here and the target
  // gets the choice once per entry into ReadyToMoveToEnd. A later press of the button reaches it
  // at the next entry.
  if (std::exchange(state_, state) == state) return;
  if (state == CMAState::ReadyToMoveToEnd && target_) target_->SetRotationIsRequired(rotationIsRequired_);
  selectedStateMarker_->SetActive(state == CMAState::SetStartPosition);
}

void PathAnalysisTargetDetailsRow::UpdateRotationIsRequiredButtonTooltip() {
  rotationRequiredTooltip_->SetDescription(rotationIsRequired_ ? rotationRequiredText_ : rotationNotRequiredText_);
}

void PathAnalysisTargetDetailsRow::OnResetAnalysisTargetButtonPressed() {
  if (target_) target_->SetToEnd();
}

void PathAnalysisTargetDetailsRow::OnRotationIsRequiredButtonPressed() {
  rotationIsRequired_ = !rotationIsRequired_;
  rotationRequiredImage_->SetSprite(rotationIsRequired_ ? rotationRequiredSprite_ : rotationNotRequiredSprite_);
  UpdateRotationIsRequiredButtonTooltip();
  rotationRequiredTooltip_->OnPointerEnter({});  // updates the tooltip that is shown at the moment
}

}  // namespace brindlow
