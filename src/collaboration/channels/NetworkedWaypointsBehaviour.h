#pragma once

#include "collaboration/channels/FeatureChannel.h"
#include "scenes/waypoints/WaypointsActions.h"

namespace brindlow {

// Carries the list of waypoints as pieces of XML. The action id is the number of pieces.
class NetworkedWaypointsBehaviour : public FeatureChannel<IWaypointsActionListener, IWaypointsActionHandler> {
 public:
  NetworkedWaypointsBehaviour() : FeatureChannel(NetworkedActionType::Waypoints) {}

  void SetWaypointsXMLString(int total, int index, const std::string& piece) override;
  void NotifySave() override;

  void PerformIntStringAction(int modelRef, int total, int index, const std::string& piece) override;
  void PerformBoolAction(int modelRef, int actionId, bool) override;

 protected:
  void OnWake() override;
  engine::Task<> LoadState(StateReader& reader) override;
};

}  // namespace brindlow
