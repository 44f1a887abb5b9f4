/*
 * Links one user's network object with the application, in one of two roles. For another user,
 * StartClient makes an avatar, AwaitUserData fills and registers it, and the Set methods pass on
 * what arrives. For the local user, StartLocalPlayer publishes the user data and starts a timer
 * that sends poses. The two are told apart by remoteUser_ and isLocalPlayer_, which most handlers
 * test first. Poses from the network are tested with ArePlausible before they go further.
 */
#include "collaboration/sessions/client/ClientNetworkBehaviour.h"

#include <stdexcept>

#include "collaboration/sessions/avatars/RemoteUserBehaviour.h"
#include "collaboration/sessions/client/ArePlausible.h"
#include "collaboration/sessions/client/MultiUserConnectionsManager.h"
#include "collaboration/sessions/client/NetworkClientMain.h"
#include "collaboration/sessions/client/SharedAnchorManager.h"
#include "collaboration/sessions/lobby/MultiUserGlobals.h"
#include "collaboration/sessions/pointers/PointerPlacementBehaviour.h"
#include "collaboration/sessions/presenterview/PresenterViewManager.h"
#include "collaboration/sessions/scene/MultiUserManager.h"
#include "engine/core/World.h"
#include "engine/math/Math.h"
#include "input/player/DevicePlatform.h"
#include "media/documents/PDFSelector.h"
#include "protocol/UserNetworkBehaviour.h"
#include "shell/ApplicationManager.h"

