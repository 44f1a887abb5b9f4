/*
 * Shows, hides and places the menu as the current mode wants it, and keeps its rows, its groups of
 * toggles and the shared dialogs. Initialise runs once and connects the trigger, the overlay menu
 * and the fades; LateStart applies the mode at the end of the first frame. A change of mode goes
 * through EnterMode, which tells the listeners and then calls SetMenuActive. That chooses between
 * the rows and the model browser and starts the fade, and the object is switched off when a
 * fade-out has ended.
 */
#include "ui/menu/InteractionMenuManager.h"

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "engine/ui/Layout.h"
#include "engine/ui/RectTransform.h"
#include "input/gestures/GestureHandler.h"
#include "input/gestures/GestureManager.h"
#include "input/hints/ControllerTooltipsManager.h"
#include "shell/ApplicationManager.h"
#include "shell/SceneObjectExtensions.h"
#include "shell/UnsavedWork.h"
#include "ui/IModelSelection.h"
#include "ui/keyboard/KeyboardViewModel.h"
#include "ui/menu/InteractionMenuRow.h"
#include "ui/menu/InteractionMenuToggle.h"
#include "ui/menu/MenuCell.h"
#include "ui/menu/MenuPinBehaviour.h"
#include "ui/menu/OverlayMenuManager.h"
#include "ui/menu/QuickSelectableHandler.h"
#include "ui/menu/TakeMenuTrigger.h"
#include "ui/messages/ErrorPanelViewModel.h"
#include "ui/messages/ProgressPanelViewModel.h"
#include "ui/messages/QuestionDialogViewModel.h"
#include "ui/messages/UnsavedWorkDialog.h"
#include "ui/panels/BasePanelBehaviour.h"
#include "ui/panels/PanelPlacement.h"
#include "ui/panels/PanelsManager.h"
#include "ui/panels/SinglePanelManager.h"
#include "ui/space/BuriedCanvasHandler.h"

using namespace engine;

