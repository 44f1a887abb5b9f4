/*
 * Enters each call in its object's list and hands its encoded arguments to that object's manager.
 */
#include "engine/net/RemoteCall.h"

#include "engine/core/Log.h"
#include "engine/net/NetworkManager.h"

namespace engine {

RemoteCall::RemoteCall(NetworkBehaviour& object, uint32_t id, Direction direction)
    : object_(object), id_(id), direction_(direction) {
  object.calls_.push_back(this);
}

void RemoteCall::SendEncoded(Recipients recipients, std::span<const uint8_t> arguments) const {
  if (NetworkManager* manager = object_.Manager()) manager->SendCall(*this, recipients, arguments);
}

// Called from the catch block in Receive, so an exception from a handler is logged and goes no
// further.
void RemoteCall::LogFailure() const {
  Log::Failure(fmt::format("The remote call {}", id_));
}

}  // namespace engine
