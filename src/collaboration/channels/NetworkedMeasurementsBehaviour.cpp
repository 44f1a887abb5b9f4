/*
 * Packs each kind of ruler into one common RulerRecord, sends it through the relay and turns
 * arriving records back into handler calls. The four outgoing methods differ just in the kind and
 * the number of points they hand to SendRuler. Live messages and stored state both end in Apply,
 * so a ruler is checked and dispatched in the same way whichever path brought it.
 */
#include "collaboration/channels/NetworkedMeasurementsBehaviour.h"

namespace brindlow {

using engine::Vec3;
using Handler = IMeasurementActionHandler;

void NetworkedMeasurementsBehaviour::OnWake() {
  Channel::OnWake();
  ApplicationManager::Instance().SetMeasurementActionListener(this);
}

void NetworkedMeasurementsBehaviour::MeasurementPointToPoint(int instanceId, const std::string& meshA, Vec3 pointA,
                                                             const std::string& meshB, Vec3 pointB) {
  SendRuler({MeasurementAction::PointToPoint, instanceId, {{meshA, pointA}, {meshB, pointB}}});
}

void NetworkedMeasurementsBehaviour::MeasurementOffset(int instanceId, const std::string& meshA, Vec3 pointA,
                                                       const std::string& meshB, Vec3 pointB) {
  SendRuler({MeasurementAction::Offset, instanceId, {{meshA, pointA}, {meshB, pointB}}});
}

void NetworkedMeasurementsBehaviour::MeasurementPointToFloor(int instanceId, const std::string& mesh, Vec3 point) {
  SendRuler({MeasurementAction::PointToFloor, instanceId, {{mesh, point}}});
}

void NetworkedMeasurementsBehaviour::MeasurementPosition(int instanceId, const std::string& mesh, Vec3 point) {
  SendRuler({MeasurementAction::Position, instanceId, {{mesh, point}}});
}

void NetworkedMeasurementsBehaviour::SendRuler(const RulerRecord& ruler) {
  // The instance slot is sent as 0 and the ruler's own id travels as the number. That is why the
  // receiving method leaves its first parameter unnamed and takes the id from number.
  Send(&Relay::IntStringVector3StructArrayActionServerRpc, 0, ruler.kind, ruler.number, ruler.points);
}

// Receiving -------------------------------------------------------------------------------------------

void NetworkedMeasurementsBehaviour::PerformIntStringVector3StructArrayAction(
    int, int actionId, int number, const std::vector<StringVector3Struct>& points) {
  Deliver([this, ruler = RulerRecord{MeasurementAction{actionId}, number, points}] { Apply(ruler); });
}

engine::Task<> NetworkedMeasurementsBehaviour::LoadState(StateReader& reader) {
  while (!reader.IsAtEnd()) {
    Apply(reader.Read<RulerRecord>());
    // Waits a frame after each record, so a state with ten rulers is spread over ten waits instead
    // of being built at one go.
    co_await engine::NextFrame();
  }
}

void NetworkedMeasurementsBehaviour::Apply(const RulerRecord& ruler) const {
  // The one-point cases below read points[0] without a check of their own, so this test has to
  // stay in front of the switch.
  if (!ruler.IsValid()) return;
  switch (ruler.kind) {
    case MeasurementAction::PointToPoint:
      return Call(&Handler::MeasurementPointToPoint, ruler.number, ruler.points);
    case MeasurementAction::Offset:
      return Call(&Handler::MeasurementOffset, ruler.number, ruler.points);
    case MeasurementAction::PointToFloor:
      return Call(&Handler::MeasurementPointToFloor, ruler.number, ruler.points[0]);
    case MeasurementAction::Position:
      return Call(&Handler::MeasurementPosition, ruler.number, ruler.points[0]);
  }
}

}  // namespace brindlow
