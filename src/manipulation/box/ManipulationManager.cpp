/*
 * Chooses what the manipulation box encloses and keeps hover picking, controller hints, undo
 * events and the other users in step with it. Each new box passes through BeginEncapsulateModel,
 * which records the selection and starts the handler's build, and each drop through
 * EndEncapsulateModel. Those two act locally; DropBox and the methods that open a box send the
 * matching message through Listener. The current mode decides whether switching manipulation on
 * starts picking or boxes the root model, and which undo events are followed, so subscriptions are
 * removed before the mode is switched.
 */
#include "manipulation/box/ManipulationManager.h"

#include <algorithm>

#include "engine/data/Fields.h"
#include "engine/render/Material.h"
#include "input/hints/ControllerTooltipMessage.h"
#include "input/hints/ControllerTooltipsManager.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/SceneryAssembly.h"
#include "layoutmodel/groups/GroupingManager.h"
#include "layoutmodel/ILayoutEdits.h"
#include "layoutmodel/LayoutState.h"
#include "layoutmodel/package/LayoutComponent.h"
#include "layoutmodel/undo/UndoManager.h"
#include "manipulation/box/HoverSelection.h"
#include "manipulation/Pointer.h"
#include "model/outline/ActiveOutlineEffects.h"
#include "shell/ApplicationManager.h"
#include "shell/SessionState.h"
#include "ui/controllers/ControllerOverlayManager.h"
#include "ui/controllers/ControllerOverlayViewModel.h"
#include "web/PreferenceManager.h"

