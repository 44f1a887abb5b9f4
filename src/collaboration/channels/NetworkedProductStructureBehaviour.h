/*
 * Declares a channel that listens to local outline changes and performs the received ones on the
 * action handler. The listener overrides send, the Perform overrides receive, and LoadState
 * followed by StateLoaded deals with stored state.
 */
#pragma once

#include "collaboration/channels/FeatureChannel.h"
#include "inspection/structure/ProductStructureActions.h"

namespace brindlow {

// Carries the outlines of parts and their colours.
class NetworkedProductStructureBehaviour
    : public FeatureChannel<IProductStructureActionListener, IProductStructureActionHandler> {
 public:
  NetworkedProductStructureBehaviour() : FeatureChannel(NetworkedActionType::ProductStructure) {}

  void SetOutlineState(int instanceId, const std::string& path, bool visibility) override;
  void SetOutlineColour(int instanceId, const std::string& path, engine::Color colour) override;
  void RemoveOutlineChanges(int instanceId) override;

  // The bool has no name because removal needs no value.
  void PerformBoolAction(int instance, int actionId, bool) override;
  void PerformBoolStringAction(int instance, int actionId, bool isOn, const std::string& path) override;
  void PerformAnyAction(int instance, int actionId, const std::vector<bool>&, const std::vector<int>&,
                        const std::vector<std::string>& strings, const std::vector<engine::Vec3>&) override;

 protected:
  void OnWake() override;
  engine::Task<> LoadState(StateReader& reader) override;
  // Tells the handler that the stored outlines have been replayed. It uses actionHandler_ without
  // a null test, so a handler must be set by then.
  void StateLoaded() override { actionHandler_->ProcessedLateJoinState(); }
};

}  // namespace brindlow
