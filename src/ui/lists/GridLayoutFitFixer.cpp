/*
 * Sets a grid's cell width so that two cells and the gap between them span the container, when
 * enabled and again two frame ends after the count of active children changes.
 */
#include "ui/lists/GridLayoutFitFixer.h"

#include "engine/data/Fields.h"
#include "shell/SceneObjectExtensions.h"

using namespace engine;

namespace brindlow {

COMPONENT(GridLayoutFitFixer, FIELD(gridLayout_), FIELD(modelButtonContainer_))

void GridLayoutFitFixer::OnEnable() {
  UpdateModelButtonGridLayout();
}

void GridLayoutFitFixer::OnUpdate() {
  const int count = TransformExtensions::GetActiveChildCount(&Owner());
  if (std::exchange(activeChildCount_, count) != count) StartRoutine(UpdateLater());
}

Routine GridLayoutFitFixer::UpdateLater() {
  co_await EndOfFrame();
  co_await EndOfFrame();
  UpdateModelButtonGridLayout();
}

void GridLayoutFitFixer::UpdateModelButtonGridLayout() {
  if (!gridLayout_) gridLayout_ = Owner().Get<GridLayout>();
  if (!modelButtonContainer_) modelButtonContainer_ = gridLayout_->Owner().Get<RectTransform>();
  // One gap lies between two columns: a container 410 wide with spacing 10 gives cells 200 wide.
  // The height stays as set.
  const float width = (modelButtonContainer_->Size().x - gridLayout_->Spacing().x) * 0.5f;
  gridLayout_->SetCellSize({width, gridLayout_->CellSize().y});
}

}  // namespace brindlow
