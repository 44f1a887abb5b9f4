#pragma once

#include <string>

#include "engine/math/Types.h"

namespace brindlow {

struct AvatarData;

// Shows another user of the session. It stands on a child of that user's network object, which it moves as the head.
// Rotations are Euler angles in degrees.
class IRemoteUser {
 public:
  virtual ~IRemoteUser() = default;

  virtual void PromoteUserToHost() = 0;  // ignored unless the local user presents
  virtual void SetTargetTransform(engine::Vec3 position, engine::Vec3 rotation) = 0;
  virtual void SetUserData(const AvatarData& data) = 0;
  virtual void SetAnchorId(const std::string& id) = 0;
  virtual void SetHostState(bool isHost) = 0;
  virtual void SetAvatarState(bool isShowing) = 0;
  virtual void SetControllerTransform(engine::Vec3 primaryPosition, engine::Vec3 primaryRotation,
                                      engine::Vec3 secondaryPosition, engine::Vec3 secondaryRotation) = 0;
  virtual void SetPointerTransform(bool transmit, engine::Vec3 position, engine::Vec3 rotation, float length) = 0;
  // `position` is in the model's units, below the part that `meshName` names. -1: no component of a layout.
  virtual void CreatePointerPin(const std::string& meshName, int index, engine::Vec3 position, engine::Vec3 rotation,
                                int componentInstanceID) = 0;
  virtual void DeletePointerPin(int index) = 0;
  virtual void TeleportToThisUser() = 0;
};

}  // namespace brindlow
