#include "collaboration/sessions/client/NetworkClientMain.h"

#include <cmath>

#include "collaboration/channels/Channel.h"
#include "collaboration/sessions/client/ClientManager.h"
#include "collaboration/sessions/client/MultiUserConnectionsManager.h"
#include "collaboration/sessions/client/RoleChange.h"
#include "collaboration/sessions/lobby/MultiUserGlobals.h"
#include "collaboration/sessions/scene/MultiUserManager.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/net/NetworkManager.h"
#include "engine/net/ResolveHost.h"
#include "layout/editing/LayoutBehaviour.h"
#include "layoutmodel/LayoutState.h"
#include "model/tree/AssemblyManager.h"
#include "protocol/CADModelNetworkBehaviour.h"
#include "protocol/ClientServerManager.h"
#include "protocol/NetworkedActionManager.h"
#include "protocol/RegisterSessionObjects.h"
#include "protocol/UserNetworkBehaviour.h"
#include "shell/ApplicationManager.h"
#include "shell/Diagnostics.h"
#include "shell/MachineID.h"
#include "shell/SessionState.h"
#include "shell/TrueOrFalse.h"
#include "shell/UnsavedWork.h"
#include "web/WebClientManager.h"

namespace brindlow {

using engine::ClientId;
using engine::Log;

COMPONENT(NetworkClientMain, FIELD(network_).Required(), FIELD(clientManager_).Required(),
          FIELD(remoteUserTemplate_).Required(), FIELD(updateTime_))

// The connection --------------------------------------------------------------------------------------

void NetworkClientMain::OnWake() {
  if (Instance) return Owner().World().Destroy(this);
  Instance = this;
}

void NetworkClientMain::OnStart() {
  if (Instance != this) return;
  userName_ = MultiUserGlobals::AvatarData().userName;
  const std::shared_ptr<WebClientManager> platform = WebClientManager::Instance();
  const std::string hostName = platform ? platform->HostName() : "";
  VerboseDebug::Log("NetworkClientMain.Start Connecting to server {}:{}", hostName, MultiUserGlobals::Port());

  ClientServerManager::CreateInstance(clientManager_);
  RegisterSessionObjects(*network_);
  network_->ClientConnected.Add(this, &NetworkClientMain::ClientConnected);
  network_->ClientDisconnected.Add(this, &NetworkClientMain::ClientDisconnected);
  network_->ClientStopped.Add(this, &NetworkClientMain::ClientStopped);
  network_->TransportFailure.Add(this, &NetworkClientMain::NetworkFailure);
  StartRoutine(Connect(hostName));
}

engine::Routine NetworkClientMain::Connect(std::string hostName) {
  const auto resolve = [hostName] { return engine::ResolveHost(hostName).value_or(hostName); };
  const std::string address = co_await engine::StartJob(resolve);
  const int port = MultiUserGlobals::Port();
  Log::Info("[Network] Setting URL {}.{} ({})", hostName, port, address);
  if (!std::in_range<uint16_t>(port) || !network_->StartClient(address, static_cast<uint16_t>(port))) {
    Log::Error("Failed to start client network");
    error_ = fmt::format("{}:{} is not an address that can be reached.", hostName, port);
    co_return NetworkFailure();
  }
  Log::Info("Starting client network...");
  co_await MonitorStart();
}

engine::Routine NetworkClientMain::MonitorStart() {
  constexpr double kTimeoutSeconds = 10;
  const double deadline = engine::Clock::Now() + kTimeoutSeconds;
  co_await engine::Until([this, deadline] { return hasStarted_ || engine::Clock::Now() >= deadline; });
  if (hasStarted_) co_return;
  error_ = "Communication with the server has been lost.";
  if (isConnected_) co_return Disconnect();
  network_->Shutdown();  // else the transport retries for half a minute
}

bool NetworkClientMain::HasDelivered() const {
  return network_->HasDelivered();
}

void NetworkClientMain::Disconnect() {
  VerboseDebug::Log("NetworkClientMain.Disconnect isConnected={}", TrueOrFalse(isConnected_));
  if (!isConnected_) return;
  isError_ = isConnected_ = false;
  network_->Shutdown();
}

void NetworkClientMain::ClientConnected(ClientId id) {
  Log::Info("Client Connected With ID {}", id);
  isConnected_ = wasEverConnected_ = true;
  isConnecting_ = false;
  if (const std::shared_ptr<WebClientManager> platform = WebClientManager::Instance())
    platform->NotifyConnectToSessionAsync(MachineID::GetID(), MultiUserGlobals::SessionName());
}

void NetworkClientMain::ClientDisconnected(ClientId id) {
  VerboseDebug::Log("Client Disconnected With ID {}", id);
  MarkShutDown();
}

// Raised after every end of the connection, whoever ended it.
void NetworkClientMain::ClientStopped() {
  VerboseDebug::Log("Client Stopped (False)");
  MarkShutDown();
  Disconnected();
}

void NetworkClientMain::NetworkFailure() {
  VerboseDebug::Log("[Network] Network Failure");
  isError_ = true;
  MarkShutDown();
}

void NetworkClientMain::MarkShutDown() {
  isConnecting_ = isConnected_ = false;
  hasShutdown_ = true;
}

// The presenter's role ----------------------------------------------------------------------------------

bool NetworkClientMain::IsActiveHost() const {
  return localUserBehaviour_ && localUserBehaviour_->IsActiveHost();
}

void NetworkClientMain::SetPresenterState(bool isPresenter) {
  Log::Info("[NetowrkClientMain] SetPresenterState({})", TrueOrFalse(isPresenter));
  if (isPresenter && (handOver_ || takeOver_)) return;  // told twice
  if (isPresenter && std::isfinite(handedOverAt_)) cameBackAt_ = engine::Clock::Now();
  if (isPresenter) TellIfGivenBack();
  if (!isPresenter && handOver_) handedOverAt_ = engine::Clock::Now();
  handOver_.Stop();
  takeOver_.Stop();
  const bool hasEditedInVain = !isPresenter && std::exchange(presentsUnanswered_, false);
  const bool mustCatchUp = isPresenter && !isPresenter_ && (!HasCaughtUp(*this) || HasFailedToLoad(*this));
  if (!mustCatchUp || !hasStarted_) Present(isPresenter && !mustCatchUp);
  if (hasEditedInVain) DropOwnEdits();
  if (!mustCatchUp) return;
  takeOver_ = StartRoutine(TakeOver());
  TakeOverBegan();
}

// See GiveRoleBack. No person does it so quickly.
void NetworkClientMain::TellIfGivenBack() const {
  constexpr double kMostSeconds = 2;
  const MultiUserConnectionsManager* users = MultiUserConnectionsManager::Instance;
  const auto errors = ApplicationManager::Instance().ErrorDisplay();
  if (!errors || !users || !users->GetClient(lastPresenter_) || !LayoutState::Instance().LastLayoutSaveInfo) return;
  if (engine::Clock::Now() - handedOverAt_ > kMostSeconds || IsWaitingForSave()) return;
  errors->ShowError("Make Presenter",
                    "They can't present yet: somebody saved this layout outside the session before they joined. They "
                    "will see it once you have saved it.");
}

// The server had given the role on, and the answer was late: since then it has dropped what this user did.
void NetworkClientMain::DropOwnEdits() {
  if (AssemblyManager::Instance().Id().IsEmpty()) return;
  RepeatLoad(*this);
  if (const auto errors = ApplicationManager::Instance().ErrorDisplay())
    errors->ShowError("Make Presenter",
                      "The connection had stalled, and somebody else was presenting already. Your last changes didn't "
                      "reach the others, and are undone.");
}

void NetworkClientMain::Present(bool isPresenter) {
  isPresenter_ = isPresenter;
  hasStarted_ = true;
  SessionState::Instance().SetPresenter(isPresenter);
  OnPresenterStateChange(isPresenter);
  SetIsHosting(isPresenter);
}

// A load that has failed is tried once more: without it, the new presenter could only replace what the others have.
engine::Routine NetworkClientMain::TakeOver() {
  constexpr const char* kWhy = "You will present once everything is here...";
  const auto hasCaughtUp = [this] { return HasCaughtUp(*this) || IsWaitingForSave(); };
  co_await AwaitTelling(hasCaughtUp, kWhy);
  if (HasFailedToLoad(*this)) {
    RepeatLoad(*this);
    co_await AwaitTelling(hasCaughtUp, kWhy);
  }
  if (IsWaitingForSave()) co_await GiveRoleBack();
  const bool isLayoutLost = IsWaitingForSave();
  Present(true);
  if (isLayoutLost) MultiUserManager::Instance->LoadStoredLayout();
}

// Only who has the session's layout can save it, and whoever hasn't got it either gives the role back at once. So
// does somebody who has it, if they offer the role twice at once: therefore this user is asked in the end.
engine::Task<> NetworkClientMain::GiveRoleBack() {
  constexpr double kSecondsToReturn = 3;  // later, somebody has presented meanwhile
  if (engine::Clock::Now() - offeredRoleAt_ > kSecondsToReturn) offeredRole_.clear();
  while (const std::optional<ClientId> next = NextToOfferRole()) {
    offeredRole_.insert(*next);
    offeredRoleAt_ = engine::Clock::Now();
    localUserBehaviour_->SetHostServerRpc(*next);
    co_await engine::Until([client = *next] {  // the answer stops this
      const MultiUserConnectionsManager* users = MultiUserConnectionsManager::Instance;
      return !users || !users->GetClient(client);
    });
  }
  co_await AskToGiveUpLayout();
}

// The last presenter, or else who has been here longest.
std::optional<ClientId> NetworkClientMain::NextToOfferRole() const {
  const MultiUserConnectionsManager* users = MultiUserConnectionsManager::Instance;
  if (!users || !localUserBehaviour_) return std::nullopt;
  if (users->GetClient(lastPresenter_) && !offeredRole_.contains(lastPresenter_)) return lastPresenter_;
  for (const auto& [client, user] : users->GetCurrentConnections())
    if (!offeredRole_.contains(client)) return client;
  return std::nullopt;
}

void NetworkClientMain::LoadAndPresent() {
  Present(false);
  RepeatLoad(*this);
  takeOver_ = StartRoutine(TakeOver());
  TakeOverBegan();
}

bool NetworkClientMain::CheckMayHandOver() const {
  if (!IsPresenter() && !IsTakingOver()) return false;
  const ApplicationManager& hub = ApplicationManager::Instance();
  if (!hub.CanChangeHost() && hub.ErrorDisplay())
    hub.ErrorDisplay()->ShowError("Make Presenter", "You are making a comment. Upload or discard it first.");
  return hub.CanChangeHost();
}

void NetworkClientMain::ChangeHost(ClientId client) {
  const auto handOver = [client] {
    if (Instance) Instance->BeginHandOver(client);
  };
  UnsavedWork::Instance().Leave(handOver, nullptr, UnsavedWork::WayOut::HandingOver);
}

void NetworkClientMain::BeginHandOver(ClientId client) {
  Log::Info("[NetworkClientMain] ChangeHost({})", client);
  if (LayoutBehaviour::Instance && ApplicationManager::Instance().CurrentlyInTwoHandedGrabMode())
    LayoutBehaviour::Instance->GrabTwoHandedSelectionMode(false);
  handOver_.Stop();
  handOver_ = StartRoutine(IsTakingOver() ? PassOn(client) : HandOver(client));
}

// This user hasn't presented yet, so nothing of theirs is on its way to the others.
engine::Routine NetworkClientMain::PassOn(ClientId client) {
  takeOver_.Stop();
  if (localUserBehaviour_) localUserBehaviour_->SetHostServerRpc(client);
  co_await AwaitRefusal();
  takeOver_ = StartRoutine(TakeOver());
}

// Nothing is edited any more, but what has been begun still reaches the others. The server says nothing when it
// refuses, as it does when the other user has just left.
engine::Routine NetworkClientMain::HandOver(ClientId client) {
  constexpr float kSecondsForLastPoses = 0.05f;
  constexpr double kSecondsToOfferAgain = 4;  // earlier, GiveRoleBack takes it for a sign that nobody has the layout
  isPresenter_ = false;
  SetIsHosting(false);
  SessionState::Instance().FinishPresenting();
  OnPresenterStateChange(false);
  co_await engine::Seconds(kSecondsForLastPoses);
  const auto hasFinished = [this] { return hasShutdown_ || HasFinishedOwnWork(*this); };
  do {
    co_await AwaitTelling(hasFinished, "Handing over once everything has loaded...");
    co_await engine::NextFrame();  // in which begins what has waited for the last load
  } while (!hasFinished());
  const auto mayOffer = [=, this] {
    return hasShutdown_ || client != lastPresenter_ || engine::Clock::Now() - cameBackAt_ >= kSecondsToOfferAgain;
  };
  co_await AwaitTelling(mayOffer, "Handing over...");
  presentsUnanswered_ = false;
  if (localUserBehaviour_) localUserBehaviour_->SetHostServerRpc(client);
  co_await AwaitRefusal();
  Present(true);
}

// Of a hand-over: it has been refused once the server answers what it was asked later, as the role's change would have
// ended this before. On a line that stalls, the role may be gone long before that is heard. Whoever has lost the
// connection is asked about their work like a presenter.
engine::Task<> NetworkClientMain::AwaitRefusal() {
  constexpr double kSecondsBeforeTelling = 1, kSecondsBeforeAsking = 3;
  constexpr double kTimeoutSeconds = 18;  // longer than a silent server stays connected
  const double start = engine::Clock::Now();
  co_await engine::Seconds(kSecondsBeforeTelling);
  CADModelNetworkBehaviour* shared = Owner().GetBelow<CADModelNetworkBehaviour>();
  if (!shared) co_return;
  bool hasAsked = false, hasAnswered = false;
  const auto subscriber = std::make_unique<engine::Object>();
  shared->StateReceived.Add(subscriber.get(), [&] { hasAnswered = hasAsked; });
  const auto isOver = [&] {
    const double seconds = engine::Clock::Now() - start;
    if (seconds >= kSecondsBeforeAsking && !std::exchange(hasAsked, true)) RequestState(true);
    return hasAnswered || hasShutdown_ || seconds >= kTimeoutSeconds;
  };
  co_await AwaitTelling(isOver, "Waiting for the session server...");
  presentsUnanswered_ = !hasAnswered;
}

// The local user's network object -------------------------------------------------------------------------

UserNetworkBehaviour* NetworkClientMain::LocalUser() {
  return Instance ? Instance->LocalUserBehaviour() : nullptr;
}

UserNetworkBehaviour* NetworkClientMain::LocalUserBehaviour() const {
  return localUserBehaviour_;
}

void NetworkClientMain::SetLocalUser(UserNetworkBehaviour& user) {
  localUserBehaviour_ = &user;
  if (requestState_) SendStateRequest();
}

NetworkedActionManager* NetworkClientMain::ActionManager() const {
  return actionManager_;
}

void NetworkClientMain::SetActionManager(NetworkedActionManager& manager) {
  actionManager_ = &manager;
}

void NetworkClientMain::RequestState(bool request) {
  stateTimeout_.Stop();
  if (request && localUserBehaviour_)
    SendStateRequest();
  else
    requestState_ = request;
}

void NetworkClientMain::SendStateRequest() {
  localUserBehaviour_->RequestStateServerRpc();
  stateTimeout_ = StartRoutine(AwaitStates());
}

// Longer than a silent server stays connected: a state that came after this would be ignored.
engine::Routine NetworkClientMain::AwaitStates() {
  constexpr double kTimeoutSeconds = 15;
  co_await engine::RealSeconds(kTimeoutSeconds);
  if (!actionManager_) co_return;
  for (Channel* channel : actionManager_->Owner().GetAllBelow<Channel>()) channel->ExpectStateSoon();
}

void NetworkClientMain::ChangeUserCommentsPermissions(ClientId client, CommentsPermissions permissions) {
  if (localUserBehaviour_) localUserBehaviour_->SetUserCommentsPermissionsServerRpc(client, permissions);
}

void NetworkClientMain::CommentsPermissionsChanged(CommentsPermissions permissions) {
  OnCommentsPermissionsChanged(permissions);
  SessionState::Instance().CommentsPermissionsChanged(permissions);
}

void NetworkClientMain::NotifyCommentsChanged(ClientId client, bool hasListingChanged) {
  OnNotifyCommentsChangedWithID(client, hasListingChanged);
}

}  // namespace brindlow
