/*
 * Runs a shared session from the scene's start to its end. OnWake wires the application's slots,
 * the browser and the client to this object, and OnStart launches MonitorStart, which waits for
 * the connection and then for the first role. Roles arrive through PresenterStateChanged, which
 * sets menu, controller overlay, hiding tools and channels to match. Loading and leaving are
 * handed to SessionLoading and SessionExit, so their methods here only forward. The flags
 * isInitialising_ and firstPresenterChange_ tie the routines together: the role handler clears the
 * second, on which MonitorStart clears the first, and the waiting menu routine goes on.
 */
#include "collaboration/sessions/scene/MultiUserManager.h"

#include "browser/SelectModelViewModel.h"
#include "collaboration/channels/Channel.h"
#include "collaboration/sessions/client/MultiUserConnectionsManager.h"
#include "collaboration/sessions/client/NetworkClientMain.h"
#include "collaboration/sessions/client/RoleChange.h"
#include "collaboration/sessions/lobby/MultiUserGlobals.h"
#include "collaboration/sessions/pointers/PointerPlacementBehaviour.h"
#include "collaboration/sessions/scene/ScopedProgress.h"
#include "collaboration/sessions/userlist/MultiUserManagementPanel.h"
#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/sound/SoundClip.h"
#include "engine/sound/SoundSource.h"
#include "input/locomotion/NavigationBehaviour.h"
#include "input/player/FadeView.h"
#include "inspection/hiding/HideShowManager.h"
#include "media/capture/MediaCaptureManager.h"
#include "model/tree/AssemblyManager.h"
#include "protocol/NetworkedActionManager.h"
#include "shell/ApplicationManager.h"
#include "shell/Diagnostics.h"
#include "shell/SessionState.h"
#include "start/BootFilesManager.h"
#include "ui/controllers/ControllerOverlayManager.h"
#include "ui/menu/InteractionMenuManager.h"
#include "ui/messages/ErrorPanelViewModel.h"
#include "viewer/ModelActions.h"
#include "viewer/ModelStage.h"

