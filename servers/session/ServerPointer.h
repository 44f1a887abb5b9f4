#pragma once

#include "Session.h"

namespace brindlow::server {

// Sends the pose of a presenter's pointer on. That of anybody else stays at zero.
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
