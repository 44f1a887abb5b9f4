/*
 * Connects a user's remote calls with the network variables and the companion. The constructor
 * installs all handlers, but the companion exists only after the spawn, and until then Tell does
 * nothing. On the server, lasting values such as pose, avatar and anchor id go into variables,
 * while most other calls are passed to the companion, those of a presenter after a check of the
 * role. Changes of variables come back through handlers that are added on spawn and removed on
 * despawn.
 */
#include "protocol/UserNetworkBehaviour.h"

#include "engine/net/NetworkManager.h"
#include "protocol/CutText.h"

namespace brindlow {
namespace {

// A user's variables travel to each newcomer in one message, which must stay within the transport's limit.
constexpr size_t kMaxAnchorIdBytes = 1024;

// NotifyCommentsChanged is overloaded, and Telling can't deduce its template argument from an
// overloaded name. The type of each constant picks one of the two.
constexpr void (IUserBehaviour::*kCommentsChanged)() = &IUserBehaviour::NotifyCommentsChanged;
constexpr void (IUserBehaviour::*kCommentsChangedWithId)(engine::ClientId,
                                                         bool) = &IUserBehaviour::NotifyCommentsChanged;

}  // namespace

UserNetworkBehaviour::UserNetworkBehaviour() {
  HandleUserCalls();
  HandlePresenterCalls();
  HandleClientCalls();
}

void UserNetworkBehaviour::HandleUserCalls() {
  // No client call is needed here: the other clients follow the two variables through
  // RefreshTransform. Only the server's own companion has to be told directly.
  SetClientTransformServerRpc.Handle([this](Vec3 position, Vec3 rotation) {
    position_.SetValue(position);
    rotation_.SetValue(rotation);
    Tell(&IUserBehaviour::SetTransform, position, rotation);
  });
  SetUserDataServerRpc.Handle([this](const brindlow::AvatarData& avatar) {
    Trace("UserNetworkBehaviour.CmdSetUserData({})", avatar.ToString());
    avatarData_.SetValue(avatar);
  });
  SetAnchorIdServerRpc.Handle([this](const std::string& id) {
    Trace("UserNetworkBehaviour.CmdSetAnchorId({})", id);
    anchorId_.SetValue(CutText(id, kMaxAnchorIdBytes));
  });
  SetAnchorCreatorServerRpc.Handle([this](float floorHeight, Vec3 position, Vec3 rotation) {
    Trace("UserNetworkBehaviour.SetAnchorCreator({}, {}, {})", floorHeight, position, rotation);
    Tell(&IUserBehaviour::SetAnchorCreator, floorHeight, position, rotation);
  });
  RequestStateServerRpc.Handle([this] {
    Trace("UserNetworkBehaviour.CmdRequestState()");
    Tell(&IUserBehaviour::RequestState);
  });
  SetClientPointerServerRpc.Handle([this](bool transmit, Vec3 position, Vec3 rotation, float length) {
    Trace("UserNetworkBehaviour.SetClientPointer({}, {}, {}, {})", transmit, position, rotation, length);
    Tell(&IUserBehaviour::SetPointerTransform, transmit, position, rotation, length);
  });
  SetClientControllerTransformServerRpc.Handle(Telling(&IUserBehaviour::SetControllerTransform));
  CreateClientPointerPinServerRpc.Handle(Telling(&IUserBehaviour::CreatePointerPin));
  DeleteClientPointerPinServerRpc.Handle(Telling(&IUserBehaviour::DeletePointerPin));
  LoadDocumentServerRpc.Handle(Telling(&IUserBehaviour::LoadDocument));
  HostViewRequestServerRpc.Handle(Telling(&IUserBehaviour::HostViewRequest));
  HostViewResponseServerRpc.Handle(Telling(&IUserBehaviour::HostViewResponse));
  commentsChangedToServer_.Handle(Telling(kCommentsChanged));
  commentsChangedWithIdToServer_.Handle(Telling(kCommentsChangedWithId));
}

void UserNetworkBehaviour::HandlePresenterCalls() {
  LoadServerRpc.Handle([this](const std::string& itemId, ExperienceType expType, const std::string& expId,
                              bool useLayoutHeightOffset, const ArrayArgument<NetworkString>& additiveExperiences) {
    Trace("UserNetworkBehaviour.CmdLoad({}, {}, {})", itemId, expType, expId);
    // The role is that of the user on whose object the call was made. A call from anybody else has
    // been traced by now, but goes no further.
    if (IsActiveHost()) Tell(&IUserBehaviour::Load, itemId, expType, expId, useLayoutHeightOffset, additiveExperiences);
  });
  SetHostServerRpc.Handle([this](ClientId clientId) { HandOver(clientId); });
  SetUserCommentsPermissionsServerRpc.Handle([this](ClientId clientId, CommentsPermissions permissions) {
    UserNetworkBehaviour* user = FindUser(clientId);
    // The role is checked on this object, but the permission is set on the other user's, which is
    // null if that client has left or has no user object.
    if (IsActiveHost() && user) user->UpdateCommentsPermissions(permissions);
  });
  SetDefaultCommentsPermissionsServerRpc.Handle([this](CommentsPermissions permissions) {
    // Only the companion is told. The variable behind DefaultCommentsPermissions() is written by
    // SetDefaultCommentsPermissions alone.
    if (IsActiveHost()) Tell(&IUserBehaviour::SetDefaultCommentsPermissions, permissions);
  });
}

void UserNetworkBehaviour::HandleClientCalls() {
  ClientTransformClientRpc.Handle(Telling(&IUserBehaviour::SetTransform));
  ClientControllerTransformClientRpc.Handle(Telling(&IUserBehaviour::SetControllerTransform));
  ClientPointerClientRpc.Handle(Telling(&IUserBehaviour::SetPointerTransform));
  CreateClientPointerPinClientRpc.Handle(Telling(&IUserBehaviour::CreatePointerPin));
  DeleteClientPointerPinClientRpc.Handle(Telling(&IUserBehaviour::DeletePointerPin));
  LoadDocumentClientRpc.Handle(Telling(&IUserBehaviour::LoadDocument));
  HostViewRequestClientRpc.Handle(Telling(&IUserBehaviour::HostViewRequest));
  HostViewResponseClientRpc.Handle(Telling(&IUserBehaviour::HostViewResponse));
  NotifyCommentsChangedClientRpc.Handle(Telling(kCommentsChanged));
  NotifyCommentsChangedWithIDClientRpc.Handle(Telling(kCommentsChangedWithId));
}

void UserNetworkBehaviour::NotifyCommentsChangedServerRpc(ClientId clientID, bool commentsListingChanged) const {
  commentsChangedWithIdToServer_(clientID, commentsListingChanged);
}

void UserNetworkBehaviour::OnNetworkSpawn() {
  // Without a factory the object stays without companion and change handlers. Going on would
  // crash, as CreateCompanion uses the factory without a check.
  if (!ReadVerbosity()) return;
  Trace("UserNetworkBehaviour.Initialise()");
  CreateCompanion();
  Trace("UserNetworkBehaviour.OnNetworkSpawn() position={}", position_.Value());
  isActiveHost_.OnValueChanged.Add(this, &UserNetworkBehaviour::UpdateHostHandler);
  commentsPermissions_.OnValueChanged.Add(this, &UserNetworkBehaviour::CommentsPermissionsValueChanged);
  // A peer that is a client takes this way even if it is the server too, so StartServer is told
  // only where there is no client.
  if (IsClient()) return StartOnClient();
  Trace("UserNetworkBehaviour.OnStartServer()");
  Tell(&IUserBehaviour::StartServer);
}

void UserNetworkBehaviour::StartOnClient() {
  Trace("UserNetworkBehaviour.OnStartClient() IsOwner={}", IsOwner());
  Tell(&IUserBehaviour::StartClient);
  // The change handlers report later changes only, so the pose that came with the spawn is passed
  // on once by hand.
  Tell(&IUserBehaviour::SetTransform, position_.Value(), rotation_.Value());
  if (IsOwner()) {
    Trace("UserNetworkBehaviour.OnStartLocalPlayer() position={}", position_.Value());
    Tell(&IUserBehaviour::StartLocalPlayer);
  } else {
    // The owner is left out because its client is the source of the pose. Following the variables
    // would feed it its own, older poses.
    position_.OnValueChanged.Add(this, &UserNetworkBehaviour::RefreshTransform);
    rotation_.OnValueChanged.Add(this, &UserNetworkBehaviour::RefreshTransform);
  }
}

void UserNetworkBehaviour::OnNetworkDespawn() {
  Trace("UserNetworkBehaviour.OnNetworkDespawn()");
  isActiveHost_.OnValueChanged.RemoveAll(this);
  commentsPermissions_.OnValueChanged.RemoveAll(this);
  position_.OnValueChanged.RemoveAll(this);
  rotation_.OnValueChanged.RemoveAll(this);
  Tell(&IUserBehaviour::RemoveFromSession);
}

void UserNetworkBehaviour::SetActiveHost() {
  if (!IsServer()) return;
  Trace("UserNetworkBehaviour.SetActiveHost()");
  isActiveHost_.SetValue(true);
}

void UserNetworkBehaviour::Initialise(Vec3 position, Vec3 rotation) {
  if (!IsServer()) return;
  Trace("UserNetworkBehaviour.Initialise({}, {})", position, rotation);
  position_.SetValue(position);
  rotation_.SetValue(rotation);
  // The variables alone wouldn't reach the companion on the owner's client, which doesn't follow
  // them. This call does.
  ClientTransformClientRpc(position, rotation);
}

void UserNetworkBehaviour::UpdateHost(bool isHost) {
  Log(LogLine("[UserNetwork] Set host state to {} for user {}", isHost, ClientID()));
  // The comparison keeps this method and UpdateHostHandler from calling each other without end.
  // When the handler comes in with the value that is already stored, nothing is written and only
  // the companion is told.
  if (isHost != IsActiveHost() && !isActiveHost_.SetValue(isHost))
    engine::Log::Error("[UserNet] Failed to set host: only the server may do that");
  Tell(&IUserBehaviour::SetHostState, isHost);
}

void UserNetworkBehaviour::HandOver(ClientId clientId) {
  Trace("UserNetworkBehaviour.CmdSetHost({})", clientId);
  if (!IsActiveHost()) return Log("UserNetworkBehaviour.CmdSetHost - Warning: not the active host!");
  // The next user is looked up before the role is given up; otherwise an unknown id would leave
  // the session without a presenter. The old flag is cleared first, so that two users don't hold
  // the role at once. A presenter who names himself loses the role and gets it straight back.
  UserNetworkBehaviour* next = FindUser(clientId);
  if (!next) return Log("UserNetworkBehaviour.CmdSetHost - Warning: user not found!");
  UpdateHost(false);
  next->UpdateHost(true);
}

UserNetworkBehaviour* UserNetworkBehaviour::FindUser(ClientId clientId) const {
  const auto* client = Manager()->FindClient(clientId);
  // An unknown client gives null, and so does a player object that is missing or of another class,
  // since dynamic_cast then yields null. Callers must check.
  return client ? dynamic_cast<UserNetworkBehaviour*>(client->PlayerObject.Get()) : nullptr;
}

// Serves both the position and the rotation, so the arguments could be either. It ignores them and
// passes on the two current values, as the companion takes a whole pose.
void UserNetworkBehaviour::RefreshTransform(Vec3, Vec3) {
  Tell(&IUserBehaviour::SetTransform, position_.Value(), rotation_.Value());
}

void UserNetworkBehaviour::UpdateHostHandler(bool previousValue, bool newValue) {
  Log(LogLine("[UserNetwork] Host changed from {} to {} for user {}", previousValue, newValue, ClientID()));
  UpdateHost(newValue);
}

void UserNetworkBehaviour::CommentsPermissionsValueChanged(CommentsPermissions, CommentsPermissions newValue) {
  Tell(&IUserBehaviour::SetUserCommentsPermissions, newValue);
}

}  // namespace brindlow
