/*
 * Holds what a session knows of one user in network variables and declares the calls that change
 * it or pass events on. A call from the user's client runs on the server, which stores the value
 * or tells its companion; calls in the other direction end in the companions on the clients.
 * Presenter calls are made on the presenter's own object and name another user by client id. The
 * getters read the variables as they stand on the local peer.
 */
#pragma once

#include "engine/net/NetworkVariable.h"
#include "engine/net/RemoteCall.h"
#include "protocol/AvatarData.h"
#include "protocol/IUserBehaviour.h"
#include "protocol/SessionObject.h"

namespace brindlow {

// One user of a session, owned by that user's client: head pose, avatar, presenter role ("host") and comment rights.
// The arguments of a call are those of the IUserBehaviour operation that it ends in.
class UserNetworkBehaviour : public SessionObject<IUserBehaviour> {
  using Vec3 = engine::Vec3;
  using ClientId = engine::ClientId;
  template <class... Args>
  using ServerRpc = engine::ServerRpc<Args...>;
  template <class... Args>
  using ClientRpc = engine::ClientRpc<Args...>;

 public:
  UserNetworkBehaviour();

  ClientId ClientID() const { return OwnerClientId(); }
  // The getter hides the type of the same name inside the class, so the type has to be written as
  // brindlow::AvatarData here.
  const brindlow::AvatarData& AvatarData() const { return avatarData_.Value(); }
  // The user name serves as the mark: an avatar without one counts as no data, even if its other
  // fields are set.
  bool HasAvatarData() const { return !AvatarData().userName.empty(); }
  bool IsActiveHost() const { return isActiveHost_.Value(); }
  const std::string& AnchorId() const { return anchorId_.Value(); }
  bool HasSharedAnchor() const { return !AnchorId().empty(); }
  // The presenter may edit whatever the stored permission says. The right to edit includes the
  // right to write, so CanWriteComments builds on this check.
  bool CanEditComments() const { return IsActiveHost() || UserCommentsPermissions() == CommentsPermissions::Edit; }
  bool CanWriteComments() const { return CanEditComments() || UserCommentsPermissions() == CommentsPermissions::Write; }
  CommentsPermissions UserCommentsPermissions() const { return commentsPermissions_.Value(); }
  CommentsPermissions DefaultCommentsPermissions() const { return defaultPermissions_.Value(); }

  // From the user's own client ---------------------------------------------------------------
  ServerRpc<Vec3, Vec3> SetClientTransformServerRpc{*this, 1730415871};
  ServerRpc<brindlow::AvatarData> SetUserDataServerRpc{*this, 2041580679};
  ServerRpc<TextArgument> SetAnchorIdServerRpc{*this, 1570543685};
  ServerRpc<float, Vec3, Vec3> SetAnchorCreatorServerRpc{*this, 275543525};
  ServerRpc<> RequestStateServerRpc{*this, 3833355240};
  ServerRpc<Vec3, Vec3, Vec3, Vec3> SetClientControllerTransformServerRpc{*this, 1894821922};
  ServerRpc<bool, Vec3, Vec3, float> SetClientPointerServerRpc{*this, 388968809};
  ServerRpc<TextArgument, int, Vec3, Vec3, int> CreateClientPointerPinServerRpc{*this, 2448895456};
  ServerRpc<int> DeleteClientPointerPinServerRpc{*this, 2631361585};
  ServerRpc<TextArgument, int64_t, TextArgument> LoadDocumentServerRpc{*this, 1425590737};
  ServerRpc<ClientId> HostViewRequestServerRpc{*this, 2945902011};
  ServerRpc<ClientId, bool, TextArgument, int, int> HostViewResponseServerRpc{*this, 3129130953};
  // Callers see two overloads of one name. Data members can't be overloaded, so each has a private
  // call object of its own behind it.
  void NotifyCommentsChangedServerRpc() const { commentsChangedToServer_(); }
  void NotifyCommentsChangedServerRpc(ClientId clientID, bool commentsListingChanged) const;