namespace brindlow {

using Mode = InteractionMenuMode;

namespace {

// False for a menu that stayed behind when the user walked on or was placed elsewhere.
bool IsNear(const SceneObject& menu) {
  constexpr float kReadable = 3;  // metres
  const Camera* camera = Camera::Main();
  // Without a camera there is nothing to measure from, and the menu counts as near.
  return !camera || glm::distance(menu.Position(), camera->Owner().Position()) < kReadable;
}

// False also for one that the user has turned away from.
bool IsInView(const SceneObject& menu) {
  constexpr float kCosineOfHalfView = 0.643f;  // 50 degrees
  const MenuPinBehaviour* pin = MenuPinBehaviour::Instance;
  const Camera* camera = Camera::Main();
  if (!camera || (pin && !pin->IsPinned())) return true;  // it rides on the hand
  const Vec3 toMenu = menu.Position() - camera->Owner().Position();
  // The dot product is the distance times the cosine of the angle, so scaling the length avoids a
  // division and works at distance zero too. For a menu 2 m away the product must reach 1.286,
  // which holds up to about 50 degrees from the view axis.
  return IsNear(menu) && glm::dot(toMenu, camera->Owner().Forward()) >= kCosineOfHalfView * glm::length(toMenu);
}

}  // namespace

COMPONENT(InteractionMenuManager, FIELD(interactionMenuCanvasGO_).Required(), FIELD(gridContainer_).Required(),
          FIELD(gridHeader_), FIELD(overlayPanelContainer_).Required(), FIELD(selectModelContainer_).Required(),
          FIELD(menuDistanceFromCamera_), FIELD(selectableDisabledAlpha_), FIELD(rowDisabledAlpha_),
          FIELD(progressPanelVM_), FIELD(errorPanelVM_), FIELD(keyboardVM_), FIELD(questionDialogVM_),
          FIELD(unsavedWorkDialog_), FIELD(newerCopyDialogVM_), FIELD(useAutoRotate_), FIELD(staticRotation_),
          FIELD(singlePanelManager_).Required(), FIELD(singlePanelAnchor_).Required(), FIELD(fadeInCurve_).Required(),
          FIELD(fadeInTime_), FIELD(fadeOutCurve_).Required(), FIELD(fadeOutTime_), FIELD(menuSpeedMultiplier_),
          FIELD(overrideCellSizeOnStart_), FIELD(gridCellSize_), FIELD(gridCellSpacing_), FIELD(overrideColorsOnStart_),
          FIELD(currentColorPalette_), FIELD(Summoned), METHOD(SummonMenuInFrontOfUser), METHOD(ToggleMenuActiveState))

void InteractionMenuManager::Initialise() {
  // Sets the flag and tests its old value in one step. OnWake may come after an earlier call, and
  // a second run would subscribe the handlers twice.
  if (std::exchange(hasInitialised_, true)) return;
  Instance = this;
  IInteractionMenu::Instance = this;
  IMenuSummoner::Instance = this;
  if (GestureManager* gestures = GestureManager::Instance)
    gestures->SecondaryControllerGestureHandler()->TriggerPressed.Add(this,
                                                                      &InteractionMenuManager::ToggleMenuActiveState);
  if (OverlayMenuManager* overlay = OverlayMenuManager::Instance)
    overlay->OverlayMenuActiveStateChanged.Add(this, &InteractionMenuManager::OnOverlayMenuActiveStateChanged);
  if (ControllerTooltipsManager* hints = ControllerTooltipsManager::Instance) hints->LinkInteractionMenuManager(this);
  ShareDialogs();
  // The multiplier shortens the fades: with the defaults, 1 s becomes about 0.67 s and 0.25 s
  // about 0.17 s.
  Fade().SetFadeIn(fadeInCurve_, fadeInTime_ / menuSpeedMultiplier_);
  Fade().SetFadeOut(fadeOutCurve_, fadeOutTime_ / menuSpeedMultiplier_);
  // Switched off only when the fade-out has ended, so that the fade can be seen. SetMenuActive
  // switches the object on again.
  Fade().Hidden.Add(this, [this] { Owner().SetActive(false); });
  UpdateMenuRowList();
}

void InteractionMenuManager::ShareDialogs() {
  ApplicationManager& hub = ApplicationManager::Instance();
  // Only dialogs that are set are handed over; for the others the program keeps what it had.
  if (keyboardVM_) hub.SetKeyboardVM(keyboardVM_);
  if (errorPanelVM_) hub.SetErrorDisplay(errorPanelVM_);
  if (progressPanelVM_) hub.SetProgressIndicator(progressPanelVM_);
  if (unsavedWorkDialog_) IUnsavedWorkDialog::Instance = unsavedWorkDialog_;
}

void InteractionMenuManager::OnStart() {
  // These reach only the rows listed by now. A row added later gets its colours from
  // AddMenuRowAtPosition, whatever the flag says.
  if (overrideCellSizeOnStart_) UpdateCellSizes();
  if (overrideColorsOnStart_) UpdateMenuColors();
  OnReady();
  StartRoutine(LateStart());
}

// For the rows and panels that were made in the same frame.
Routine InteractionMenuManager::LateStart() {
  co_await EndOfFrame();
  // A mode set before this point is announced a second time here, for listeners that have joined
  // since.
  EnterMode(currentMenuMode_);
  SetInteractionMenuModeOverride(currentMenuOverrideState_);
}

void InteractionMenuManager::OnLateUpdate() {
  if (useAutoRotate_ || !InteractionMenuActive()) return;
  // The panel takes the anchor's pose before the angle is written, so a changed angle shows one
  // frame later.
  singlePanelManager_->Owner().SetPose(singlePanelAnchor_->Position(), singlePanelAnchor_->Rotation());
  singlePanelAnchor_->SetLocalAngles({0, -staticRotation_, 0});
}

// Modes ---------------------------------------------------------------------------------------------

void InteractionMenuManager::SetInteractionMenuMode(Mode mode) {
  MenuCell::HideTooltip();
  EnterMode(mode);
}

void InteractionMenuManager::EnterMode(Mode mode) {
  // Stored before the event, so that handlers asking for the mode get the new one.
  currentMenuMode_ = mode;
  if (mode != Mode::SelectModel && mode != Mode::NoInteraction) UnsavedWork::Instance().Resume();
  MenuModeChanged(mode);
  // A handler that sets another mode runs a whole EnterMode inside the event. Going on with that
  // newer mode makes the steps below repeat its result; with the old one they would undo it.
  mode = currentMenuMode_;  // a handler may have set another one
  ApplyModeToAddComponentPanel();
  // In all modes but these two the menu is also summoned, so applying the present mode again
  // brings it back before the user.
  SetMenuActive(mode != Mode::NoInteraction && mode != Mode::SingleUserGuides, true);
  // While connecting, SetMenuActive has just switched the rows on, so this must come after it. For
  // the guides it has only started the fade-out, and the rows go at once here.
  if (mode == Mode::SingleUserGuides || mode == Mode::MultiUserConnecting) SetInteractionMenuActiveState(false);
}

void InteractionMenuManager::SetAddComponentPanel(BasePanelBehaviour* panel) {
  // Only stored here; the mode reaches the panel when EnterMode next runs.
  addComponentPanel_ = panel;
}

// Layout modes show the panel, two others close it but keep it, and model selection and connecting
// leave it as it is. The default case, which includes NoInteraction, destroys it, so a later
// layout has to set a panel again.
void InteractionMenuManager::ApplyModeToAddComponentPanel() {
  BasePanelBehaviour* panel = addComponentPanel_;
  if (!panel) return;
  switch (currentMenuMode_) {
    case Mode::SelectModel:
    case Mode::MultiUserConnecting:
      return;
    case Mode::SingleUserLayouts:
    case Mode::MultiUserHostLayouts:
      panel->SetPanelIsShowing(true);
      return panel->SetPanelIsAvailable(true);
    case Mode::MultiUserClient:
    case Mode::PanoramicImages:
      return panel->ClosePanel();
    default:
      return Owner().World().Destroy(&panel->Owner());
  }
}

void InteractionMenuManager::SetInteractionMenuModeOverride(InteractionMenuOverrideState state) {
  Log::Info("Enterring Interaction Menu Override State: {}", EnumText(state));
  // Stored before the event, so that handlers can read it. Unlike a mode, an override doesn't
  // itself show or hide the menu here.
  currentMenuOverrideState_ = state;
  MenuOverrideStateChanged(state);
}

// Showing -------------------------------------------------------------------------------------------

CanvasFade& InteractionMenuManager::Fade() const {
  // The fade belongs to the canvas object and is added at first use, so callers needn't test for
  // it.
  return *interactionMenuCanvasGO_->GetOrAdd<CanvasFade>();
}

FadeState InteractionMenuManager::CurrentFadeState() const {
  return Fade().State();
}

void InteractionMenuManager::SetMenuActive(bool isActive, bool summonMenu) {
  // This only starts the fade-out; the Hidden handler set in Initialise does the switching off.
  // The summonMenu argument has no effect when hiding.
  if (!isActive) return Fade().Hide();
  // Placed before it is shown, so that it doesn't first appear in its old place.
  if (summonMenu) SummonMenuInFrontOfUser();
  const bool isSelectingModel = currentMenuMode_ == Mode::SelectModel;
  SetInteractionMenuActiveState(!isSelectingModel);
  SetSelectModelPanelActiveState(isSelectingModel);
  // A finished fade-out has left the object off, so it has to be on again for the fade-in.
  Owner().SetActive(true);
  Fade().Show();
}

void InteractionMenuManager::ToggleMenuActiveState() {
  if (currentMenuMode_ == Mode::NoInteraction || currentMenuMode_ == Mode::SingleUserGuides) return;
  if (!TakeMenuTrigger(*interactionMenuCanvasGO_)) return;
  const FadeState state = CurrentFadeState();
  // While a model loads, the rows are away though the menu hasn't faded out.
  const bool hasContent = gridContainer_->IsActive() || (selectModelContainer_ && selectModelContainer_->IsActive());
  // A menu that is out of view, too far away or fading out counts as not showing, so a single
  // press brings it to the user instead of hiding it.
  const bool isShowing = hasContent && interactionMenuCanvasGO_->IsActiveInHierarchy() &&
                         IsInView(*interactionMenuCanvasGO_) &&
                         (state == FadeState::FadingIn || state == FadeState::FullyVisible);
  SetMenuActive(!isShowing, true);
  // The single panel comes and goes with the menu, but is switched directly.
  singlePanelManager_->Owner().SetActive(!isShowing);
}

void InteractionMenuManager::OnOverlayMenuActiveStateChanged(bool isOverlayActive) {
  if (isOverlayActive) {
    // A menu that is already fading out counts as closed, so closing the overlay doesn't bring it
    // back.
    wasActiveBeforeOverlayMenuWasTurnedOn_ = Owner().IsActive() && CurrentFadeState() != FadeState::FadingOut;
    SetMenuActive(false, true);
  } else if (std::exchange(wasActiveBeforeOverlayMenuWasTurnedOn_, false) && currentMenuMode_ != Mode::NoInteraction) {
    // The test above uses the flag up, so a repeated report of closing doesn't show the menu
    // again. A menu within 3 m fades in where it was; one farther off is summoned.
    SetMenuActive(true, !IsNear(*interactionMenuCanvasGO_));
  }
}

void InteractionMenuManager::SummonMenuInFrontOfUser() {
  const Camera* camera = Camera::Main();
  // Without a camera nothing moves and Summoned isn't raised.
  if (!camera) return;
  // The menu moves last: all that was brought nearer with it finds a new place then.
  if (const PanelsManager* panels = PanelsManager::Instance)
    BuriedCanvasHandler::PlacePanel(panels->Owner(), [this] { SendPanelsBehindMenu(menuDistanceFromCamera_); });
  // The offset follows the full view direction, height included: at 1 m and a gaze 30 degrees
  // upwards, the menu ends up 0.5 m above the camera.
  Owner().SetPosition(camera->Owner().Position() + camera->Owner().Forward() * menuDistanceFromCamera_);
  Owner().LookAt(Owner().Position() + camera->Owner().Forward());  // at once: panels look for a place beside it
  if (OverlayMenuManager* overlay = OverlayMenuManager::Instance) overlay->FollowUser();
  // Raised last, when the menu has its new place and the overlay has been told to follow.
  Summoned();
}

bool InteractionMenuManager::InteractionMenuActive() const {
  // Asks the hierarchy, so rows that are switched on under an inactive parent count as hidden.
  if (gridContainer_) return gridContainer_->IsActiveInHierarchy();
  Log::Error("Grid Container null");
  return false;
}

void InteractionMenuManager::SetInteractionMenuActiveState(bool isActive) {
  gridContainer_->SetActive(isActive);
  if (gridHeader_) gridHeader_->SetActive(isActive);
}

void InteractionMenuManager::SetSelectModelPanelActiveState(bool isActive) {
  // Handed over at each showing, so that this indicator is in use again even if another was set
  // meanwhile.
  if (isActive && progressPanelVM_) ApplicationManager::Instance().SetProgressIndicator(progressPanelVM_);
  selectModelContainer_->SetActive(isActive);
}

void InteractionMenuManager::SetPanelsDisplayActiveState(bool isActive) {
  if (PanelsManager* panels = PanelsManager::Instance) panels->SetPanelsDisplayActiveState(isActive);
}

// Rows ----------------------------------------------------------------------------------------------

void InteractionMenuManager::UpdateMenuRowList() {
  // Rebuilds the list from the container's direct children; a row nested deeper isn't found. Rows
  // listed before are initialised again, so their Initialise has to bear repeated calls.
  menuRows_.clear();
  for (auto* row : SceneObjectExtensions::GetComponentsInDirectChildren<InteractionMenuRow>(gridContainer_)) {
    menuRows_.emplace_back(row);
    row->Initialise();
  }
}

void InteractionMenuManager::AddMenuRowAtPosition(InteractionMenuRow* row, int siblingIndex) {
  SetMenuRowAtPosition(row, siblingIndex);
  // Drops an earlier entry of this row and those whose rows are gone, so a row added twice is
  // listed once. The list follows the order of adding, not the order on screen.
  std::erase_if(menuRows_, [&](const Ref<InteractionMenuRow>& listed) { return !listed || listed == row; });
  menuRows_.emplace_back(row);
  row->Initialise();
  row->SetRowColors(currentColorPalette_);
}

void InteractionMenuManager::AddMenuRowRelativeToBottom(InteractionMenuRow* row, int n) {
  // The count is taken before a new row joins. With five children, n = 0 gives index 5, the last
  // place, and n = 1 gives index 4, just above the former last child.
  AddMenuRowAtPosition(row, gridContainer_->ChildCount() - n);
}

void InteractionMenuManager::SetMenuRowAtPosition(InteractionMenuRow* row, int siblingIndex) {
  row->Owner().SetParent(gridContainer_, KeepPose::Local);
  // Clamped after the row has joined the container: the count is then at least 1, so the upper
  // bound can't fall below the lower one, which std::clamp requires.
  row->Owner().SetSiblingIndex(std::clamp(siblingIndex, 0, gridContainer_->ChildCount() - 1));
}

void InteractionMenuManager::SetMenuRowRelativeToBottom(InteractionMenuRow* row, int n) {
  // A row that is already in the container is part of the count. With five children, n = 1 gives
  // index 4, and n = 0 is clamped to 4 as well, so both put it last.
  SetMenuRowAtPosition(row, gridContainer_->ChildCount() - n);
}

void InteractionMenuManager::AddSceneObjectAtBottom(SceneObject* object) {
  // The object isn't listed as a row, so the menu's sizes and colours don't reach it through the
  // list.
  object->SetParent(gridContainer_, KeepPose::Local);
  object->SetAsLastSibling();
}

void InteractionMenuManager::LinkNewOverlayPanel(SceneObject* panel) {
  panel->SetParent(overlayPanelContainer_, KeepPose::Local);
  panel->SetLocalScale(Vec3(1));  // it may have been a canvas of its own, in metres
}

void InteractionMenuManager::SetCurrentDisplayedPanelRow(InteractionMenuRow* row) {
  // Cleared before the old row's toggle goes off, because handlers of that toggle may call back
  // into this method and must not find the old row again. The new row is stored last, so it
  // replaces whatever they set.
  InteractionMenuRow* previous = std::exchange(currentDisplayedPanelRow_, nullptr);
  if (previous && previous != row && previous->LinkedQuickSelectable())
    previous->LinkedQuickSelectable()->SetExclusiveToggleState(false);
  currentDisplayedPanelRow_ = row;
}

void InteractionMenuManager::HideCurrentDisplayedPanelRow() {
  if (currentDisplayedPanelRow_) currentDisplayedPanelRow_->HideDisplayedPanel();
}

// Groups of toggles ---------------------------------------------------------------------------------

void InteractionMenuManager::CreateInteractionToggleGroup(const std::string& key, const Toggles& toggles) {
  // An existing group is left unchanged by emplace; a duplicate key only leads to the log entry.
  if (!toggleGroupsDict_.emplace(key, toggles).second)
    Log::Error("Key {} already exists in dictionary of Interaction Toggle Groups, not adding {} element", key,
               toggles.size());
}

void InteractionMenuManager::AddToInteractionToggleGroup(const std::string& key, InteractionMenuToggle* toggle) {
  AddToInteractionToggleGroup(key, Toggles{toggle});
}

void InteractionMenuManager::AddToInteractionToggleGroup(const std::string& key, const Toggles& toggles) {
  // Creates the group if the key is new. Toggles are appended without a check for duplicates.
  Toggles& group = toggleGroupsDict_[key];
  group.insert(group.end(), toggles.begin(), toggles.end());
  for (InteractionMenuToggle* toggle : toggles)
    if (toggle) toggle->SetInteractionToggleGroupKey(key);
}

InteractionMenuManager::Toggles* InteractionMenuManager::FindGroupToRemoveFrom(const std::string& key) {
  const auto found = toggleGroupsDict_.find(key);
  if (found != toggleGroupsDict_.end()) return &found->second;
  Log::Error("Attempting to remove toggle group with key \"{}\", but this key does not exist", key);
  return nullptr;
}

void InteractionMenuManager::RemoveInteractionToggleGroup(const std::string& key) {
  if (FindGroupToRemoveFrom(key)) toggleGroupsDict_.erase(key);
}

void InteractionMenuManager::RemoveFromInteractionToggleGroup(const std::string& key, InteractionMenuToggle* toggle) {
  RemoveFromInteractionToggleGroup(key, Toggles{toggle});
}

void InteractionMenuManager::RemoveFromInteractionToggleGroup(const std::string& key, const Toggles& toggles) {
  Toggles* group = FindGroupToRemoveFrom(key);
  if (!group) return;
  for (const InteractionMenuToggle* toggle : toggles) {
    // Takes out at most one entry for each toggle passed in, and skips a toggle that isn't in the
    // group.
    const auto found = std::ranges::find(*group, toggle, &Ref<InteractionMenuToggle>::Get);
    if (found != group->end()) group->erase(found);
  }
  // This leaves the group pointer dangling, so it must not be used below.
  if (group->empty()) toggleGroupsDict_.erase(key);
  for (InteractionMenuToggle* toggle : toggles)
    if (toggle && toggle->GroupKey() == key) toggle->SetInteractionToggleGroupKey({});  // else it has joined another
}

void InteractionMenuManager::OnGroupedTogglePressed(const std::string& key, const InteractionMenuToggle* pressedToggle,
                                                    bool isOn) {
  const auto found = toggleGroupsDict_.find(key);
  // Only switching on affects the others, so a group may have all its toggles off. A key without a
  // group is ignored, which covers toggles that keep their key after the group was removed.
  if (!isOn || found == toggleGroupsDict_.end()) return;
  const Toggles group = found->second;  // their handlers may change it
  for (InteractionMenuToggle* toggle : group)
    if (toggle && toggle != pressedToggle) toggle->SetToggleState(false, false);
}

void InteractionMenuManager::TurnOffAllInInteractionToggleGroup(const std::string& key) {
  // No toggle in the group equals the null passed as the pressed one, so none is spared.
  OnGroupedTogglePressed(key, nullptr, true);
}

// Look ----------------------------------------------------------------------------------------------

void InteractionMenuManager::UpdateCellSizes() {
  // The same spacing is used between the rows and handed to each row.
  if (auto* layout = gridContainer_->Get<VerticalLayout>()) layout->SetSpacing(gridCellSpacing_);
  for (InteractionMenuRow* row : menuRows_)
    if (row) row->SetDimensions(gridCellSize_, gridCellSpacing_);
}

void InteractionMenuManager::SetCurrentColorPalette(const ColorPalette& palette) {
  // Kept as well as applied, because rows added later are coloured from it.
  currentColorPalette_ = palette;
  UpdateMenuColors();
}

void InteractionMenuManager::UpdateMenuColors() {
  Log::Info("UpdateMenuColors");
  for (InteractionMenuRow* row : menuRows_)
    if (row) row->SetRowColors(currentColorPalette_);
}

// Shared panels -------------------------------------------------------------------------------------

IModelSelection* InteractionMenuManager::SelectModelPanel() const {
  // Inactive objects are searched too, since SetMenuActive switches the container off outside
  // model selection.
  return selectModelContainer_->GetBelow<IModelSelection>(Reach::InactiveToo);
}

IProgressIndicator* InteractionMenuManager::ProgressIndicatorInterface() const {
  // May be null, as the panel is an optional field; the same goes for the error display below.
  return progressPanelVM_.Get();
}

IErrorDisplay* InteractionMenuManager::ErrorDisplayInterface() const {
  return errorPanelVM_.Get();
}

SinglePanelManager* InteractionMenuManager::SinglePanelManager() const {
  return singlePanelManager_;
}

}  // namespace brindlow