namespace brindlow {

using engine::Clock;

// Only the panel may be absent, so OnStart and OnDestroy test it, while client_, stage_ and
// actions_ are dereferenced without a test.
COMPONENT(MultiUserManager, FIELD(client_).Required(), FIELD(stage_).Required(), FIELD(actions_).Required(),
          FIELD(multiUserManagementPanel_), FIELD(presenterClip_).Required(), FIELD(presenterChangedClip_).Required(),
          FIELD(pointerPin_).Required(), FIELD(pointerPinMaterial_).Required(), METHOD(ExitSession))

namespace {

ApplicationManager& Hub() {
  return ApplicationManager::Instance();
}

// Does nothing where no menu manager exists, so callers needn't check, even in OnDestroy.
void SetMenuMode(InteractionMenuMode mode) {
  if (InteractionMenuManager::Instance) InteractionMenuManager::Instance->SetInteractionMenuMode(mode);
}

void SetOverlayEnabled(bool isEnabled) {
  if (ControllerOverlayViewModel* overlay = ControllerOverlayManager::OtherController())
    isEnabled ? overlay->Enable() : overlay->Disable();
}

}  // namespace

// Coming and going --------------------------------------------------------------------------------------

void MultiUserManager::OnWake() {
  Instance = this;
  ISessionControl::Instance = this;
  SessionState::Instance().Enter(MultiUserGlobals::SessionName());
  progressPanelVM_ = Hub().ProgressIndicator();
  errorPanelVM_ = dynamic_cast<ErrorPanelViewModel*>(Hub().ErrorDisplay().Get());
  // Comes after Enter and the panels, but needs neither: it only binds the model browser, if there
  // is one.
  BindBrowser();
  Hub().SetOperationMode(OperationMode::Collaborative);
  actions_->Install([this] { ShowModelSelection(); });
  Hub().OnShowMenu.Set(this, [this] { ShowMultiUserHostMenu(); });
  Hub().OnStartAuthoringMode.Set(this, [this] { StartAuthoring(); });
  FollowPresentersParts();
  loading_ = Owner().Get<SessionLoading>();
  loading_->Initialise(*this, *client_, *stage_, *actions_);
  exit_ = Owner().Get<SessionExit>();
  exit_->Initialise(*client_, *stage_);
  // SessionExit raises this at the very start of LeaveNow, so the routines here have stopped
  // before the connection is closed and the stage cleared.
  exit_->Leaving.Add(this, &MultiUserManager::StopAll);
  // Subscribed last, because both handlers use what is set above: the role handler reads loading_,
  // the other one exit_.
  client_->OnPresenterStateChange.Add(this, &MultiUserManager::PresenterStateChanged);
  client_->Disconnected.Add(this, &MultiUserManager::ClientDisconnected);
}

void MultiUserManager::BindBrowser() {
  selectModelVM_ = dynamic_cast<SelectModelViewModel*>(Hub().ModelSelectionMenu().Get());
  if (!selectModelVM_) return;
  // Of the four values sent, only the file and the experience matter here. They select the
  // LoadModel that takes shared pointers, which asks the server, and not the one taking ids, which
  // loads at once.
  selectModelVM_->ModelSelected.Add(this,
                                    [this](auto file, auto experience, bool, auto) { LoadModel(file, experience); });
  selectModelVM_->ExitScene.Add(this, &MultiUserManager::ExitSession);
  selectModelVM_->SetCloseAction([] { Hub().ShowMenu(); });
}

void MultiUserManager::FollowPresentersParts() {
  const auto setHidden = [this](bool isHidden, const std::string& instanceName) {
    // The presenter is where these changes come from, so only the others apply them. The role is
    // read at each call, hence the slots can stay set when it changes.
    if (client_->IsPresenter()) return;
    if (engine::SceneObject* part = GetComponentManager()->GetInstanceObject(instanceName))
      actions_->HideShowComponentBySceneObject(*part, isHidden);
  };
  Hub().OnComponentHidden.Set(this, std::bind_front(setHidden, true));
  Hub().OnComponentShown.Set(this, std::bind_front(setHidden, false));
  Hub().OnComponentAllShown.Set(this, [this] {
    if (!client_->IsPresenter()) GetComponentManager()->ShowAll();
  });
}

// The action may be kept by an error panel for longer than this object lives. It therefore holds a
// Ref and does nothing once the session is gone.
std::function<void()> MultiUserManager::ExitAction() {
  return [session = engine::Ref(this)] {
    if (session) session->ExitSession();
  };
}

void MultiUserManager::OnStart() {
  if (BootFilesManager* bootFiles = BootFilesManager::Instance; bootFiles && bootFiles->StartAsShareLink())
    bootFiles->OnShareLinkSuccessfullyOpened();
  if (multiUserManagementPanel_) multiUserManagementPanel_->Initialise();
  if (engine::Camera* camera = engine::Camera::Main()) camera->SetBackground(engine::CameraBackground::Sky);
  if (NavigationBehaviour::Instance) NavigationBehaviour::Instance->StartNavigation();
  // Runs beside MonitorStart, neither waiting for the other.
  StartRoutine(loading_->RefreshListing());
  // The handle is kept so that StopAll can end the wait when the user leaves early.
  start_ = StartRoutine(MonitorStart());
}

// Slots of ApplicationManager and event subscriptions are cleared with their owner, and the stage's components undo
// what they have installed.
void MultiUserManager::OnDestroy() {
  if (loading_) loading_->Stop();
  Hub().SetIsEverythingLoaded(false);
  if (selectModelVM_) selectModelVM_->SetCloseAction(nullptr);
  if (multiUserManagementPanel_) multiUserManagementPanel_->DestroyPanel();
  if (MediaCaptureManager* media = Hub().MediaCaptureManager()) media->ClearCurrentMediaCaptureManagers();
  Hub().SetOperationMode(OperationMode::Configuration);
  SessionState::Instance().Leave();
  SetOverlayEnabled(true);  // the controllers outlive the scene
  SetMenuMode(InteractionMenuMode::NoInteraction);
}

// Connecting ----------------------------------------------------------------------------------------------

engine::Routine MultiUserManager::MonitorStart() {
  constexpr float kFadeInSeconds = 2;
  constexpr double kSecondsForRole = 10;
  FadeView({0, 0, 0, 0}, kFadeInSeconds);
  if (client_->IsConnecting()) co_await ShowConnecting();
  // Also reached when ShowConnecting gave up after its 60 seconds: still connecting then means
  // never connected.
  if (!client_->WasEverConnected() || client_->IsError())
    co_return FailSession("Connecting to server",
                          "A connection to the server could not be made.\n[" + client_->Error() +
                              "]\nPlease check that all required network settings are in place and try again.");

  const double deadline = Clock::Now() + kSecondsForRole;
  while (firstPresenterChange_ && Clock::Now() < deadline) co_await engine::NextFrame();
  // The loop ends by the role's arrival or by the deadline, and this flag tells which. A role that
  // comes after 3 seconds has cleared it, after 10 seconds without one it is still set.
  if (firstPresenterChange_)
    co_return FailSession(
        "Communication problem",
        "A problem was detected while communicating with the server.\n[" + client_->Error() +
            "]\nPlease check that all required network settings and software version requirements are met.");
  isInitialising_ = false;
}

engine::Task<> MultiUserManager::ShowConnecting() {
  constexpr double kTimeoutSeconds = 60;
  const std::string message = "Connecting to server...";
  const ScopedProgress progress(progressPanelVM_, message);
  const double start = Clock::Now();
  while (client_->IsConnecting() && Clock::Now() - start < kTimeoutSeconds) {
    // The panel is shared with other work. An empty message means that it is free, so this one is
    // put up again; while another text stands there, the progress is left alone.
    if (progressPanelVM_->Message().empty()) progressPanelVM_->ShowProgress(message, nullptr, true);
    // The bar shows the share of the timeout that has passed, not real progress: 15 seconds of 60
    // give 0.25.
    if (progressPanelVM_->Message() == message)
      progressPanelVM_->SetProgress(static_cast<float>((Clock::Now() - start) / kTimeoutSeconds));
    co_await engine::NextFrame();
  }
}

// A connection that was never established is reported by MonitorStart.
void MultiUserManager::ClientDisconnected() {
  // SessionExit disconnects on purpose while leaving, which must not be reported as a lost
  // connection.
  if (exit_->IsLeaving() || !client_->WasEverConnected()) return;
  FailSession("Server Error", "Communication with the server has been lost.\nLeaving session.");
}

void MultiUserManager::FailSession(const std::string& title, const std::string& message) {
  ShowErrorPanelMessage(title, message, false, ExitAction());
}

void MultiUserManager::ShowErrorPanelMessage(const std::string& title, const std::string& message, bool canSaveSession,
                                             std::function<void()> onClose) {
  // Set before the panel opens, because closing it may lead to ExitSession, which consults this
  // when deciding whether to offer saving.
  exit_->SetCanSave(canSaveSession);
  errorPanelVM_->ShowError(title, message, std::move(onClose));
}

// The role ------------------------------------------------------------------------------------------------

void MultiUserManager::PresenterStateChanged(bool isPresenter) {
  // The first state is taken even if it equals the initial false, and makes no sound. Later ones
  // count only when they differ: false, false, true plays one clip, at the third.
  if (!firstPresenterChange_) {
    if (isPresenter == isPresenter_) return;
    engine::SoundSource& sound = *Owner().Get<engine::SoundSource>();
    sound.SetClip(isPresenter ? presenterClip_ : presenterChangedClip_);
    sound.Play();
  }
  isPresenter_ = isPresenter;
  Hub().SetCommentsPartSelectMode(false);
  isPresenter ? BecomePresenter() : BecomeFollower();
  SetOverlayEnabled(isPresenter);
  // Cleared last, since BecomeFollower still has to tell the first state from a later change.
  firstPresenterChange_ = false;
}

void MultiUserManager::BecomePresenter() {
  // Hiding parts is offered to a presenter only while no layout is open.
  actions_->SetHideShow(!loading_->IsLayout());
  if (PointerPlacementBehaviour::Instance) PointerPlacementBehaviour::Instance->ClearPointerPins();
  if (!IsLoading()) {
    // Nothing is open yet, so a model must be found first. The routine itself waits for
    // isInitialising_ to clear before it loads or asks.
    if (AssemblyManager::Instance().Id().IsEmpty()) {
      request_ = StartRoutine(AutoLoadOrSelect());
      return;  // the load activates the channels
    }
    Hub().ShowMenu();
    VerboseDebug::Log("Menu: Showing Active Menu");
    ShowMultiUserHostMenu();
  }
  SetChannelsActive(true);
}

void MultiUserManager::BecomeFollower() {
  isOwnChoice_ = false;
  // Ends a load that was being requested as presenter, so that it can't reach the server after the
  // role has gone.
  request_.Stop();
  actions_->SetHideShow(false);
  SetChannelsActive(false);
  if (firstPresenterChange_) {
    // MonitorStart hasn't seen the role yet at this point, so the menu waits for it.
    StartRoutine(ShowMenuWhenReady());
  } else if (!IsLoading()) {
    Hub().ShowMenu();
    VerboseDebug::Log("Menu: Showing inactive Menu");
    ShowMultiUserClientMenu();
  }
}

// Asks the client for the role instead of using isPresenter_, the copy that PresenterStateChanged
// keeps.
void MultiUserManager::ShowMenuOfRole(const char* reason) {
  const bool isHost = client_->IsPresenter();
  VerboseDebug::Log("Menu: Showing {} Menu ({})", isHost ? "Active" : "inactive", reason);
  isHost ? ShowMultiUserHostMenu() : ShowMultiUserClientMenu();
}

void MultiUserManager::SetChannelsActive(bool areActive) {
  if (NetworkedActionManager* channels = client_->ActionManager()) channels->SetActiveState(areActive);
}

engine::Routine MultiUserManager::ShowMenuWhenReady() {
  while (isInitialising_) co_await engine::NextFrame();
  VerboseDebug::Log("Menu: Showing {} Menu (ready)", isPresenter_ ? "active" : "inactive");
  // The role is read after the wait, so a change in the meantime still gets the right menu.
  isPresenter_ ? ShowMultiUserHostMenu() : ShowMultiUserClientMenu();
}

void MultiUserManager::ShowMultiUserHostMenu() {
  SetMenuMode(loading_->IsLayout() ? InteractionMenuMode::MultiUserHostLayouts : InteractionMenuMode::MultiUserHost);
}

void MultiUserManager::ShowMultiUserClientMenu() {
  SetMenuMode(InteractionMenuMode::MultiUserClient);
}

// Loading and leaving -------------------------------------------------------------------------------------

void MultiUserManager::LoadModel(engine::Guid id, std::vector<engine::Guid> additiveExperiences) {
  loading_->LoadModel(id, std::move(additiveExperiences));
}

void MultiUserManager::LoadExperience(ExperienceType expType, engine::Guid expId, bool useLayoutHeightOffset) {
  loading_->LoadExperience(expType, expId, useLayoutHeightOffset);
}

bool MultiUserManager::IsLoading() const {
  return SessionState::Instance().IsLoading();
}

bool MultiUserManager::IsLayoutType(ExperienceType type) {
  return SessionLoading::IsLayoutType(type);
}

void MultiUserManager::StopAll() {
  start_.Stop();
  request_.Stop();
  loading_->Stop();
}

void MultiUserManager::ExitSession() {
  exit_->Leave();
}

bool MultiUserManager::IsLeaving() const {
  return exit_->IsLeaving();
}

void MultiUserManager::ForceSaveSession() {
  exit_->ForceSave();
}

engine::Task<> MultiUserManager::AutoSaveCurrentSession() {
  return exit_->AutoSave();
}

engine::Task<std::string> MultiUserManager::SaveSession() {
  return exit_->Save();
}

// For features ----------------------------------------------------------------------------------------------

bool MultiUserManager::IsTakingOver() const {
  return client_->IsTakingOver();
}

bool MultiUserManager::IsLastPresenterHere() const {
  const MultiUserConnectionsManager* users = MultiUserConnectionsManager::Instance;
  return users && users->GetClient(client_->LastPresenter());
}

void MultiUserManager::RequestState() {
  // The channels are told before the request goes out, so that they already expect the state when
  // it comes.
  if (const NetworkedActionManager* channels = client_->ActionManager())
    for (Channel* channel : channels->Owner().GetAllBelow<Channel>()) channel->ExpectStateAgain();
  client_->RequestState(true);
}

void MultiUserManager::RepeatLoad() {
  // The qualifier is needed: without it the name would find this method and not the free function.
  brindlow::RepeatLoad(*client_);
}

void MultiUserManager::TransmitClientPointer(bool isShown) {
  // Stored before the event, so that a listener asking IsTransmittingPointer gets the new value.
  isTransmittingPointer_ = isShown;
  TransmittingPointerAction(isShown);
}

HideShowManager* MultiUserManager::GetComponentManager() const {
  return HideShowManager::Instance;
}

}  // namespace brindlow
