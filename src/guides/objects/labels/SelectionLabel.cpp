/*
 * Turns a part label into a verdict on a selection, with colour and picture chosen by one flag,
 * and remembers the step on which it was made. Each step load is then compared with that step to
 * decide whether the label remains.
 */
#include "guides/objects/labels/SelectionLabel.h"

#include "engine/data/Fields.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/UiImage.h"
#include "guides/model/GuideDataManager.h"
#include "guides/model/GuidesManager.h"
#include "model/outline/ActiveOutlineEffects.h"
#include "model/tree/MeshNodeViewModel.h"

using namespace engine;

namespace brindlow {

COMPONENT(SelectionLabel, BASE(NodeLabel), FIELD(background_).Required(), FIELD(graphic_).Required(),
          FIELD(correctSelectionColour_), FIELD(incorrectSelectionColour_), FIELD(correctSelectionTick_).Required(),
          FIELD(incorrectSelectionCross_).Required())

void SelectionLabel::Initialise(MeshNodeViewModel& parentNode, bool correctSelection, Guid stepId,
                                const std::string& overwriteName) {
  NodeLabel::Initialise(parentNode, overwriteName);
  type_ = correctSelection ? LabelType::CorrectSelection : LabelType::IncorrectSelection;
  selectionStepId_ = stepId;
  background_->SetColor(correctSelection ? correctSelectionColour_ : incorrectSelectionColour_);
  graphic_->SetSprite(correctSelection ? correctSelectionTick_ : incorrectSelectionCross_);
  graphic_->Owner().SetActive(true);
}

void SelectionLabel::LoadAStep(Guid stepId) {
  const GuideDataManager& guide = GuidesManager::Instance->DataManager();
  // Both conditions are needed: for a selection on step 2, step 3 of the same task keeps the
  // label, while step 1 or a step of another task removes it.
  if (guide.GetTaskId(stepId) == guide.GetTaskId(selectionStepId_) && guide.StepIsAfter(stepId, selectionStepId_))
    return;
  // The outline goes first, because the part is read from this label, which no longer exists after
  // DestroyLabel.
  if (ParentMeshNode()) ActiveOutlineEffects::Remove(ParentMeshNode(), false);
  DestroyLabel();
}

}  // namespace brindlow
