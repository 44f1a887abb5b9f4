#pragma once

#include "engine/net/NetworkVariable.h"
#include "engine/net/RemoteCall.h"
#include "protocol/IPointerBehaviour.h"
#include "protocol/SessionObject.h"

namespace brindlow {

// One of a user's two laser pointers, owned by that user's client, which moves it while the user presents.
class PointerNetworkBehaviour : public SessionObject<IPointerBehaviour> {
 public:
  enum class LaserVisualState { FullLaser = 0, PartialLaser = 1, NoLaser = 2, NotSet = 3 };

  PointerNetworkBehaviour();

  engine::NetworkVariable<bool>& IsPrimaryPointer() { return isPrimaryPointer_; }
  // The owner's client writes this one.
  engine::NetworkVariable<LaserVisualState>& CurrentLaserVisualState() { return currentLaserVisualState_; }

  // (origin, Euler angles, length)
  engine::ServerRpc<engine::Vec3, engine::Vec3, float> SetClientTransformServerRpc{*this, 4243126359};
  engine::ClientRpc<engine::Vec3, engine::Vec3, float> PointerTransformClientRpc{*this, 410395827};

  void ResetTransform();  // server only: back to zero, on every client too

 protected:
  void OnNetworkSpawn() override;

 private:
  void Store(engine::Vec3 position, engine::Vec3 rotation, float length);

  engine::NetworkVariable<engine::Vec3> position_{*this};
  engine::NetworkVariable<engine::Vec3> rotation_{*this};
  engine::NetworkVariable<float> length_{*this};
  engine::NetworkVariable<bool> isPrimaryPointer_{*this};
  engine::NetworkVariable<LaserVisualState> currentLaserVisualState_{*this, LaserVisualState::NotSet,
                                                                     engine::WrittenBy::Owner};
};

}  // namespace brindlow
