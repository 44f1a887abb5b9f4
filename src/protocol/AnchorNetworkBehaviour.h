#pragma once

#include "engine/net/NetworkVariable.h"
#include "engine/net/RemoteCall.h"
#include "protocol/IAnchorBehaviour.h"
#include "protocol/SessionObject.h"

namespace brindlow {

// The floor height and world origin that headsets in one room agree on. A client reads the variables only at the
// spawn; later values come by the two calls.
class AnchorNetworkBehaviour : public SessionObject<IAnchorBehaviour> {
 public:
  AnchorNetworkBehaviour();

  // Before the spawn, or on the server.
  void SetInitialData(float height, engine::Vec3 position, engine::Vec3 rotation);

  engine::ServerRpc<float> SetFloorLevelServerRpc{*this, 3159598079};
  engine::ServerRpc<engine::Vec3, engine::Vec3> SetWorldOriginServerRpc{*this, 1748197254};
  engine::ClientRpc<float> ShareFloorHeightClientRpc{*this, 4030270169};
  engine::ClientRpc<engine::Vec3, engine::Vec3> ShareWorldOriginClientRpc{*this, 2645560351};

 protected:
  void OnNetworkSpawn() override;

 private:
  void Initialise();

  engine::NetworkVariable<float> floorHeight_{*this};
  engine::NetworkVariable<engine::Vec3> originPosition_{*this};
  engine::NetworkVariable<engine::Vec3> originRotation_{*this};
  bool hasInitialised_ = false;
};

}  // namespace brindlow
