/*
 * Declares the server's side of a user object, which takes that user's remote calls and either
 * hands them to the session or relays them to other clients. Calls that have no work to do on the
 * server are left empty.
 */
#pragma once

#include "protocol/UserNetworkBehaviour.h"

namespace brindlow::server {

// Handles one user's remote calls on the server.
class ServerUser : public engine::Component, public IUserBehaviour {
 public:
  // Must run before the other calls, since it fills in user_.
  void StartServer() override;
  void Load(const std::string& itemId, ExperienceType expType, const std::string& expId, bool useLayoutHeightOffset,
            const ArrayArgument<std::string>& additiveExperiences) override;
  void RequestState() override;
  void SetHostState(bool isHost) override;
  // Takes effect only while the session has no spawned anchor.
  void SetAnchorCreator(float floorHeight, engine::Vec3 position, engine::Vec3 rotation) override;
  void SetDefaultCommentsPermissions(CommentsPermissions defaultPermissions) override;

  // Relayed to the other clients, or to the one addressed.
  void SetControllerTransform(engine::Vec3 pPosition, engine::Vec3 pRotation, engine::Vec3 sPosition,
                              engine::Vec3 sRotation) override;
  void SetPointerTransform(bool transmit, engine::Vec3 position, engine::Vec3 rotation, float length) override;
  void CreatePointerPin(const TextArgument& meshName, int index, engine::Vec3 position, engine::Vec3 rotation,
                        int componentInstanceID) override;
  void DeletePointerPin(int index) override;
  // The request goes to all other clients, but the response only to the one that asked.
  void HostViewRequest(engine::ClientId clientId) override;
  void HostViewResponse(engine::ClientId clientId, bool connectionReady, const TextArgument& connectionString,
                        int width, int height) override;
  void LoadDocument(const TextArgument& documentId, int64_t filesize, const TextArgument& documentName) override;
  void NotifyCommentsChanged() override;
  // Unlike the call without an id, this one reaches the sender as well, and it is dropped if the
  // id isn't the sender's.
  void NotifyCommentsChanged(engine::ClientId clientID, bool commentsListingChanged) override;

  // These reach the clients as variables of the user object.
  void SetTransform(engine::Vec3, engine::Vec3) override {}
  void SetUserCommentsPermissions(CommentsPermissions) override {}

  // Nothing is played or shown on the server, so these stay empty. When a client leaves,
  // Session::Dismiss removes its objects.
  void StartClient() override {}
  void StartLocalPlayer() override {}
  void RemoveFromSession() override {}

 private:
  // Leaves out the user this object belongs to, who already has the values being relayed.
  engine::Recipients Others() const { return engine::Recipients::AllBut(user_->ClientID()); }
  engine::Ref<UserNetworkBehaviour> user_;
};

}  // namespace brindlow::server
