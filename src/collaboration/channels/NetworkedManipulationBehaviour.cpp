/*
 * Sends changes of the manipulation box and the section planes, and passes incoming ones to the
 * handler. Messages all carry action 0, so a new action would need a payload type not yet used
 * here. Live messages go through Pass, the replayed state through Call.
 */
#include "collaboration/channels/NetworkedManipulationBehaviour.h"

#include "protocol/records/StateRecords.h"

namespace brindlow {

using engine::Vec3;
using Handler = IManipulationActionHandler;

void NetworkedManipulationBehaviour::OnWake() {
  Channel::OnWake();
  ApplicationManager::Instance().SetManipulationActionListener(this);
}

void NetworkedManipulationBehaviour::ClearManipulationBox() {
  // The flag is filler: the receiver ignores it and clears the box whatever its value.
  Send(&Relay::BoolActionServerRpc, 0, 0, false);
}

void NetworkedManipulationBehaviour::EncapsulateModels(int index, bool grouped) {
  Send(&Relay::IntBoolActionServerRpc, 0, 0, index, grouped);
}

void NetworkedManipulationBehaviour::PositionSectioningPlane(int planeIndex, Vec3 position) {
  Send(&Relay::IntVectorActionServerRpc, 0, 0, planeIndex, position);
}

void NetworkedManipulationBehaviour::UpdateManipulationBoxTransform(const std::vector<Vec3>& vectors) {
  // The last 0 fills the number this payload demands; the receiver skips it.
  Send(&Relay::IntVectorArrayActionServerRpc, 0, 0, 0, vectors);
}

// Receiving -------------------------------------------------------------------------------------------

void NetworkedManipulationBehaviour::PerformBoolAction(int, int, bool) {
  Pass(&Handler::NetworkedClearManipulationBox);
}

void NetworkedManipulationBehaviour::PerformIntBoolAction(int, int, int index, bool grouped) {
  Pass(&Handler::NetworkedEncapsulateModels, index, grouped);
}

void NetworkedManipulationBehaviour::PerformIntVectorAction(int, int, int plane, Vec3 position) {
  Pass(&Handler::NetworkedPositionSectioningPlane, plane, position);
}

void NetworkedManipulationBehaviour::PerformIntVectorArrayAction(int, int, int, const std::vector<Vec3>& vectors) {
  Pass(&Handler::NetworkedManipulationBoxTransform, vectors);
}

// A BoxRecord, field by field: what comes before a fault is still applied.
engine::Task<> NetworkedManipulationBehaviour::LoadState(StateReader& reader) {
  // A leading flag tells whether a box follows. An empty state or a false flag leaves everything
  // as it is.
  if (reader.IsAtEnd() || !reader.ReadBool()) co_return;
  BoxRecord box;
  // The stream holds the flag before the index, the reverse of the handler's argument order.
  reader.ReadAll(box.grouped, box.index);
  Call(&Handler::NetworkedEncapsulateModels, box.index, box.grouped);
  reader.Read(box.transform);
  // An empty transform means there is none to apply; the planes are still read after it.
  if (!box.transform.empty()) Call(&Handler::NetworkedManipulationBoxTransform, box.transform);
  reader.Read(box.planes);
  for (const auto& [plane, position] : box.planes) Call(&Handler::NetworkedPositionSectioningPlane, plane, position);
}

}  // namespace brindlow
