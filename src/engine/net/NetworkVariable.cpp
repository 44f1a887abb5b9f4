/*
 * Ties a variable to its object: enters it in the object's list, decides who may change it and
 * hands its value to the manager for sending.
 */
#include "engine/net/NetworkVariable.h"

#include "engine/net/NetworkManager.h"

namespace engine {

// The index is the place in variables_, so the order of construction sets it, from 0.
NetworkVariableBase::NetworkVariableBase(NetworkBehaviour& object, WrittenBy writer)
    : object_(object), writer_(writer), index_(static_cast<uint8_t>(object.variables_.size())) {
  object.variables_.push_back(this);
}

bool NetworkVariableBase::MayWrite() const {
  if (!object_.IsSpawned()) return true;
  return writer_ == WrittenBy::Owner ? object_.IsOwner() : object_.IsServer();
}

void NetworkVariableBase::SendValue() const {
  if (NetworkManager* manager = object_.Manager()) manager->SendVariable(*this, Recipients::All());
}

}  // namespace engine
