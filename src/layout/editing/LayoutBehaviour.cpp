// The controller's life, the undo gestures, the table top, saving and leaving.
#include "layout/editing/LayoutBehaviour.h"

#include <fmt/chrono.h>

#include "browser/SelectModelViewModel.h"
#include "engine/core/Clock.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/render/Material.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiImage.h"
#include "experiences/animation/AnimationManager.h"
#include "input/gestures/GestureManager.h"
#include "input/hints/ControllerTooltipMessage.h"
#include "input/locomotion/NavigationManager.h"
#include "inspection/pmi/PMIManager.h"
#include "layout/editing/arrange/CopyPasteManager.h"
#include "layout/editing/grab/GrabBehaviour.h"
#include "layout/editing/grab/GrabManager.h"
#include "layout/editing/ISharedLayout.h"
#include "layout/editing/menu/InteractionMenuLayoutManager.h"
#include "layout/editing/menu/MenuRowLayoutManage.h"
#include "layout/editing/menu/MenuRowLayoutManipulate.h"
#include "layout/editing/panels/AddComponentPanel.h"
#include "layout/editing/ProductionLayoutManager.h"
#include "layout/editing/SelectionBehaviour.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/SceneUpdates.h"
#include "layoutmodel/ProductionLayoutConfiguration.h"
#include "layoutmodel/undo/UndoManager.h"
#include "manipulation/box/ManipulationManager.h"
#include "scenes/minimap/MinimapManager.h"
#include "scenes/minimap/MinimapPanel.h"
#include "scenes/pointclouds/PointCloudReadManager.h"
#include "scenes/transition/TransitionManager.h"
#include "shell/ExperienceState.h"
#include "shell/ISessionControl.h"
#include "shell/SessionState.h"
#include "shell/TableTop.h"
#include "ui/controllers/ControllerCanvasManager.h"
#include "ui/menu/IMiscellaneousRow.h"
#include "ui/menu/InteractionMenuManager.h"
#include "ui/messages/QuestionDialogViewModel.h"
#include "ui/panels/PanelsManager.h"

