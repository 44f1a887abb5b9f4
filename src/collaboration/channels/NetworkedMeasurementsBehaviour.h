/*
 * Joins the two directions of ruler traffic in one class: the listener overrides send what is
 * measured locally, while the Perform override and LoadState apply what arrives. Both directions
 * use RulerRecord, so a new kind of ruler needs a sending method here and a case in Apply.
 */
#pragma once

#include "collaboration/channels/FeatureChannel.h"
#include "inspection/measuring/MeasurementActions.h"
#include "protocol/records/StateRecords.h"

namespace brindlow {

// Carries rulers.
class NetworkedMeasurementsBehaviour : public FeatureChannel<IMeasurementActionListener, IMeasurementActionHandler> {
 public:
  NetworkedMeasurementsBehaviour() : FeatureChannel(NetworkedActionType::Measurement) {}

  void MeasurementPointToPoint(int instanceId, const std::string& meshA, engine::Vec3 pointA, const std::string& meshB,
                               engine::Vec3 pointB) override;
  void MeasurementOffset(int instanceId, const std::string& meshA, engine::Vec3 pointA, const std::string& meshB,
                         engine::Vec3 pointB) override;
  void MeasurementPointToFloor(int instanceId, const std::string& mesh, engine::Vec3 point) override;
  void MeasurementPosition(int instanceId, const std::string& mesh, engine::Vec3 point) override;

  // modelRef is ignored; number carries the id of the ruler.
  void PerformIntStringVector3StructArrayAction(int modelRef, int actionId, int number,
                                                const std::vector<StringVector3Struct>& points) override;
  void SetActiveState(bool) override {}  // rulers outlast a change of presenter

 protected:
  void OnWake() override;
  engine::Task<> LoadState(StateReader& reader) override;

 private:
  void SendRuler(const RulerRecord& ruler);
  // Drops an invalid record silently. It is const because it drives the handler and changes
  // nothing in this object.
  void Apply(const RulerRecord& ruler) const;
};

}  // namespace brindlow
