/*
 * Fills a page's list with one row per active animation and keeps a single label row for the
 * chosen one. The list is read from manager_, so that has to be set before rows are shown.
 */
#include "pathanalysis/animation/OrthogonalAnimationDisplayManager.h"

#include "engine/data/Fields.h"

namespace brindlow {

COMPONENT(OrthogonalAnimationDisplayManager, FIELD(rowTemplate_).Required(), FIELD(list_).Required(),
          FIELD(componentSelectionScrollViewContent_).Required(), FIELD(noComponentsToEditText_).Required())

void OrthogonalAnimationDisplayManager::ShowAnimationRowList(OrthogonalAnimationDisplayRowType type) {
  const auto& animations = manager_->ActiveOrthogonalAnimations();
  noComponentsToEditText_->SetActive(animations.empty());
  list_->SetActive(!animations.empty());
  rows_.Show(*rowTemplate_, *componentSelectionScrollViewContent_, animations.size(),
             [&](OrthogonalAnimationObjectDetailsRow& row, size_t i) { row.Initialise(*animations[i], type); });
}

void OrthogonalAnimationDisplayManager::ShowLabelRow(OrthogonalAnimationComponent* component) {
  // Made from the template for the first component and reused afterwards. Hiding it before then
  // does nothing.
  if (component && !labelRow_) labelRow_ = rowTemplate_->Make(&Owner())->Get<OrthogonalAnimationObjectDetailsRow>();
  if (component) labelRow_->Initialise(*component, OrthogonalAnimationDisplayRowType::ViewOnlyRow);
  if (labelRow_) labelRow_->Owner().SetActive(component != nullptr);
}

void OrthogonalAnimationDisplayManager::PlaceLabelRow(engine::SceneObject& container) {
  // Has no effect until ShowLabelRow has made the row. Its local pose is kept, so it sits the same
  // way in each container.
  if (labelRow_) labelRow_->Owner().SetParent(&container, engine::KeepPose::Local);
}

}  // namespace brindlow
