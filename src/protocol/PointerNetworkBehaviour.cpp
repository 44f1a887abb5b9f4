/*
 * Keeps a pointer's pose in three network variables and passes each pose that arrives to the
 * companion, so that clients which spawn the object later can start from the stored one.
 */
#include "protocol/PointerNetworkBehaviour.h"

namespace brindlow {

using engine::Vec3;

PointerNetworkBehaviour::PointerNetworkBehaviour() {
  SetClientTransformServerRpc.Handle([this](Vec3 position, Vec3 rotation, float length) {
    Store(position, rotation, length);
    Tell(&IPointerBehaviour::SetTransform, position, rotation, length);
  });
  PointerTransformClientRpc.Handle(Telling(&IPointerBehaviour::SetTransform));
}

void PointerNetworkBehaviour::OnNetworkSpawn() {
  if (!ReadVerbosity()) return;
  Trace("PointerNetworkBehaviour.Initialise(...)");
  // Must come before the pose is passed on below, because Tell does nothing without a companion.
  CreateCompanion();
  Trace("PointerNetworkBehaviour.OnNetworkSpawn()");
  if (IsClient()) Tell(&IPointerBehaviour::SetTransform, position_.Value(), rotation_.Value(), length_.Value());
}

void PointerNetworkBehaviour::ResetTransform() {
  // Stored as well as sent, so that later clients also start from zero.
  Store(Vec3(0), Vec3(0), 0);
  PointerTransformClientRpc(Vec3(0), Vec3(0), 0);
}

void PointerNetworkBehaviour::Store(Vec3 position, Vec3 rotation, float length) {
  position_.SetValue(position);
  rotation_.SetValue(rotation);
  length_.SetValue(length);
}

}  // namespace brindlow