  // The same, but ignored unless the user presents -------------------------------------------
  ServerRpc<TextArgument, ExperienceType, TextArgument, bool, ArrayArgument<NetworkString>> LoadServerRpc{*this,
                                                                                                          263946910};
  // Takes the client id of the next presenter. The role stays where it is if no user has that id.
  ServerRpc<ClientId> SetHostServerRpc{*this, 3446095726};
  ServerRpc<ClientId, CommentsPermissions> SetUserCommentsPermissionsServerRpc{*this, 2832762137};
  ServerRpc<CommentsPermissions> SetDefaultCommentsPermissionsServerRpc{*this, 1118931341};

  // From the server --------------------------------------------------------------------------
  ClientRpc<Vec3, Vec3> ClientTransformClientRpc{*this, 1331468846};
  ClientRpc<Vec3, Vec3, Vec3, Vec3> ClientControllerTransformClientRpc{*this, 1200737465};
  ClientRpc<bool, Vec3, Vec3, float> ClientPointerClientRpc{*this, 1114624210};
  ClientRpc<TextArgument, int, Vec3, Vec3, int> CreateClientPointerPinClientRpc{*this, 4087958840};
  ClientRpc<int> DeleteClientPointerPinClientRpc{*this, 2124652867};
  ClientRpc<TextArgument, int64_t, TextArgument> LoadDocumentClientRpc{*this, 3854079544};
  ClientRpc<ClientId> HostViewRequestClientRpc{*this, 2292025664};
  ClientRpc<ClientId, bool, TextArgument, int, int> HostViewResponseClientRpc{*this, 3469984338};
  ClientRpc<> NotifyCommentsChangedClientRpc{*this, 250483188};
  ClientRpc<ClientId, bool> NotifyCommentsChangedWithIDClientRpc{*this, 3619654953};

  // On the server; elsewhere they change nothing ---------------------------------------------
  void SetActiveHost();
  void Initialise(Vec3 position, Vec3 rotation);  // stores the start pose and sends it to everybody
  // Writes the same variable as UpdateCommentsPermissions, so the later of the two calls wins.
  void SetInitialCommentsPermissions(CommentsPermissions permissions) { commentsPermissions_.SetValue(permissions); }
  void SetDefaultCommentsPermissions(CommentsPermissions permissions) { defaultPermissions_.SetValue(permissions); }
  void UpdateCommentsPermissions(CommentsPermissions permissions) { commentsPermissions_.SetValue(permissions); }
  // Changes this user alone. To move the role, the old presenter has to be set to false as well,
  // as HandOver does. It also runs on clients, through UpdateHostHandler, to tell the companion of
  // a change.
  void UpdateHost(bool isHost);

 protected:
  void OnNetworkSpawn() override;
  void OnNetworkDespawn() override;

 private:
  void HandleUserCalls();
  void HandlePresenterCalls();
  void HandleClientCalls();
  void StartOnClient();
  void HandOver(ClientId clientId);
  // The result may be null and belongs to the session, so it should not be kept beyond the call.
  UserNetworkBehaviour* FindUser(ClientId clientId) const;
  // The parameters are there to fit OnValueChanged, which passes the old and the new value.
  void RefreshTransform(Vec3 previous, Vec3 current);
  void UpdateHostHandler(bool previousValue, bool newValue);
  void CommentsPermissionsValueChanged(CommentsPermissions previousValue, CommentsPermissions newValue);

  ServerRpc<> commentsChangedToServer_{*this, 2710676665};
  ServerRpc<ClientId, bool> commentsChangedWithIdToServer_{*this, 1562180870};

  engine::NetworkVariable<Vec3> position_{*this};
  engine::NetworkVariable<Vec3> rotation_{*this};
  engine::NetworkVariable<brindlow::AvatarData> avatarData_{*this};
  // Each user has a flag of its own. That only one is set depends on HandOver, which clears the
  // old one before it sets the next.
  engine::NetworkVariable<bool> isActiveHost_{*this};
  engine::NetworkVariable<NetworkString> anchorId_{*this};
  engine::NetworkVariable<CommentsPermissions> commentsPermissions_{*this};
  engine::NetworkVariable<CommentsPermissions> defaultPermissions_{*this};
};

}  // namespace brindlow
