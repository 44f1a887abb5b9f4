/*
 * Passes an anchor's floor height and world origin on to the clients, through the
 * AnchorNetworkBehaviour that sits on the same scene object.
 */
#pragma once

#include "engine/core/SceneObject.h"
#include "protocol/AnchorNetworkBehaviour.h"

namespace brindlow::server {

// Sends the anchor's new values to everybody.
class ServerAnchor : public engine::Component, public IAnchorBehaviour {
 public:
  void SetClientSharedFloorLevel(float height) override {
    Owner().Get<AnchorNetworkBehaviour>()->ShareFloorHeightClientRpc(height);
  }
  void SetClientSharedWorldOrigin(engine::Vec3 position, engine::Vec3 rotation) override {
    Owner().Get<AnchorNetworkBehaviour>()->ShareWorldOriginClientRpc(position, rotation);
  }
};

}  // namespace brindlow::server
