#pragma once

#include <memory>

#include "pathanalysis/animation/OrthogonalAnimationManager.h"
#include "pathanalysis/animation/OrthogonalAnimationObjectDetailsRow.h"
#include "ui/lists/RowList.h"

namespace brindlow {

// What both pages about animations have: a list of the finished ones, and a label for the chosen one.
class OrthogonalAnimationDisplayManager : public engine::Component {
  RECORD(OrthogonalAnimationDisplayManager);

 protected:
  void ShowAnimationRowList(OrthogonalAnimationDisplayRowType type);  // or the text that there are none
  void ClearAnimationRowList() { rows_.Hide(); }
  void ShowLabelRow(OrthogonalAnimationComponent* component);  // none: hides it
  void PlaceLabelRow(engine::SceneObject& container);

  engine::Ref<OrthogonalAnimationManager> manager_;  // from the page's Initialise on

 private:
  // Set in the scene.
  std::shared_ptr<engine::Template> rowTemplate_;
  engine::Ref<engine::SceneObject> list_, componentSelectionScrollViewContent_, noComponentsToEditText_;

  RowList<OrthogonalAnimationObjectDetailsRow> rows_;
  engine::Ref<OrthogonalAnimationObjectDetailsRow> labelRow_;
};

}  // namespace brindlow