namespace brindlow {

using engine::Vec3;
using Buttons = QuestionDialogViewModel::Buttons;
using Units = ProductionLayoutConfiguration::UnitType;

// Wires the layout controller into the application's shared managers when it wakes and starts, and
// takes that wiring down when it is destroyed. While it lives, two flags steer the left hand's
// buttons: isActive_ says whether this user may edit, and undoActive_ whether the buttons are
// bound to undo or given up to hiding parts. SetActiveState changes the first, UndoRedo the
// second. The table top rescales the layout root in a coroutine, and leaving goes through
// UnsavedWork, which calls back into FindUnsavedLayout. OnWake must have run before OnStart, since
// it prepares the menu manager and remote_.
COMPONENT(LayoutBehaviour, FIELD(registry_).Required(), FIELD(layoutManager_).Required(),
          FIELD(layoutMenuManager_).Required(), FIELD(selectionBehaviour_).Required(),
          FIELD(boxLockedMaterial_).Required(), FIELD(twoHandedGrabAnchor_), FIELD(twoHandedGrabToggleImage_),
          FIELD(grabModeLaserManipulationToggle_), FIELD(grabModeProximityManipulationToggle_),
          FIELD(grabModeTwoHandedToggle_), FIELD(laserSingleSprite_), FIELD(laserDoubleSprite_),
          FIELD(proximitySingleSprite_), FIELD(proximityDoubleSprite_), FIELD(grabModeTriggerTooltipMessage_),
          FIELD(grabModeGripTooltipMessage_), FIELD(groupingTooltipMessage_), FIELD(copyPasteTriggerTooltipMessage_),
          FIELD(copyPasteGripTooltipMessage_), FIELD(resetOrientationTooltipMessage_), FIELD(lockModeTooltipMessage_),
          FIELD(deleteModeTooltipMessage_), FIELD(loadDetailUngroupModeTooltipMessage_),
          FIELD(checklistPinModeTooltipMessage_), FIELD(undoRedoTooltipMessage_), FIELD(undoAllTooltipMessage_),
          METHOD(HideShow), METHOD(TableView), METHOD(SaveLayout), METHOD(SaveAsNewLayout), METHOD(AddComponent),
          METHOD(Info), METHOD(MeasureUnits), METHOD(IncrementMode), METHOD(DeleteMode), METHOD(LockMode),
          METHOD(ChecklistPinMode), METHOD(ChecklistPartNodeSelect), METHOD(PositionMode), METHOD(ReorientMode),
          METHOD(UngroupMode), METHOD(ToolMode), METHOD(GroupMode), METHOD(CopyPasteMode), METHOD(ManipulationBoxMode),
          METHOD(ManipulationBoxComponentSelectionMode), METHOD(ManipulationBoxRootSelectionMode),
          METHOD(GrabModeEnabled), METHOD(OnLaserManipulationToggleValueChanged),
          METHOD(OnProximityManipulationToggleValueChanged), METHOD(GrabTwoHandedSelectionMode),
          METHOD(MultiSelectMode), METHOD(GrabGhostSnapToggleValueChanged))

namespace {

constexpr auto kLeft = ControllerHandedness::Left;
// The inputs whose hints are switched, restored and cleared together. An input that UndoRedo binds
// in addition needs its entry here, or its hint stays behind when undo is switched off.
constexpr ControllerTooltipType kUndoButtons[] = {ControllerTooltipType::DirectionalInput, ControllerTooltipType::Grip};

// Length of the table transition. With frames of 0.02 s, progress grows by 0.02 / 0.5 = 0.04 a
// frame, so it takes about 25 frames.
constexpr float kTableSeconds = 0.5f;

ApplicationManager& Hub() {
  return ApplicationManager::Instance();
}

// Dereferences the instance without a test, so a caller that can run during teardown has to test
// it first, as OnDestroy does.
ControllerTooltipsManager& Hints() {
  return *ControllerTooltipsManager::Instance;
}

void MinimiseLayoutPanels() {
  if (MinimapManager::Instance && MinimapManager::Instance->MinimapPanel())
    MinimapManager::Instance->MinimapPanel()->MinimisePanel();
  if (!PanelsManager::Instance) return;
  // Panels that don't derive from SelfControllingPanelBehaviour are left as they are.
  for (BasePanelBehaviour* panel : PanelsManager::Instance->AllAvailablePanels())
    if (dynamic_cast<SelfControllingPanelBehaviour*>(panel)) panel->MinimisePanel();
}

}  // namespace

// Start and end ---------------------------------------------------------------------------------------

void LayoutBehaviour::OnWake() {
  Instance = this;
  ILayoutEdits::Instance = this;
  ILayoutPointClouds::Instance = this;
  layoutMenuManager_->Initialise();
  if (ControllerCanvasManager::Instance) ControllerCanvasManager::Instance->SetLayoutBehaviour(this);
  remote_ = Owner().Get<RemoteActions>();
  // Initialised before it is registered as the listener's handler below, so that an arriving
  // action finds the controller, the registry and the layout manager in place.
  remote_->Initialise(*this, *registry_, *layoutManager_);
  if (Listener()) Listener()->SetActionHandler(remote_);
  LayoutState::Instance().Loaded.Add(this, &LayoutBehaviour::OnLayoutLoaded);
  // ShowClosePrompt depends on this registration: `find` says whether there is something to lose,
  // and `save` runs with the user's choice.
  UnsavedWork::Instance().Register(
      this, {.find = std::bind_front(&LayoutBehaviour::FindUnsavedLayout, this),
             .save = [this](UnsavedWork::SaveAs saveAs) { return layoutManager_->SaveToLeave(saveAs); }});
}

void LayoutBehaviour::OnStart() {
  SelectModelViewModel& browser = *layoutMenuManager_->ComponentVM();
  browser.ExitScene.Add(this, &LayoutBehaviour::CloseSelection);
  browser.ModelSelected.Add(this, &LayoutBehaviour::LoadSelectedComponent);

  UndoManager::Instance().Activate();
  // Undo is switched off while a point cloud is being read and comes back when the reading ends.
  PointCloudReadManager::Instance->ReadingChanged.Add(
      this, [](bool isReading) { UndoManager::Instance().SetState(!isReading, false); });
  // Must be set before UndoRedo, which reads it to decide on the overlay and the hints. The field
  // starts as true, so a follower would otherwise be shown both.
  isActive_ = !SessionState::Instance().IsFollower();
  UndoRedo(true);
  // UndoRedo has just shown the same messages for the moment. This call passes them as defaults,
  // which SetActiveState(false) asks to have restored and OnDestroy clears.
  if (isActive_) ShowUndoHints(true);

  InitialisePreviousGrabMode(Hub().PreviousGrabMode());
  Hub().OnChooseModel.Set(this, std::bind_front(&LayoutBehaviour::ShowClosePrompt, this));
  UpdateSaveButtons();
  // The unit is static and can outlive a layout, so the toggle is set from it and not the other
  // way round.
  layoutMenuManager_->SetMeasureUnitsToggle(ProductionLayoutConfiguration::DimensionUnits == Units::Inches);
}

// Polled, because the increment also depends on the unit, which has no event.
void LayoutBehaviour::OnUpdate() {
  const MenuRowLayoutManipulate* row = MenuRowLayoutManipulate::Instance;
  // Zero stands for free movement: with a row value of 50 the increment is 50 while the mode is
  // on, and 0 when the mode is off or the row doesn't exist.
  LayoutState::Instance().MoveIncrement = incrementMove_ && row ? row->IncrementalMoveValue() : 0;
}

void LayoutBehaviour::OnLayoutLoaded() {
  const ISharedLayout* shared = ISharedLayout::Instance;
  // The session is asked for its state only while the shared layout has no answer yet. Without a
  // shared layout or a session nothing is requested.
  if (shared && !shared->HasAnswer() && ISessionControl::Instance) ISessionControl::Instance->RequestState();
  if (layoutManager_->IsAuthoring()) layoutMenuManager_->SetGrabModeToggle(true);
}

void LayoutBehaviour::OnDestroy() {
  // Cleared first because HideShow and TableView test it: a toggle that fires during the teardown
  // then neither binds the undo gestures again nor publishes a table change.
  Instance = nullptr;
  ILayoutEdits::Instance = nullptr;
  if (remote_) remote_->Clear();
  SetInteractionMode(activeInteraction_, false);
  leftHandGrab_.End();
  // HideShow(true) leaves undoActive_ false, so parts may still be hidden. This has to come before
  // UndoRedo(false) below, which clears the flag and would make the test pass regardless.
  if (!undoActive_) Hub().SetHideShow(false);
  // UndoRedo and Hints use both managers without a test, and either may already be gone when the
  // scene ends.
  if (GestureManager::Instance && ControllerTooltipsManager::Instance) {
    UndoRedo(false);
    // UndoRedo(false) just deactivates the hints. The defaults stored by OnStart have to be
    // cleared separately.
    for (const ControllerTooltipType button : kUndoButtons) Hints().ClearDefaultControllerTooltipMessage(kLeft, button);
  }
  UndoManager::Instance().Deactivate();

  // ShowClosePrompt is bound to this object, so the hub must not keep the callback after it is
  // gone.
  Hub().OnChooseModel.Clear();
  Hub().OnSelectMeshNode.Clear();
  Hub().OnGazeEnterMeshNode.Clear();
  if (Listener()) Listener()->SetActionHandler(nullptr);
  if (NavigationManager* navigation = NavigationManager::Instance) {
    navigation->ClearMeshes();
    // The table top may have switched this off, and no SetTableView(false) follows once the
    // controller is destroyed.
    navigation->SetCanAutoGenerate(true);
  }
  if (AnimationManager::Instance) AnimationManager::Instance->ClearAnimationPanels();
  if (PMIManager::Instance) PMIManager::Instance->ClearPMIPanels();
  MinimiseLayoutPanels();
  // Just the shared flag is reset. SetTableView would also start a new transition on an object
  // that is going away.
  ExperienceState::Instance().SetIsTableTop(false);
}

void LayoutBehaviour::SetActiveState(bool isActive) {
  isActive_ = isActive;
  remote_->CatchUpAsPresenter();
  const auto sessionMode = isActive ? InteractionMenuMode::MultiUserHostLayouts : InteractionMenuMode::MultiUserClient;
  // The role matters in collaborative mode only. A single user gets SingleUserLayouts whatever
  // isActive says.
  InteractionMenuManager::Instance->SetInteractionMenuMode(
      Hub().OperationMode() == OperationMode::Collaborative ? sessionMode : InteractionMenuMode::SingleUserLayouts);
  // The right hand follows isActive alone, while the left also needs the leftHandGrab_ scope: with
  // isActive true and no such scope, the right hand grabs and the left stays off.
  if (GrabManager::Instance)  // absent while a session's channel is bound; the session calls again after loading
    for (GrabBehaviour* hand : GrabManager::Instance->GrabBehaviours())
      hand->SetActiveState(isActive && (hand->Handedness() != kLeft || leftHandGrab_.IsActive()));
  selectionBehaviour_->SetActiveState(isActive);
  UndoManager::Instance().SetState(isActive, true);
  if (isActive)
    ShowUndoHints(false);
  else
    for (const ControllerTooltipType button : kUndoButtons)
      Hints().RestoreDefaultControllerTooltipMessage(kLeft, button);
  // While undoActive_ is false the buttons belong to hiding, so it is that overlay which has to
  // follow the role.
  if (!undoActive_) Hub().SetHideOverlayDisplay(isActive, true);
}

// Undo ------------------------------------------------------------------------------------------------

void LayoutBehaviour::Undo() {
  // The gestures stay bound for a follower too, since UndoRedo doesn't look at the role when it
  // binds them. The test therefore has to be made at each press.
  if (isActive_) UndoManager::Instance().Undo();
}

void LayoutBehaviour::Redo() {
  if (isActive_) UndoManager::Instance().Redo();
}

void LayoutBehaviour::UndoAll() {
  if (!isActive_ || !UndoManager::Instance().CanUndo() || ExperienceState::Instance().IsGuideRunning()) return;
  // The answer comes later, and the user may have lost the right to edit while the question was
  // open, so the role is tested again.
  const auto undoAll = [this] {
    if (isActive_) UndoManager::Instance().UndoAll();
  };
  layoutMenuManager_->InteractionMenuQuestionDlg()->Show("Are you sure that you want to undo all changes?",
                                                         Buttons::YesNo, undoAll);
}

void LayoutBehaviour::UndoRedo(bool isOn) {
  undoActive_ = isOn;
  GestureHandler& hand = *GestureManager::Instance->SecondaryControllerGestureHandler();
  // Own handlers are removed even when switching on, because two calls with true can follow each
  // other, as from OnStart and then HideShow(false). Without this, one press would undo twice.
  for (ButtonEvent* button : {&hand.TouchUpPressed, &hand.TouchDownPressed, &hand.GripPressed}) button->RemoveAll(this);
  UndoManager::Instance().SetOverlayDisplay(isOn && isActive_);
  if (!isOn) {
    for (const ControllerTooltipType button : kUndoButtons)
      Hints().SetControllerTooltipActiveState(kLeft, button, false);
    return;
  }
  hand.TouchUpPressed.Add(this, &LayoutBehaviour::Undo);
  hand.TouchDownPressed.Add(this, &LayoutBehaviour::Redo);
  // The grab mode is tested at the press and not when binding, as it can change while the handler
  // stays bound.
  hand.GripPressed.Add(this, [this] {
    if (!IsInComponentGrabMode() || !Hub().CurrentlyInTwoHandedGrabMode()) UndoAll();  // else the grip grabs
  });
  if (isActive_) ShowUndoHints(false);
}

void LayoutBehaviour::ShowUndoHints(bool asDefaults) {
  Hints().SetControllerTooltipMessage(kLeft, ControllerTooltipType::DirectionalInput, undoRedoTooltipMessage_,
                                      asDefaults);
  // The same condition as in the grip handler of UndoRedo. The two must agree, or the hint would
  // announce something other than what the grip does.
  const bool doesGripGrab = IsInComponentGrabMode() && Hub().CurrentlyInTwoHandedGrabMode();
  Hints().SetControllerTooltipMessage(kLeft, ControllerTooltipType::Grip,
                                      doesGripGrab ? grabModeGripTooltipMessage_ : undoAllTooltipMessage_, asDefaults);
}

void LayoutBehaviour::HideShow(bool isOn) {
  // Undo lets go of the buttons before hiding takes them, and below gets them back only after
  // hiding has ended, so that one press doesn't serve both.
  if (isOn) UndoRedo(false);
  Hub().SetHideShow(isOn);
  if (!isOn && Instance) UndoRedo(true);
}

// The table top ---------------------------------------------------------------------------------------

void LayoutBehaviour::TableView(bool isOn) {
  // SetTableView stores the mode before it sets the menu's toggle. If the toggle calls back here
  // with that value, this test ends the call and nothing is published twice.
  if (isOn == isTableMode_ || !Instance) return;
  if (Listener()) Listener()->TableView(isOn);
  SetTableView(isOn);
}

void LayoutBehaviour::SetTableView(bool isOn) {
  isTableMode_ = isOn;
  ExperienceState::Instance().SetIsTableTop(isOn);
  OnTabletopModeChanged(isOn);
  if (MenuRowLayoutManage::Instance) MenuRowLayoutManage::Instance->SetTabletopViewToggle(isOn);
  UpdateSaveButtons();
  if (NavigationManager::Instance) NavigationManager::Instance->SetCanAutoGenerate(!isOn);
  // A transition still running is stopped, or two coroutines would write the root's scale and
  // position in turn.
  tableTransition_.Stop();
  tableTransition_ = StartRoutine(AnimateTableView(isOn));
}

engine::Routine LayoutBehaviour::AnimateTableView(bool isOn) {
  // Null outside transition mode, which skips both quad tree steps. They are switched off before
  // the root shrinks and on again only when it is back at full size.
  const engine::Ref<TransitionManager> transition = Hub().IsTransitionMode() ? TransitionManager::Instance : nullptr;
  if (isOn && transition) transition->DisableQuadTrees();

  // Objects in the manipulation box are not below the layout root, so they would keep their size.
  ManipulationManager::Instance->ForceManipulationReset();

  engine::SceneObject& root = registry_->Owner();
  // The start is read from the root and not assumed, so a change of mind halfway goes on from the
  // size and height reached so far, without a jump.
  const Vec3 startScale = root.LocalScale(), startPosition = root.LocalPosition();
  const Vec3 scale(isOn ? TableTop::kScale : 1),
      position(0, isOn ? TableTop::kHeight : layoutManager_->FloorHeight(), 0);
  for (float progress = 0; progress < 1;) {
    co_await engine::NextFrame();
    // The limit makes the last step land exactly on the target: 0.98 + 0.04 becomes 1, the mix
    // returns the end values, and the loop ends.
    progress = std::min(progress + engine::Clock::Step() / kTableSeconds, 1.0f);
    root.SetLocalScale(glm::mix(startScale, scale, progress));
    root.SetLocalPosition(glm::mix(startPosition, position, progress));
  }
  if (!isOn && transition) transition->EnableQuadTrees();
  // The reset above emptied the box. The mode is read only now because the user may have left or
  // entered it during the transition.
  if (activeInteraction_ == InteractionMode::ManipulationBox) ManipulationManager::Instance->ToggleManipulation(true);
  CopyPasteManager::Instance->UpdateBoundsScale();
  // Rendered once at the end, as the layout's final scale and position aren't reached before.
  SceneUpdates::RenderMinimap();
}

// Saving and leaving ----------------------------------------------------------------------------------

void LayoutBehaviour::UpdateSaveButtons() {
  if (MenuRowLayoutManage::Instance) MenuRowLayoutManage::Instance->SetSaveState(MenuRowLayoutManage::CanSave());
}

void LayoutBehaviour::SaveLayout() {
  layoutManager_->SaveCurrentExperience(false, nullptr, true);
}

void LayoutBehaviour::SaveAsNewLayout() {
  layoutManager_->SaveAsNewExperience(false, nullptr, true, false, nullptr);
}

void LayoutBehaviour::ShowClosePrompt(std::function<void()> closeAction) {
  if (IMiscellaneousRow::Instance) IMiscellaneousRow::Instance->SetPanelsToggleState(false);
  // The callback may run after a question has been answered, so it holds the manager by a
  // reference it can test and not this controller. `closeAction` is handed on to the unloading.
  UnsavedWork::Instance().Leave([manager = layoutManager_, closeAction] {
    if (manager) manager->UnloadProductionLayout(closeAction);
  });
}

// A layout keeps no mark of its changes, so it counts as unsaved for whoever may have made some, and for who has just
// got the presenter's role. The next presenter of a session goes on with it.
std::optional<UnsavedItem> LayoutBehaviour::FindUnsavedLayout(UnsavedWork::WayOut wayOut) const {
  const ExperienceState& experience = ExperienceState::Instance();
  const bool isTakingOver = ISessionControl::Instance && ISessionControl::Instance->IsTakingOver();
  // A follower has nothing to save unless the presenter's role is just passing to them: IsFollower
  // with IsTakingOver goes on to the checks below, IsFollower alone returns nothing. A guide,
  // loading or running, doesn't count as unsaved work either.
  if (wayOut == UnsavedWork::WayOut::HandingOver || (SessionState::Instance().IsFollower() && !isTakingOver) ||
      experience.IsGuideLoading() || experience.IsGuideRunning())
    return std::nullopt;
  if (layoutManager_->IsAuthoring())
    return UnsavedItem{.name = "Authoring",
                       .details = "Do you want to leave Authoring mode? The layout isn't kept.",
                       .canOverwrite = false};
  if (!registry_->StoredLayout()) return std::nullopt;  // it never opened
  // Without save information a default one stands in, so the prompt still appears, with the
  // default's name and time.
  const LayoutSaveInfo info = layoutManager_->LastLayoutSaveInfo().value_or(LayoutSaveInfo());
  const std::tm time = fmt::localtime(static_cast<std::time_t>(info.LastModificationTime.ToUnix()));
  return UnsavedItem{.name = layoutManager_->IsDesignReview() ? "Design Review" : "Layout",
                     .details = fmt::format("{}\n{}: {:%d %b %Y %H:%M:%S}", info.ExperienceName,
                                            info.HasBeenSaved ? "Last Saved" : "Time Opened", time),
                     .canSaveAsNew = true};
}

// Menu toggles ----------------------------------------------------------------------------------------

void LayoutBehaviour::AddComponent(bool isOn) {
  // Switching off doesn't minimise the panel here. That is left to CloseSelection, which OnStart
  // subscribed to the browser's ExitScene.
  if (!isOn) return layoutMenuManager_->ComponentVM()->Exit();
  if (AddComponentPanel::Instance) AddComponentPanel::Instance->ShowPanel();
  layoutMenuManager_->ComponentVM()->Show();
}

void LayoutBehaviour::CloseSelection() {
  if (AddComponentPanel::Instance) AddComponentPanel::Instance->MinimisePanel();
}

void LayoutBehaviour::Info(bool isOn) {
  Hub().SetShowMetaDataVisibility(isOn);
}

void LayoutBehaviour::MeasureUnits(bool isOn) {
  ProductionLayoutConfiguration::DimensionUnits = isOn ? Units::Inches : Units::Millimeters;
}

void LayoutBehaviour::SetIncrementModeOn() {
  // Sets just the toggle. The flag that OnUpdate reads, incrementMove_, is written by
  // IncrementMode.
  layoutMenuManager_->SetIncrementToggle(true);
}

}  // namespace brindlow
