/*
 * Declares the calls that a user's network object makes on the program's side, with no code or
 * state of its own. An implementer has to define them all, both overloads of NotifyCommentsChanged
 * included, or its class stays abstract. The order of calls matters at the two ends: the start
 * calls come first and the removal comes last.
 */
#pragma once

#include <cstdint>
#include <string>

#include "engine/math/Types.h"
#include "engine/net/Transport.h"
#include "protocol/CommentsPermissions.h"
#include "protocol/NetworkValues.h"

namespace brindlow {

// The companion of a UserNetworkBehaviour. Rotations are Euler angles in degrees.
class IUserBehaviour {
 public:
  virtual ~IUserBehaviour() = default;

  virtual void StartServer() = 0;
  virtual void StartClient() = 0;
  virtual void StartLocalPlayer() = 0;   // after StartClient and the first SetTransform, on the user's own client
  virtual void RemoveFromSession() = 0;  // the last call

  virtual void SetTransform(engine::Vec3 position, engine::Vec3 rotation) = 0;
  // Only the list of additive experiences can be absent here; the two ids are plain strings and
  // can at most be empty.
  virtual void Load(const std::string& itemId, ExperienceType expType, const std::string& expId,
                    bool useLayoutHeightOffset, const ArrayArgument<std::string>& additiveExperiences) = 0;
  virtual void SetHostState(bool isHost) = 0;  // the same value may come more than once
  virtual void SetAnchorCreator(float floorHeight, engine::Vec3 position, engine::Vec3 rotation) = 0;
  virtual void RequestState() = 0;
  virtual void SetControllerTransform(engine::Vec3 pPosition, engine::Vec3 pRotation, engine::Vec3 sPosition,
                                      engine::Vec3 sRotation) = 0;
  virtual void SetPointerTransform(bool transmit, engine::Vec3 position, engine::Vec3 rotation, float length) = 0;
  virtual void CreatePointerPin(const TextArgument& meshName, int index, engine::Vec3 position, engine::Vec3 rotation,
                                int componentInstanceID) = 0;
  virtual void DeletePointerPin(int index) = 0;
  virtual void HostViewRequest(engine::ClientId clientId) = 0;
  virtual void HostViewResponse(engine::ClientId clientId, bool connectionReady, const TextArgument& connectionString,
                                int width, int height) = 0;
  // The size is 64 bits wide because an int would end at 2,147,483,647 bytes.
  virtual void LoadDocument(const TextArgument& documentId, int64_t filesize, const TextArgument& documentName) = 0;
  // The permissions are ordered levels and not bit flags: Edit is 2, and 2 & 1 gives 0, so a test
  // for writing compares with >= Write.
  virtual void SetDefaultCommentsPermissions(CommentsPermissions defaultPermissions) = 0;
  virtual void SetUserCommentsPermissions(CommentsPermissions permissions) = 0;
  virtual void NotifyCommentsChanged() = 0;
  virtual void NotifyCommentsChanged(engine::ClientId clientID, bool commentsListingChanged) = 0;
};

}  // namespace brindlow