namespace brindlow {

// The handler is a required field, so the methods below call it without a null test.
COMPONENT(ManipulationManager, FIELD(manipulationHandler_).Required(), FIELD(boxHierarchyMaterial_).Required(),
          FIELD(boxLockedMaterial_).Required(), FIELD(boxMoveMaterial_).Required(),
          FIELD(manipulationBoxTriggerTooltipLayouts_).Required(),
          FIELD(manipulationBoxTriggerTooltipSingleModel_).Required(),
          FIELD(manipulationBoxDirectionalInputTooltip_).Required())

namespace {

// Without a message, the button's default hint is shown.
void ShowHint(ControllerTooltipType button, const ControllerTooltipsManager::Message& message) {
  ControllerTooltipsManager* hints = ControllerTooltipsManager::Instance;
  if (hints && message) hints->SetControllerTooltipMessage(ControllerHandedness::Right, button, message, false);
  if (hints && !message) hints->RestoreDefaultControllerTooltipMessage(ControllerHandedness::Right, button);
}

// A component without a layout record counts as unlocked.
bool IsLocked(const LayoutComponent* record) {
  return record && record->Type == LayoutComponent::ComponentType::Locked;
}

// The prompt depends on the user's preference and on layout edits being present; the failure is
// returned either way.
ManipulationManager::Failure Refuse(ComponentInstance& component, std::string reason) {
  if (PreferenceManager::Instance().UnlockComponentQuestionPrompt() && ILayoutEdits::Instance)
    ILayoutEdits::Instance->ShowUnlockPrompt(component);
  return {"Manipulation Error", std::move(reason)};
}

}  // namespace

ManipulationManager::ManipulationManager() = default;
ManipulationManager::~ManipulationManager() = default;

void ManipulationManager::OnWake() {
  Instance = this;
  // The callbacks capture this, which is sound because the manager owns the hover selection. A
  // pick passes no constraints and no choice about dropping to the floor, and ignores the reason
  // of a refusal.
  hover_ = std::make_unique<HoverSelection>(HoverSelection::Setup{
      .hierarchyMaterial = boxHierarchyMaterial_,
      .lockedMaterial = boxLockedMaterial_,
      .moveMaterial = boxMoveMaterial_,
      .isBoxed =
          [this](const ComponentInstance& hovered) { return manipulationHandler_->DetermineActiveObject(&hovered); },
      .pick = [this](ComponentInstance& picked) { TryEncapsulateModel(picked, nullptr, std::nullopt); }});
  SessionState::Instance().PresenterChanged.Add(this, &ManipulationManager::PresenterStateChanged);
  LayoutState::Instance().Unloading.Add(this, &ManipulationManager::ManipulationManagerEnd);
  LayoutState::Instance().ComponentRemoved.Add(this, &ManipulationManager::OnComponentRemoved);
  ActiveOutlineEffects::MonitorManipulationChanges(true, OnManipulationStateChange);
}

void ManipulationManager::OnDestroy() {
  ActiveOutlineEffects::MonitorManipulationChanges(false, OnManipulationStateChange);
  if (isWholeModelBoxed_) ShowHint(ControllerTooltipType::Trigger, nullptr);  // the controllers outlive the scene
  // Restores the trigger hint and clears the hover if picking was still on; otherwise it does
  // nothing.
  SetMonitoring(false);
}

void ManipulationManager::OnUpdate() {
  // Picking pauses while the handler has navigation disabled, without losing the monitoring state.
  if (isMonitoring_ && !manipulationHandler_->NavigationDisabled()) hover_->Update();
}

void ManipulationManager::SetManipulationOn(bool isOn) {
  manipulationOn_ = isOn;
  OnManipulationStateChange(isOn);
}

// Gives null while the channel is inactive, so callers test the result before they send.
IManipulationActionListener* ManipulationManager::Listener() const {
  return isChannelActive_ ? SessionState::Publish(ApplicationManager::Instance().ManipulationActionListener())
                          : nullptr;
}

// Opening and dropping the box --------------------------------------------------------------------------

void ManipulationManager::BeginEncapsulateModel(BoxRequest request) {
  // Both fields are read from the request before it is moved into the handler. They hold the new
  // selection at once, even if the handler has to put the build off.
  selectedManipulatables_ = request.manipulatables;
  isWholeModelBoxed_ = request.manipulatables.empty();
  manipulationHandler_->EncapsulateModel(std::move(request));
  SetManipulationOn(true);
}

void ManipulationManager::EndEncapsulateModel() {
  manipulationHandler_->DisableManipulationBox();
  selectedManipulatables_.clear();
  // The hint is restored just for the whole model, whose box had set its own. While components are
  // picked, the trigger hint belongs to SetMonitoring.
  if (std::exchange(isWholeModelBoxed_, false)) ShowHint(ControllerTooltipType::Trigger, nullptr);
  SetManipulationOn(false);
}

// Also drops it for the other users.
void ManipulationManager::DropBox() {
  EndEncapsulateModel();
  if (IManipulationActionListener* listener = Listener()) listener->ClearManipulationBox();
}

// Picking stays on if it was on; just the box and the current hover are dropped.
void ManipulationManager::ManipulationManagerReset() {
  DropBox();
  hover_->Clear();
}

void ManipulationManager::ManipulationManagerEnd() {
  // Comes before the change of mode, so the box is dropped and the events are released while the
  // old mode still holds.
  ToggleManipulation(false);
  currentManipulationBoxMode_ = ManipulationBoxMode::ComponentManipulation;
}

void ManipulationManager::IfManipulatingDisableManipulation(const IManipulatable* manipulatable) {
  if (manipulationHandler_->DetermineActiveObject(manipulatable)) DropBox();
}

void ManipulationManager::OnComponentRemoved(int instanceId) {
  // Compares ids in the manager's own selection, which also covers a box whose build is still
  // delayed. Entries already destroyed are skipped, and a box around the whole model has no
  // entries to match.
  const auto isRemoved = [=](const ComponentInstance* boxed) { return boxed && boxed->InstanceId() == instanceId; };
  if (std::any_of(selectedManipulatables_.begin(), selectedManipulatables_.end(), isRemoved)) DropBox();
}

void ManipulationManager::PresenterStateChanged(bool isPresenter) {
  // Drops the box locally without a message, unlike DropBox. A user who is no longer presenter
  // also loses picking and the undo events.
  EndEncapsulateModel();
  if (isPresenter) return;
  RemoveActionSubscriptions();
  SetMonitoring(false);
}

void ManipulationManager::ToggleManipulationVisibility(bool isActive, bool clientRepresentation) {
  if (!isActive) return DropBox();
  // A request without objects means the whole model. A client stops after this, since it neither
  // announces the box nor gets the trigger hint for it.
  BeginEncapsulateModel({.dropToFloorAvailable = !clientRepresentation, .clientRepresentation = clientRepresentation});
  if (clientRepresentation) return;
  if (IManipulationActionListener* listener = Listener()) listener->EncapsulateModels(-1, false);
  ShowHint(ControllerTooltipType::Trigger, manipulationBoxTriggerTooltipSingleModel_);
}

// Components --------------------------------------------------------------------------------------

std::optional<ManipulationManager::Failure> ManipulationManager::TryEncapsulateModel(
    ComponentInstance& component, const IConstrainable* constrainable, std::optional<bool> dropToFloorAvailable) {
  // Unless the caller decides, dropping to the floor is offered for everything but scenery.
  BoxRequest request{.dropToFloorAvailable = dropToFloorAvailable.value_or(!component.Scenery()),
                     .constraints = constrainable ? constrainable->Constraints() : nullptr};
  const auto* member = component.Owner().GetInParents<GroupedComponent>();
  const int group = member && GroupingManager::Instance ? member->GroupedIndex() : -1;
  if (group >= 0) {
    // One locked member refuses the entire group. This is settled before anything changes, so a
    // box that is already open survives the refusal.
    for (ComponentInstance* other : GroupingManager::Instance->GetGroupedComponentCollection(group)) {
      if (IsLocked(other->LinkedLayoutData()))
        return Refuse(component, "Selected Component is part of a locked grouping");
      request.manipulatables.push_back(other);
    }
  }
  // Judged by the members found, not by the index. A group whose collection is empty is therefore
  // handled as a single component.
  const bool isGrouped = !request.manipulatables.empty();
  if (!isGrouped) {
    if (IsLocked(component.LinkedLayoutData())) return Refuse(component, "Selected Component is locked");
    component.AssignInstanceId();
    request.manipulatables = {&component};
  }
  hover_->Clear();
  BeginEncapsulateModel(std::move(request));
  // The flag tells the receiver how to read the number: group 2 is sent as (2, true), a lone
  // component with id 7 as (7, false).
  if (IManipulationActionListener* listener = Listener())
    listener->EncapsulateModels(isGrouped ? group : component.InstanceId(), isGrouped);
  return std::nullopt;
}

std::optional<ManipulationManager::Failure> ManipulationManager::ManipulateSpecifiedModel(
    IManipulatable& manipulatable, const IConstrainable* constrainable, bool dropToFloorAvailable) {
  // The reference cast throws if the object isn't a ComponentInstance, so callers must pass one.
  auto& component = dynamic_cast<ComponentInstance&>(manipulatable);
  // Another feature may have dropped the handler's box directly.
  const bool hasBox = manipulationHandler_->SetupComplete() || manipulationHandler_->ProcessingEncapsulate();
  // An object that is already boxed, alone or within its group, keeps its box and counts as a
  // success.
  if (hasBox && std::count(selectedManipulatables_.begin(), selectedManipulatables_.end(), &component) > 0)
    return std::nullopt;
  std::optional<Failure> failure = TryEncapsulateModel(component, constrainable, dropToFloorAvailable);
  // Needed because this path works without ToggleManipulation, which otherwise attaches the
  // events. If they are attached already, the call changes nothing.
  if (!failure) AttachActionSubscriptions();
  return failure;
}

void ManipulationManager::EncapsulateDesignReview() {
  SetMonitoring(false);
  // The mode is set before the root model is looked up, so it holds even if there is none to box.
  currentManipulationBoxMode_ = ManipulationBoxMode::RootManipulation;
  const BaseComponentManager* registry = BaseComponentManager::Instance;
  const SceneryAssembly* rootModel = registry ? registry->GetSceneryForInstance(0) : nullptr;
  if (!rootModel) return;
  ComponentInstance* component = ComponentInstance::EnsureComponentInstance(rootModel->Owner(), rootModel->Owner());
  // The handler recognises the root model by id 0, so the id has to be set before the build
  // starts.
  component->AssignInstanceId(0);
  BeginEncapsulateModel({.manipulatables = {component}});
  if (IManipulationActionListener* listener = Listener()) listener->EncapsulateModels(component->InstanceId(), false);
}

void ManipulationManager::ToggleManipulation(bool isActive) {
  // Removing first lets the call below attach the events of the current mode; with old
  // subscriptions in place it would return at once.
  RemoveActionSubscriptions();
  if (!isActive) {
    SetMonitoring(false);
    return DropBox();
  }
  AttachActionSubscriptions();
  if (currentManipulationBoxMode_ == ManipulationBoxMode::RootManipulation) return EncapsulateDesignReview();
  SetMonitoring(true);
}

void ManipulationManager::ChangeManipulationBoxMode(ManipulationBoxMode manipulationMode,
                                                    bool activateManipulationLogic) {
  // Everything tied to the old mode is undone before the new one is stored. ToggleManipulation
  // then attaches the events and starts picking or boxing to suit it.
  ManipulationManagerReset();
  SetMonitoring(false);
  RemoveActionSubscriptions();
  currentManipulationBoxMode_ = manipulationMode;
  if (activateManipulationLogic) ToggleManipulation(true);
}

void ManipulationManager::SetMonitoring(bool isMonitoring) {
  // Leaves early when nothing changes. Switching off twice would otherwise replace a trigger hint
  // that the box around the whole model had set.
  if (std::exchange(isMonitoring_, isMonitoring) == isMonitoring) return;
  ShowHint(ControllerTooltipType::Trigger, isMonitoring ? manipulationBoxTriggerTooltipLayouts_ : nullptr);
  if (isMonitoring) SetOverlayState(false);
  hover_->Clear();
}

// Undo --------------------------------------------------------------------------------------------

// Undo and redo set poses relative to the components' own parents, so the components must be returned to them first.
// The root model keeps its parent.
void ManipulationManager::AttachActionSubscriptions() {
  // The flag prevents a second subscription, which would run the reset twice for one event.
  if (std::exchange(hasActionSubscriptions_, true)) return;
  UndoManager& undo = UndoManager::Instance();
  // In root mode the reset waits until the actions are complete, because it compares the parts'
  // resulting poses with the recorded ones.
  if (currentManipulationBoxMode_ == ManipulationBoxMode::RootManipulation)
    return undo.OnCompleteHandlingActions.Add(this, &ManipulationManager::UndoManagerReset);
  undo.AdditionalUndoHandlingActions.Add(this, &ManipulationManager::UndoManagerReset);
  undo.AdditionalRedoHandlingActions.Add(this, &ManipulationManager::UndoManagerReset);
}

void ManipulationManager::RemoveActionSubscriptions() {
  if (!std::exchange(hasActionSubscriptions_, false)) return;
  UndoManager& undo = UndoManager::Instance();
  // All three events are cleared whatever the mode is now, since EncapsulateDesignReview can
  // change it after the events were attached.
  for (engine::Event<>* event :
       {&undo.OnCompleteHandlingActions, &undo.AdditionalUndoHandlingActions, &undo.AdditionalRedoHandlingActions})
    event->RemoveAll(this);
}

void ManipulationManager::UndoManagerReset() {
  // With components the box is dropped on each undo or redo. The root model's box is rebuilt only
  // when its split parts differ from the record, so moving the model as a whole leaves it alone.
  if (currentManipulationBoxMode_ != ManipulationBoxMode::RootManipulation)
    ManipulationManagerReset();
  else if (manipulationHandler_->HasRootManipulationBoxChanged())
    EncapsulateDesignReview();
}

// The controller ------------------------------------------------------------------------------------

void ManipulationManager::SetOverlayState(bool rotateAvailable) {
  if (ControllerOverlayViewModel* overlay = ControllerOverlayManager::PointerController()) {
    overlay->SetOverlayDataSet(CONTROLLER_OVERLAY_KEY, rotateAvailable);
    // Switches the touchpad and its hint on but not off again. Passing false changes just the
    // overlay's data set; EnableNavigation takes care of the rest.
    if (rotateAvailable) overlay->SetTouchpadState(true);
  }
  if (rotateAvailable) ShowHint(ControllerTooltipType::DirectionalInput, manipulationBoxDirectionalInputTooltip_);
}

// Ends what SetOverlayState(true) began: it blanks the overlay, restores the default hint and
// gives navigation back. Without an overlay or a gesture manager, the remaining steps still run.
void ManipulationManager::EnableNavigation() {
  if (ControllerOverlayViewModel* overlay = ControllerOverlayManager::PointerController()) {
    overlay->SetUpperState(false);
    overlay->SetLowerState(false);
  }
  ShowHint(ControllerTooltipType::DirectionalInput, nullptr);
  if (GestureManager::Instance) GestureManager::Instance->SetNavigationEnabled(true);
}

}  // namespace brindlow
