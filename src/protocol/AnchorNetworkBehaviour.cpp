/*
 * Shares a floor height and a world origin, kept in network variables and passed on to the
 * IAnchorBehaviour companion. Calls to the server store the values and then tell the companion,
 * while calls to clients only tell it. A spawning client takes its first values from the
 * variables.
 */
#include "protocol/AnchorNetworkBehaviour.h"

namespace brindlow {

using engine::Vec3;

AnchorNetworkBehaviour::AnchorNetworkBehaviour() {
  SetFloorLevelServerRpc.Handle([this](float height) {
    Trace("[SharedAnchor Server] SetFloorLevel({})", height);
    // Stored as well as told, so that a client spawning later finds the current height.
    floorHeight_.SetValue(height);
    Tell(&IAnchorBehaviour::SetClientSharedFloorLevel, height);
  });
  SetWorldOriginServerRpc.Handle([this](Vec3 position, Vec3 rotation) {
    Trace("[SharedAnchor Server] SetWorldOrigin({}, {})", position, rotation);
    originPosition_.SetValue(position);
    originRotation_.SetValue(rotation);
    Tell(&IAnchorBehaviour::SetClientSharedWorldOrigin, position, rotation);
  });
  ShareFloorHeightClientRpc.Handle([this](float height) {
    Trace("[SharedAnchor Client] SharedFloorLevel({})", height);
    Tell(&IAnchorBehaviour::SetClientSharedFloorLevel, height);
  });
  ShareWorldOriginClientRpc.Handle([this](Vec3 position, Vec3 rotation) {
    Trace("[SharedAnchor Client] ShareWorldOriginClientRpc({},{})", position, rotation);
    Tell(&IAnchorBehaviour::SetClientSharedWorldOrigin, position, rotation);
  });
}

// Fills the variables without telling the companion; clients read them in OnNetworkSpawn.
void AnchorNetworkBehaviour::SetInitialData(float height, Vec3 position, Vec3 rotation) {
  floorHeight_.SetValue(height);
  originPosition_.SetValue(position);
  originRotation_.SetValue(rotation);
}

void AnchorNetworkBehaviour::Initialise() {
  // If the verbosity cannot be read yet, the flag stays false and a later call tries again.
  if (hasInitialised_ || !ReadVerbosity()) return;
  CreateCompanion();
  LogVerbose("[SharedAnchor] Initialise([ID={}]", OwnerClientId());
  hasInitialised_ = true;
}

void AnchorNetworkBehaviour::OnNetworkSpawn() {
  // Creates the companion that the calls to Tell below are meant for.
  Initialise();
  Trace("[SharedAnchor] OnNetworkSpawn() floor={}, pos={}, rot={}", floorHeight_.Value(), originPosition_.Value(),
        originRotation_.Value());
  // A server that is not also a client has nothing to take over, as it holds the variables itself.
  if (!IsClient()) return;
  Tell(&IAnchorBehaviour::SetClientSharedFloorLevel, floorHeight_.Value());
  Tell(&IAnchorBehaviour::SetClientSharedWorldOrigin, originPosition_.Value(), originRotation_.Value());
}

}  // namespace brindlow
