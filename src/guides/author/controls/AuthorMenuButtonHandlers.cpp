/*
 * Turns presses and toggles on the author's info panel into operations on what that panel shows. A
 * control finds its handler by name; the handler asks the panel for the current object, narrows it
 * to the kind it serves, and passes the work to the object or to one of the command namespaces. No
 * selection is stored here, so each call sees what the panel shows at that moment. Handlers that
 * change a part's pose or assembled state deal with the running manipulation first, and those that
 * alter what a step asks for refresh the step panel afterwards.
 */
#include "guides/author/controls/AuthorMenuButtonHandlers.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "guides/author/commands/AssemblyMethods.h"
#include "guides/author/commands/GhostMethods.h"
#include "guides/author/commands/SelectableMethods.h"
#include "guides/author/info/AuthorMenuInfoPanel.h"
#include "guides/author/info/DeleteActionPanel.h"
#include "guides/author/info/ShapeArea.h"
#include "guides/hands/GuidesManipulationHandler.h"
#include "guides/model/StepTracker.h"
#include "guides/objects/AnimatedModel.h"
#include "guides/objects/ArrowShape.h"
#include "guides/objects/AssemblyNodeGroup.h"
#include "guides/objects/GhostParent.h"
#include "guides/objects/GuideAssembly.h"
#include "guides/objects/GuideAssemblyNode.h"
#include "guides/objects/GuideShape.h"
#include "guides/objects/GuidesMediaItem.h"
#include "guides/objects/GuidesObject.h"
#include "guides/objects/HandShape.h"
#include "guides/objects/ProductStructureHandler.h"
#include "guides/objects/ShapeMethods.h"
#include "guides/ui/GuidesUI.h"
#include "guides/ui/StepPanel.h"
#include "layout/editing/grab/TransformScaler.h"
#include "model/tree/CADNode.h"

using namespace engine;

