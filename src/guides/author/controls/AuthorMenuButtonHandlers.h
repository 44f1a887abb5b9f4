#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "guides/author/controls/TreeNavigationButton.h"

namespace brindlow {

class AuthorMenuInfoPanel;
class GuidesObject;

// The operations ("verbs") to which AuthorPanelSelectable binds the controls of the info panel by name. Each acts on
// the object that the panel shows, and does nothing for a kind of object that it doesn't serve.
class AuthorMenuButtonHandlers : public engine::Component {
  RECORD(AuthorMenuButtonHandlers);

 public:
  // Its state on this step, and on the others.
  void OnManipulationToggled(bool isOn);
  void SetDisassembled();
  void OnAssembledStateToggled(bool isOn);
  void OnCopyAssembledStateForwardPressed();
  void OnCopyAssembledStatePreviousPressed();
  void OnCopyPositionToFutureStepsPressed();
  void OnCopyPositionToPreviousStepsPressed();
  void OnVisibilityToggled(bool isOn);
  void OnHideInFutureStepsPressed();
  void OnHideInPreviousStepsPressed();
  void OnResetOrientationPressed();
  void OnRestoreToCADPositionPressed();
  void OnSelectionRequirementToggled(bool isOn);

  // Assemblies, and deleting.
  void OnDetachNodePressed();
  void OnReattachNodePressed();
  void OnDeleteAssemblyPressed();
  void OnDeletePressed();
  void OnProductStructurePanelButtonPressed();
  void OnTreeNavigationButtonPressed(TreeNavigationButton::ButtonType type);

  // Ghosts.
  void OnAddGhostButtonPressed();
  void OnAddGhostOnPreviousStepPressed();
  void OnLinkAutomoversToggled(bool isOn);

  // Media, animated models and shapes.
  void OnMaximisePressed();
  void OnHideSceneryToggled(bool isOn);
  void OnCycleShapeAnimationPressed();
  void OnCycleArrowCurvaturePressed();
  void OnCycleHandSettingPressed();
  void OnAddShapeLabelPressed();
  void OnRemoveShapeLabelPressed();
  void OnEditShapeColorPressed();
  void OnScaleShapeToggled(bool isOn);
  void OnScaleShapeXToggled(bool);  // these three switch scaling on, whatever the value
  void OnScaleShapeYToggled(bool);
  void OnScaleShapeZToggled(bool);

  // These only log their name, and have no control.
  void OnDeletePopUpCancelPressed();
  void OnConfirmDeletePressed();
  void OnDeclineDeletePressed();
  void OnGroupsPanelButtonPressed();
  void OnLockToggled(bool isOn);

 private:
  template <class T = GuidesObject>
  T* Displayed() const;  // none when it is of another kind
  template <class Action>
  void WithNodeOrGroup(const Action& action) const;
  void SetAssembled(bool isAssembled);

  engine::Ref<AuthorMenuInfoPanel> infoPanel_;
};

}  // namespace brindlow
