#pragma once

#include "Session.h"

namespace brindlow::server {

// Relays the pose of the presenter's pointers. Those of other users stay at zero.
class ServerPointer : public engine::Component, public IPointerBehaviour {
 public:
  void SetTransform(engine::Vec3 position, engine::Vec3 rotation, float length) override {
    auto& pointer = *Owner().Get<PointerNetworkBehaviour>();
    const engine::ClientId owner = pointer.OwnerClientId();
    if (!Session::Of(*this).IsPresenter(owner)) return pointer.ResetTransform();
    pointer.PointerTransformClientRpc.To(engine::Recipients::AllBut(owner), position, rotation, length);
  }
};

}  // namespace brindlow::server