namespace brindlow {

using engine::ClientId;
using engine::Vec3;

void ClientNetworkBehaviour::OnWake() {
  user_ = Owner().Get<UserNetworkBehaviour>();
}

ClientId ClientNetworkBehaviour::ClientID() const {
  return user_->ClientID();
}

RemoteUserBehaviour* ClientNetworkBehaviour::RemoteUser() const {
  // Null both without an avatar and for an avatar of another class. Use RemoteUserInterface for
  // calls that should reach either kind.
  return dynamic_cast<RemoteUserBehaviour*>(remoteUser_.Get());
}

IRemoteUser* ClientNetworkBehaviour::RemoteUserInterface() const {
  return remoteUser_;
}

CommentsPermissions ClientNetworkBehaviour::UserCommentsPermissions() const {
  return user_->UserCommentsPermissions();
}

// Coming and going --------------------------------------------------------------------------------------

void ClientNetworkBehaviour::StartServer() {
  throw std::logic_error("The application is never a session's server.");
}

void ClientNetworkBehaviour::StartClient() {
  // The user's own object gets no avatar, so remoteUser_ stays empty there.
  if (!user_->IsOwner()) {
    clientUser_ = NetworkClientMain::Instance->RemoteUserTemplate().Make(&Owner());
    remoteUser_ = clientUser_->Get<IRemoteUser>();
  }
  StartRoutine(AwaitUserData());
}

// The local user's own data come back from the server too, and bring the first presenter state.
engine::Routine ClientNetworkBehaviour::AwaitUserData() {
  while (!user_->HasAvatarData()) co_await engine::NextFrame();
  // The avatar gets its data before the user is announced, so listeners to UserConnected find it
  // filled.
  if (remoteUser_) {
    remoteUser_->SetUserData(user_->AvatarData());
    if (MultiUserConnectionsManager* users = MultiUserConnectionsManager::Instance) users->ClientConnected(*this);
  }
  // Comes after the registration, so that those told of a new host can already look this user up.
  SetHostState(user_->IsActiveHost());
  // The anchor is awaited just for users on a HoloLens 2. For the others the routine ends here.
  if (!remoteUser_ || user_->AvatarData().devicePlatform != DevicePlatform::HoloLens2) co_return;
  while (!user_->HasSharedAnchor()) co_await engine::NextFrame();
  // Tested again, because the wait can last many frames.
  if (remoteUser_) remoteUser_->SetAnchorId(user_->AnchorId());
}

void ClientNetworkBehaviour::StartLocalPlayer() {
  NetworkClientMain& client = *NetworkClientMain::Instance;
  // Set before anything is sent, as the handlers sort what arrives by it. Without it,
  // SetHostState(true) would record the local user as the last presenter and not set the presenter
  // state.
  isLocalPlayer_ = true;
  user_->SetUserDataServerRpc(MultiUserGlobals::AvatarData());
  client.SetLocalUser(*user_);
  // The interval is read once, here. A later change of UpdateTime doesn't reach the running timer.
  sending_ = CallEvery(client.UpdateTime(), [this] { UpdateLocalUserPosition(); });
  PDFSelector::PresenterOpenedDocument.Add(this, [this](const PDFSelector::Document& document) {
    // Just id, size and name go out, not the content.
    user_->LoadDocumentServerRpc(document.Id.ToText(), document.FileSize, document.Name);
  });
  Owner().Add<PointerPlacementBehaviour>()->Initialize(*user_);
  user_->SetAnchorIdServerRpc(SharedAnchorManager::DefaultAnchorId());
}

void ClientNetworkBehaviour::RemoveFromSession() {
  // The timer stops first, so that no pose is sent for a user who is being removed. The departure
  // is announced while the object still exists, because listeners receive a pointer to it.
  sending_.Stop();
  if (MultiUserConnectionsManager* users = MultiUserConnectionsManager::Instance) users->ClientDisconnected(*this);
  Owner().SetActive(false);
  Owner().World().Destroy(&Owner());
}

// The local user ------------------------------------------------------------------------------------------

void ClientNetworkBehaviour::SetLocalPlayerTransform(Vec3 position, Vec3 rotation) {
  // Set even if there is no player object to move, so no later pose counts as the start pose.
  hasSetStartTransform_ = true;
  if (engine::SceneObject* player = ApplicationManager::Instance().PlayerTransform())
    player->SetPose(position, engine::FromAngles(rotation));
}

void ClientNetworkBehaviour::UpdateLocalUserPosition() {
  const MultiUserManager* session = MultiUserManager::Instance;
  const bool isLeaving = session && session->IsLeaving();  // which waits until all that was sent has arrived
  // Ends the timer instead of skipping one turn. StartLocalPlayer is what starts it.
  if (isLeaving || !NetworkClientMain::Instance || !NetworkClientMain::Instance->IsConnected()) return sending_.Stop();
  // Without a session manager the pointer counts as not shared.
  poses_.Send(*user_, session && session->IsTransmittingPointer());
}

// What arrives ----------------------------------------------------------------------------------------------

void ClientNetworkBehaviour::SetTransform(Vec3 position, Vec3 rotation) {
  if (!ArePlausible(position, rotation)) return;
  // An avatar follows each pose. The local user takes just the first, as the place to start from,
  // since later ones would drag the player back while they move on their own. Until
  // StartLocalPlayer has run, an object without an avatar ignores poses.
  if (remoteUser_)
    remoteUser_->SetTargetTransform(position, rotation);
  else if (isLocalPlayer_ && !hasSetStartTransform_)
    SetLocalPlayerTransform(position, rotation);
}

void ClientNetworkBehaviour::SetHostState(bool isHost) {
  if (isLocalPlayer_)
    NetworkClientMain::Instance->SetPresenterState(isHost);
  else if (remoteUser_)
    remoteUser_->SetHostState(isHost);
  // Recorded when another user gains the role and kept when they lose it, so the id outlasts the
  // presenter's time.
  if (!isLocalPlayer_ && isHost) NetworkClientMain::Instance->SetLastPresenter(ClientID());
  // Raised on gaining the role, not on losing it: a handover from one user to another tells the
  // listeners once, not twice.
  if (MultiUserConnectionsManager* users = MultiUserConnectionsManager::Instance; users && isHost) users->HostChanged();
}

void ClientNetworkBehaviour::SetControllerTransform(Vec3 pPosition, Vec3 pRotation, Vec3 sPosition, Vec3 sRotation) {
  // One implausible vector drops the whole call, so the two controllers never get poses from
  // different moments.
  if (remoteUser_ && ArePlausible(pPosition, pRotation, sPosition, sRotation))
    remoteUser_->SetControllerTransform(pPosition, pRotation, sPosition, sRotation);
}

void ClientNetworkBehaviour::SetPointerTransform(bool transmit, Vec3 position, Vec3 rotation, float length) {
  // ArePlausible takes nothing but Vec3, so the length is spread over one. A NaN or a length of
  // 2e7 drops the call, and the pointer keeps its last state.
  if (remoteUser_ && ArePlausible(position, rotation, Vec3(length)))
    remoteUser_->SetPointerTransform(transmit, position, rotation, length);
}

void ClientNetworkBehaviour::CreatePointerPin(const TextArgument& meshName, int index, Vec3 position, Vec3 rotation,
                                              int componentInstanceID) {
  if (remoteUser_ && ArePlausible(position, rotation))
    remoteUser_->CreatePointerPin(meshName, index, position, rotation, componentInstanceID);
}

void ClientNetworkBehaviour::DeletePointerPin(int index) {
  if (remoteUser_) remoteUser_->DeletePointerPin(index);
}

void ClientNetworkBehaviour::HostViewRequest(ClientId clientId) {
  // A request that comes in on the local user's own object is passed over.
  if (!isLocalPlayer_ && PresenterViewManager::Instance)
    PresenterViewManager::Instance->IncomingHostViewRequest(clientId);
}

void ClientNetworkBehaviour::HostViewResponse(ClientId clientId, bool connectionReady,
                                              const TextArgument& connectionString, int width, int height) {
  const UserNetworkBehaviour* localUser = NetworkClientMain::Instance->LocalUserBehaviour();
  // The answer is meant for one client, though others may receive it: one for client 3 is ignored
  // where the local user is client 2. The local user may not be set yet, hence the null test.
  if (!isLocalPlayer_ && localUser && localUser->ClientID() == clientId && PresenterViewManager::Instance)
    PresenterViewManager::Instance->ConnectToWebRTC(connectionReady, connectionString, width, height);
}

void ClientNetworkBehaviour::SetUserCommentsPermissions(CommentsPermissions permissions) {
  // Just the local user's permissions change what this client may do. Those of others can be read
  // through UserCommentsPermissions.
  if (isLocalPlayer_) NetworkClientMain::Instance->CommentsPermissionsChanged(permissions);
}

void ClientNetworkBehaviour::NotifyCommentsChanged() {
  NetworkClientMain::Instance->NotifyCommentsChanged();
}

void ClientNetworkBehaviour::NotifyCommentsChanged(ClientId clientID, bool commentsListingChanged) {
  NetworkClientMain::Instance->NotifyCommentsChanged(clientID, commentsListingChanged);
}

}  // namespace brindlow
