#pragma once

#include "collaboration/sessions/client/PoseSender.h"
#include "engine/core/SceneObject.h"
#include "protocol/IUserBehaviour.h"

namespace brindlow {

class IRemoteUser;
class RemoteUserBehaviour;
class UserNetworkBehaviour;

// The companion of a user's network object. On this client's own it publishes avatar and poses and reports the role;
// on another user's it makes that user's avatar and hands it what arrives. (ClientNetworkedBehaviour binds the
// channels.)
class ClientNetworkBehaviour : public engine::Component, public IUserBehaviour {
 public:
  engine::ClientId ClientID() const;
  RemoteUserBehaviour* RemoteUser() const;  // none for the local user, and for a card
  IRemoteUser* RemoteUserInterface() const;
  CommentsPermissions UserCommentsPermissions() const;

  void StartServer() override;
  void StartClient() override;
  void StartLocalPlayer() override;
  void RemoveFromSession() override;

  void SetTransform(engine::Vec3 position, engine::Vec3 rotation) override;
  void SetHostState(bool isHost) override;
  void SetControllerTransform(engine::Vec3 pPosition, engine::Vec3 pRotation, engine::Vec3 sPosition,
                              engine::Vec3 sRotation) override;
  void SetPointerTransform(bool transmit, engine::Vec3 position, engine::Vec3 rotation, float length) override;
  void CreatePointerPin(const TextArgument& meshName, int index, engine::Vec3 position, engine::Vec3 rotation,
                        int componentInstanceID) override;
  void DeletePointerPin(int index) override;
  void HostViewRequest(engine::ClientId clientId) override;
  void HostViewResponse(engine::ClientId clientId, bool connectionReady, const TextArgument& connectionString,
                        int width, int height) override;
  void SetUserCommentsPermissions(CommentsPermissions permissions) override;
  void NotifyCommentsChanged() override;
  void NotifyCommentsChanged(engine::ClientId clientID, bool commentsListingChanged) override;

  // A client has nothing to do for these.
  void Load(const std::string&, ExperienceType, const std::string&, bool, const ArrayArgument<std::string>&) override {}
  void SetAnchorCreator(float, engine::Vec3, engine::Vec3) override {}
  void RequestState() override {}
  void LoadDocument(const TextArgument&, int64_t, const TextArgument&) override {}
  void SetDefaultCommentsPermissions(CommentsPermissions) override {}

  // No caller yet.
  bool IsLocalPlayer() const { return isLocalPlayer_; }

 protected:
  void OnWake() override;

 private:
  engine::Routine AwaitUserData();
  void SetLocalPlayerTransform(engine::Vec3 position, engine::Vec3 rotation);
  void UpdateLocalUserPosition();

  engine::Ref<UserNetworkBehaviour> user_;
  engine::Ref<engine::SceneObject> clientUser_;  // carries the IRemoteUser
  engine::Ref<IRemoteUser> remoteUser_;
  bool isLocalPlayer_ = false;
  bool hasSetStartTransform_ = false;
  PoseSender poses_;
  engine::RoutineHandle sending_;
};

}  // namespace brindlow
