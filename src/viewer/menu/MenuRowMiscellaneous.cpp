/*
 * Decides which cells of this menu row can be used in each mode, and carries their presses to the
 * hub, the session, the voice chat or the actions installed from outside. A mode change hides all
 * cells, shows those that fit the mode, and then remembers the mode for comparison at the next
 * change. State also flows the other way: callers and the panel list's event set the toggles, so
 * that they match what is really shown. Initialise has to run first, since it publishes the row
 * and subscribes to that event.
 */
#include "viewer/menu/MenuRowMiscellaneous.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "manipulation/materials/SwapMaterialsViewModel.h"
#include "media/IVoiceChat.h"
#include "scenes/pointclouds/PointCloudScalingManager.h"
#include "scenes/transition/TransitionInterfaceManager.h"
#include "shell/ApplicationManager.h"
#include "shell/ISessionControl.h"
#include "shell/UnsavedWork.h"
#include "ui/menu/InteractionMenuButton.h"
#include "ui/menu/InteractionMenuToggle.h"
#include "ui/panels/PanelsManager.h"
#include "web/PreferenceManager.h"

using namespace engine;

namespace brindlow {

using Mode = InteractionMenuMode;

// All the cells and both managers are marked as required, and the methods below use them without
// testing for null. A new field that may be left empty needs its own test.
COMPONENT(MenuRowMiscellaneous, BASE(InteractionMenuRow), FIELD(materialSwapToggle_).Required(),
          FIELD(panelsToggle_).Required(), FIELD(shrinkwrapToggle_).Required(), FIELD(enableMicToggle_).Required(),
          FIELD(pointerToggle_).Required(), FIELD(toggleAvatarsButton_).Required(),
          FIELD(chooseModelButton_).Required(), FIELD(authoringButton_).Required(),
          FIELD(leaveMultiUserSessionButton_).Required(),
          FIELD(transitionInterfaceManager_).Required(), FIELD(pointCloudScalingManager_).Required(),
          METHOD(OnPanelsDisplayValueChanged), METHOD(OnInfoPressed), METHOD(OnSwapMaterialValueChanged),
          METHOD(OnShrinkwrapValueChanged), METHOD(OnEnableMicToggleValueChanged),
          METHOD(OnPointerVisibilityValueChanged), METHOD(OnAuthoringPressed), METHOD(OnChooseModelPressed),
          METHOD(OnLeaveMultiUserSessionPressed))

void MenuRowMiscellaneous::Initialise() {
  // A repeated call must stop here, or the panel handler would be added a second time.
  if (HasInitialised()) return;
  InteractionMenuRow::Initialise();
  // The first row to initialise keeps both instances, so the class and its interface lead to the
  // same object.
  if (!Instance) {
    Instance = this;
    IMiscellaneousRow::Instance = this;
  }
  enableMicToggle_->SetCanIgnoreResetRequests(true);
  PanelsManager::DisplayChanged.Add(this, &MenuRowMiscellaneous::OnPanelsDisplayChanged);
  transitionInterfaceManager_->Initialise();
  pointCloudScalingManager_->Initialise();
}

void MenuRowMiscellaneous::ResetRow(bool isIgnorable, bool clearQuickSelectable) {
  // Read before the base class resets the row and put back afterwards: if avatars were on, they
  // are on again whatever the reset did to the toggle.
  const bool showsAvatars = toggleAvatarsButton_->IsOn();
  InteractionMenuRow::ResetRow(isIgnorable, clearQuickSelectable);
  toggleAvatarsButton_->SetToggleState(showsAvatars, false);
  shrinkwrapToggle_->SetToggleState(true, false);  // a shrinkwrap starts with only the outer shell visible
}

void MenuRowMiscellaneous::OnMenuModeChanged(Mode mode) {
  SetRowActiveState(true);
  // Starts from nothing shown, so a cell that the new mode doesn't mention can't be left over from
  // the last one.
  SetAllSelectablesActiveState(false);
  pointerToggle_->SetToggleState(false, false);
  ShowCellsOf(mode);
  // Has to follow the switching off above, which would otherwise undo the client's preference.
  if (mode == Mode::MultiUserClient) SetPointerState(PreferenceManager::Instance().ClientPointerEnabled());
  ShowSurroundingsCells();
  InteractionMenuRow::OnMenuModeChanged(mode);
  // Stored last, because ShowSurroundingsCells still needs the mode that is being left.
  previousMenuMode_ = mode;
}

void MenuRowMiscellaneous::ShowCellsOf(Mode mode) {
  const ApplicationManager& hub = ApplicationManager::Instance();
  const bool isClient = mode == Mode::MultiUserClient;
  const bool isPresenter = mode == Mode::MultiUserHost || mode == Mode::MultiUserHostLayouts;
  const bool isInSession = isClient || isPresenter;
  // Presenting is not enough to choose a model: MultiUserHostLayouts counts as presenter and gets
  // the authoring button, but is missing from this list. Panoramic images qualify except in kiosk
  // mode.
  const bool mayChooseModel = mode == Mode::SingleUserVisualisation || mode == Mode::SingleUserExperience ||
                              mode == Mode::MultiUserHost ||
                              (mode == Mode::PanoramicImages && !hub.IsInPanoramicKioskMode());
  panelsToggle_->SetSelectableActiveState(mode != Mode::SingleUserGuides);
  materialSwapToggle_->SetSelectableActiveState(SwapMaterialsViewModel::IsOfferedIn(mode));
  chooseModelButton_->SetSelectableActiveState(mayChooseModel);
  authoringButton_->SetSelectableActiveState(isPresenter);
  shrinkwrapToggle_->SetSelectableActiveState(mode == Mode::SingleUserVisualisation && hub.ShrinkwrapAvailable());
  enableMicToggle_->SetSelectableActiveState(isInSession);
  toggleAvatarsButton_->SetSelectableActiveState(isInSession);
  pointerToggle_->SetSelectableActiveState(isClient);
  leaveMultiUserSessionButton_->SetSelectableActiveState(isClient);
}

void MenuRowMiscellaneous::ShowSurroundingsCells() {
  const bool isTransitionMode = ApplicationManager::Instance().IsTransitionMode();
  transitionInterfaceManager_->SetAvailableState(isTransitionMode);
  // Switches the surroundings on only when coming from NoInteraction, which is also the initial
  // value. Going from NoInteraction to SingleUserVisualisation turns them on; going on to
  // MultiUserHost leaves the toggle as the user set it.
  if (isTransitionMode && previousMenuMode_ == Mode::NoInteraction)
    transitionInterfaceManager_->SetToggleIsOnState(true);
}

InteractionMenuToggle* MenuRowMiscellaneous::EnableMicToggle() const {
  return enableMicToggle_;
}

void MenuRowMiscellaneous::SetMicrophoneEnabledStartState(bool isEnabled) {
  enableMicToggle_->SetToggleState(isEnabled, false);
}

void MenuRowMiscellaneous::SetPanelsToggleState(bool isOn) {
  panelsToggle_->SetToggleState(isOn, false);
}

void MenuRowMiscellaneous::SetPointerState(bool isOn) {
  pointerToggle_->SetToggleState(isOn, false);
}

// Doesn't switch the toggle off and on, which would briefly open a muted microphone.
void MenuRowMiscellaneous::ResetMicState() {
  // Raises the event with the present state, so that listeners apply it again.
  enableMicToggle_->Changed(enableMicToggle_->IsOn());
}

void MenuRowMiscellaneous::SetPointCloudScalingAvailability(bool isAvailable) {
  pointCloudScalingManager_->SetAvailableState(isAvailable);
}

// Called by MenuRowNavigation when its group of exclusive tools is formed; the pointer is this
// row's one member in it. The same key must be used to leave.
void MenuRowMiscellaneous::EstablishActionGroupLinking(const std::string& key) {
  InteractionMenuManager::Instance->AddToInteractionToggleGroup(key, pointerToggle_.Get());
}

void MenuRowMiscellaneous::DisbandActionGroupLinking(const std::string& key) {
  InteractionMenuManager::Instance->RemoveFromInteractionToggleGroup(key, pointerToggle_.Get());
}

void MenuRowMiscellaneous::OnPanelsDisplayValueChanged(bool isOn) {
  InteractionMenuManager::Instance->SetPanelsDisplayActiveState(isOn);
}

// Updates the toggle when the list is closed by its own button. A list that is hidden with the menu comes back with it,
// so the toggle stays on.
void MenuRowMiscellaneous::OnPanelsDisplayChanged(bool isOpen) {
  // The menu manager may be absent when the event arrives, hence the test before its owner is
  // asked.
  const InteractionMenuManager* menu = InteractionMenuManager::Instance;
  if (menu && menu->Owner().IsActiveInHierarchy()) SetPanelsToggleState(isOpen);
}

void MenuRowMiscellaneous::OnInfoPressed(bool isOn) {
  ApplicationManager::Instance().SetShowMetaDataVisibility(isOn);
}

void MenuRowMiscellaneous::OnSwapMaterialValueChanged(bool isOn) {
  if (actions_.swapMaterial) actions_.swapMaterial(isOn);
}

void MenuRowMiscellaneous::OnShrinkwrapValueChanged(bool isOn) {
  ApplicationManager::Instance().SetShrinkwrapMode(isOn);
}

void MenuRowMiscellaneous::OnEnableMicToggleValueChanged(bool isEnabled) {
  // The toggle says enabled and the chat wants muted, so the value is inverted: on gives
  // SetMicrophoneMuted(false).
  if (IVoiceChat* chat = IVoiceChat::Instance) return chat->SetMicrophoneMuted(!isEnabled);
  Log::Warning("Mic Mute toggle interacted with but VoiceChatClient not available");
}

void MenuRowMiscellaneous::OnPointerVisibilityValueChanged(bool isVisible) {
  // Without a session nothing is sent, and listeners of PointerValueChanged aren't told either.
  if (!ISessionControl::Instance) return;
  ISessionControl::Instance->TransmitClientPointer(isVisible);
  PointerValueChanged(isVisible);
}

void MenuRowMiscellaneous::OnAuthoringPressed() {
  UnsavedWork::Instance().Leave([] { ApplicationManager::Instance().StartAuthoringMode(); });
}

void MenuRowMiscellaneous::OnChooseModelPressed() {
  // Empty until SetVisualisationActions has been called; a press before that does nothing.
  if (actions_.chooseModel) actions_.chooseModel();
}

void MenuRowMiscellaneous::OnLeaveMultiUserSessionPressed() {
  // ShowCellsOf offers this button to clients alone, so a missing session is logged as an error.
  if (ISessionControl* session = ISessionControl::Instance) return session->ExitSession();
  Log::Error("Leave Session button pressed, but no MultiUserManager available");
}

}  // namespace brindlow
