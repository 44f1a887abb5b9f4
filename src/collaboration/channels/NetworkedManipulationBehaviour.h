/*
 * Gives each of the four actions a sending method and a matching Perform override, paired by
 * payload type. A user who joins late gets the same result from LoadState, which calls the
 * handler's methods directly with the stored box and planes.
 */
#pragma once

#include "collaboration/channels/FeatureChannel.h"
#include "manipulation/ManipulationActions.h"

namespace brindlow {

// Carries the manipulation box and its section planes. The kind of payload alone tells the actions apart.
class NetworkedManipulationBehaviour : public FeatureChannel<IManipulationActionListener, IManipulationActionHandler> {
 public:
  NetworkedManipulationBehaviour() : FeatureChannel(NetworkedActionType::Manipulation) {}

  void ClearManipulationBox() override;
  void EncapsulateModels(int index, bool grouped) override;
  void PositionSectioningPlane(int planeIndex, engine::Vec3 position) override;
  void UpdateManipulationBoxTransform(const std::vector<engine::Vec3>& vectors) override;

  // The unnamed flag carries no information; the arrival of a bool message is itself the order to
  // clear.
  void PerformBoolAction(int modelRef, int actionId, bool) override;
  void PerformIntBoolAction(int modelRef, int actionId, int index, bool grouped) override;
  void PerformIntVectorAction(int modelRef, int actionId, int plane, engine::Vec3 position) override;
  void PerformIntVectorArrayAction(int modelRef, int actionId, int, const std::vector<engine::Vec3>& vectors) override;

 protected:
  void OnWake() override;
  engine::Task<> LoadState(StateReader& reader) override;
};

}  // namespace brindlow