namespace brindlow {

// AuthorPanelSelectable looks its verb up in this list, so a handler that is left out can't be
// reached by name, and renaming one breaks the controls that name it. The panel is required
// because the methods use it without a check.
COMPONENT(AuthorMenuButtonHandlers, FIELD(infoPanel_).Required(), METHOD(OnManipulationToggled),
          METHOD(SetDisassembled), METHOD(OnAssembledStateToggled), METHOD(OnCopyAssembledStateForwardPressed),
          METHOD(OnCopyAssembledStatePreviousPressed), METHOD(OnCopyPositionToFutureStepsPressed),
          METHOD(OnCopyPositionToPreviousStepsPressed), METHOD(OnVisibilityToggled), METHOD(OnHideInFutureStepsPressed),
          METHOD(OnHideInPreviousStepsPressed), METHOD(OnResetOrientationPressed),
          METHOD(OnRestoreToCADPositionPressed), METHOD(OnSelectionRequirementToggled), METHOD(OnDetachNodePressed),
          METHOD(OnReattachNodePressed), METHOD(OnDeleteAssemblyPressed), METHOD(OnDeletePressed),
          METHOD(OnProductStructurePanelButtonPressed), METHOD(OnTreeNavigationButtonPressed),
          METHOD(OnAddGhostButtonPressed), METHOD(OnAddGhostOnPreviousStepPressed), METHOD(OnLinkAutomoversToggled),
          METHOD(OnMaximisePressed), METHOD(OnHideSceneryToggled), METHOD(OnCycleShapeAnimationPressed),
          METHOD(OnCycleArrowCurvaturePressed), METHOD(OnCycleHandSettingPressed), METHOD(OnAddShapeLabelPressed),
          METHOD(OnRemoveShapeLabelPressed), METHOD(OnEditShapeColorPressed), METHOD(OnScaleShapeToggled),
          METHOD(OnScaleShapeXToggled), METHOD(OnScaleShapeYToggled), METHOD(OnScaleShapeZToggled),
          METHOD(OnDeletePopUpCancelPressed), METHOD(OnConfirmDeletePressed), METHOD(OnDeclineDeletePressed),
          METHOD(OnGroupsPanelButtonPressed), METHOD(OnLockToggled))

using ScalingMode = TransformScaler::ScalingMode;

// A dynamic cast of null gives null, so callers get the same answer when the panel shows nothing
// and when it shows another kind. T may also be an interface such as GhostParent.
template <class T>
T* AuthorMenuButtonHandlers::Displayed() const {
  return dynamic_cast<T*>(infoPanel_->CurrentlyDisplayedObject());
}

// The action gets the part as its concrete type. Callers therefore pass a generic lambda, in which
// the compiler picks the AssemblyMethods overload for a node or for a group. Anything else
// displayed is skipped.
template <class Action>
void AuthorMenuButtonHandlers::WithNodeOrGroup(const Action& action) const {
  if (auto* node = Displayed<GuideAssemblyNode>()) action(*node);
  if (auto* group = Displayed<AssemblyNodeGroup>()) action(*group);
}

// Its state on this step, and on the others -------------------------------------------------------------

void AuthorMenuButtonHandlers::OnManipulationToggled(bool isOn) {
  // Switching off comes before the check for an object, so a manipulation can be ended even when
  // the panel shows nothing.
  if (!isOn) return GuidesManipulationHandler::EndManipulation();
  if (!Displayed()) return;
  // The part leaves its assembled state before the manipulation takes hold of it. For an object
  // that is neither node nor group, this step merely tells the panel.
  SetDisassembled();
  GuidesManipulationHandler::ManipulateObject(*Displayed());
}

// The panel is told whatever is displayed, so its controls follow a change made by code, such as
// the one in OnManipulationToggled, as well as one made by the user.
void AuthorMenuButtonHandlers::SetAssembled(bool isAssembled) {
  WithNodeOrGroup([&](auto& part) { AssemblyMethods::ToggleAssembledState(part, isAssembled); });
  infoPanel_->OnAssembledStateChange(isAssembled);
}

void AuthorMenuButtonHandlers::SetDisassembled() {
  SetAssembled(false);
}

void AuthorMenuButtonHandlers::OnAssembledStateToggled(bool isOn) {
  // Ends the manipulation before the state changes, so that the part isn't still being manipulated
  // when it is assembled.
  GuidesManipulationHandler::EndManipulation();
  SetAssembled(isOn);
}

// What is copied is the state of the part itself, not that of a control.
void AuthorMenuButtonHandlers::OnCopyAssembledStateForwardPressed() {
  WithNodeOrGroup([](auto& part) { AssemblyMethods::CopyAssembledStateToFutureSteps(part); });
}

void AuthorMenuButtonHandlers::OnCopyAssembledStatePreviousPressed() {
  WithNodeOrGroup([](auto& part) { AssemblyMethods::CopyAssembledStateToPrevousSteps(part); });
}

void AuthorMenuButtonHandlers::OnCopyPositionToFutureStepsPressed() {
  if (auto* object = Displayed()) object->CopyToFutureSteps();
}

void AuthorMenuButtonHandlers::OnCopyPositionToPreviousStepsPressed() {
  if (auto* object = Displayed()) object->CopyToPreviousSteps();
}

void AuthorMenuButtonHandlers::OnVisibilityToggled(bool isOn) {
  // Changes the current step alone; the two handlers below deal with the steps after and before
  // it.
  if (auto* object = Displayed()) object->SetVisibilityStateOnStep(isOn, StepTracker::Instance->CurrentStep());
}

void AuthorMenuButtonHandlers::OnHideInFutureStepsPressed() {
  if (auto* object = Displayed()) object->HideInFutureSteps();
}

void AuthorMenuButtonHandlers::OnHideInPreviousStepsPressed() {
  if (auto* object = Displayed()) object->HideInPreviousSteps();
}

// Ends the manipulation first, because the box would give the object its own pose again.
void AuthorMenuButtonHandlers::OnResetOrientationPressed() {
  GuidesManipulationHandler::EndManipulation();
  if (auto* object = Displayed()) object->RestoreOrientation();
}

void AuthorMenuButtonHandlers::OnRestoreToCADPositionPressed() {
  // Comes before RestoreToCADPosition opens its recorder, so the recorded move starts from where
  // the manipulation left the part.
  GuidesManipulationHandler::EndManipulation();
  if (auto* object = Displayed()) AssemblyMethods::RestoreToCADPosition(*object);
}

void AuthorMenuButtonHandlers::OnSelectionRequirementToggled(bool isOn) {
  if (!Displayed()) return;
  // An object that can't be selected gets a logged error here, and the step panel is rewritten all
  // the same.
  SelectableMethods::SetSelectionRequirement(*Displayed(), isOn);
  GuidesUI::StepPanel()->WriteActionsRequiredPanel();
}

// Assemblies, and deleting --------------------------------------------------------------------------------

void AuthorMenuButtonHandlers::OnDetachNodePressed() {
  // Works from the CAD node, not from the displayed object, because a part that is still in the
  // model is to be given a guide object of its own.
  CADNode* node = infoPanel_->CurrentlyDisplayedNode();
  if (!node) return;
  GuideAssemblyNode& detached = AssemblyMethods::DetachNode(*node);
  // Shows the detached part first, so that the panel and the manipulation that starts next concern
  // the same object.
  infoPanel_->ShowInfoForGuidesObject(detached, false);
  GuidesManipulationHandler::ManipulateObject(detached);
}

void AuthorMenuButtonHandlers::OnReattachNodePressed() {
  Log::Error("OnReattachNodePressed");
  // A top node is left alone.
  if (auto* node = Displayed<GuideAssemblyNode>(); node && !node->IsTopNode()) node->Reattach();
}

void AuthorMenuButtonHandlers::OnDeleteAssemblyPressed() {
  // Deletes the whole assembly to which the node belongs, not just the node, and does so without
  // opening the delete panel.
  if (CADNode* node = infoPanel_->CurrentlyDisplayedNode()) AssemblyMethods::GuideAssemblyOf(*node)->Delete();
}

// Deletes nothing itself: it opens the panel that deals with the deletion of this object.
void AuthorMenuButtonHandlers::OnDeletePressed() {
  if (auto* object = Displayed()) infoPanel_->DeleteActionPanel()->ShowPanel(*object);
}

void AuthorMenuButtonHandlers::OnProductStructurePanelButtonPressed() {
  // The node may be null here and is passed on as it is.
  if (auto* object = Displayed())
    ProductStructureHandler::ShowProductStructurePanel(*object, infoPanel_->CurrentlyDisplayedNode());
}

void AuthorMenuButtonHandlers::OnTreeNavigationButtonPressed(TreeNavigationButton::ButtonType type) {
  // NodeToWalkFrom takes a reference, so there must be an object even when the node alone would
  // do.
  if (!Displayed()) return;
  // For a group the walk starts at its core node: Right then shows the next sibling of the core
  // node, whatever node the panel holds.
  const CADNode* node = AssemblyMethods::NodeToWalkFrom(*Displayed(), infoPanel_->CurrentlyDisplayedNode());
  if (!node) return;
  using enum TreeNavigationButton::ButtonType;
  // Up and Down change the level, to the parent or the first child; Left and Right stay among the
  // siblings. Where there is no neighbour, the panel keeps what it shows.
  switch (type) {
    case Top:
      return AssemblyMethods::GoToTop(*node);
    case Up:
      return AssemblyMethods::WalkUpTree(*node);
    case Left:
      return AssemblyMethods::PreviousSibling(*node);
    case Down:
      return AssemblyMethods::WalkDownTree(*node);
    case Right:
      return AssemblyMethods::NextSibling(*node);
  }
}

// Ghosts ----------------------------------------------------------------------------------------------

// Takes an assembled part out of the model first: while it is in there, nothing asks for its ghosts.
void AuthorMenuButtonHandlers::OnAddGhostButtonPressed() {
  auto* parent = Displayed<GhostParent>();
  if (!parent) return;
  // Serves as a test of the kind: the lambda ignores the part it gets, and SetDisassembled finds
  // it again and tells the panel too. Other ghost parents go straight on to the ghost.
  WithNodeOrGroup([&](auto&) { SetDisassembled(); });
  GhostMethods::AddGhost(*parent);
}

// Unlike OnAddGhostButtonPressed, this leaves the part's assembled state on this step as it is.
void AuthorMenuButtonHandlers::OnAddGhostOnPreviousStepPressed() {
  if (auto* parent = Displayed<GhostParent>()) GhostMethods::AddGhostOnPreviousStep(*parent);
}

void AuthorMenuButtonHandlers::OnLinkAutomoversToggled(bool isOn) {
  // Asks the panel for the assembly and not for the object, as the setting is made from the
  // assembly's top node.
  if (GuideAssembly* assembly = infoPanel_->CurrentlyDisplayedAssembly())
    GhostMethods::SetLinkAutomoversOn(*assembly, isOn);
}

// Media, animated models and shapes -----------------------------------------------------------------------

void AuthorMenuButtonHandlers::OnMaximisePressed() {
  if (auto* item = Displayed<GuidesMediaItem>()) item->Maximise();
}

void AuthorMenuButtonHandlers::OnHideSceneryToggled(bool isOn) {
  if (auto* model = Displayed<AnimatedModel>()) model->SetHideScenerySetting(isOn);
}

void AuthorMenuButtonHandlers::OnCycleShapeAnimationPressed() {
  if (auto* shape = Displayed<GuideShape>()) ShapeMethods::CycleShapeAnimation(*shape);
}

// Narrower than the handler above: a shape that isn't an arrow is ignored.
void AuthorMenuButtonHandlers::OnCycleArrowCurvaturePressed() {
  if (auto* arrow = Displayed<ArrowShape>()) ShapeMethods::CycleArrowCurvature(*arrow);
}

void AuthorMenuButtonHandlers::OnCycleHandSettingPressed() {
  if (auto* hand = Displayed<HandShape>()) ShapeMethods::CycleHandSetting(*hand);
}

// Opens the input for the label; the shape itself isn't changed by this call.
void AuthorMenuButtonHandlers::OnAddShapeLabelPressed() {
  infoPanel_->ShapeArea()->SetShapeLabelInputPanelActive(true);
}

void AuthorMenuButtonHandlers::OnRemoveShapeLabelPressed() {
  if (auto* shape = Displayed<GuideShape>()) ShapeMethods::RemoveShapeLabel(*shape);
  // Has to follow the removal, so that the button is updated for a shape that has lost its label.
  // It also runs when no shape is displayed.
  infoPanel_->ShapeArea()->UpdateLabelButton();
}

void AuthorMenuButtonHandlers::OnEditShapeColorPressed() {
  infoPanel_->ShapeArea()->SetColorPickerAreaActive(true);
}

// The one scaling handler here that passes its value on, and so the one that can switch scaling
// off. It names the locked mode in both cases.
void AuthorMenuButtonHandlers::OnScaleShapeToggled(bool isOn) {
  infoPanel_->ShapeArea()->SetScalingModeActive(isOn, ScalingMode::Locked);
}

// The value is ignored, so switching this toggle off selects the x axis just as switching it on
// does. The same holds for y and z below.
void AuthorMenuButtonHandlers::OnScaleShapeXToggled(bool) {
  infoPanel_->ShapeArea()->SetScalingModeActive(true, ScalingMode::ScaleX);
}

void AuthorMenuButtonHandlers::OnScaleShapeYToggled(bool) {
  infoPanel_->ShapeArea()->SetScalingModeActive(true, ScalingMode::ScaleY);
}

void AuthorMenuButtonHandlers::OnScaleShapeZToggled(bool) {
  infoPanel_->ShapeArea()->SetScalingModeActive(true, ScalingMode::ScaleZ);
}

// Without an effect ---------------------------------------------------------------------------------------

void AuthorMenuButtonHandlers::OnDeletePopUpCancelPressed() {
  Log::Error("OnDeletePopUpCancelPressed");
}

void AuthorMenuButtonHandlers::OnConfirmDeletePressed() {
  Log::Error("OnConfirmDeletePressed");
}

void AuthorMenuButtonHandlers::OnDeclineDeletePressed() {
  Log::Error("OnDeclineDeletePressed");
}

void AuthorMenuButtonHandlers::OnGroupsPanelButtonPressed() {
  Log::Error("OnGroupsPanelButtonPressed");
}

// Because it takes a bool, a plain button can't invoke it: a click carries no argument and fails
// the type check in AuthorPanelSelectable.
void AuthorMenuButtonHandlers::OnLockToggled(bool isOn) {
  Log::Error("OnLockToggled, Value: {}", isOn);
}

}  // namespace brindlow
