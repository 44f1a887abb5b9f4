#pragma once

#include "engine/math/Types.h"

namespace brindlow {

class UserNetworkBehaviour;

// Sends the local user's poses: the head and the pointer when they have changed, the controllers always.
class PoseSender {
 public:
  void Send(UserNetworkBehaviour& user, bool isTransmittingPointer);

 private:
  struct SentPose {
    engine::Vec3 position{0}, angles{0};
    bool IsNear(const SentPose& other) const;
  };
  void SendHead(UserNetworkBehaviour& user);
  void SendPointer(UserNetworkBehaviour& user);
  void EndPointer(UserNetworkBehaviour& user);

  SentPose head_, pointer_;
  float pointerLength_ = 0;
};

}  // namespace brindlow
