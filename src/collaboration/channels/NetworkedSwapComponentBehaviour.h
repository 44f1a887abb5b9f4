/*
 * Declares a channel that sends local component swaps and passes received ones to the action
 * handler. Swaps can arrive live or from stored state, and StateLoaded tells the handler when the
 * stored ones are done.
 */
#pragma once

#include "collaboration/channels/FeatureChannel.h"
#include "layout/alignment/SwapComponentActions.h"

namespace brindlow {

// Carries the swaps of layout components for their alternatives, and the saved configuration.
class NetworkedSwapComponentBehaviour
    : public FeatureChannel<ISwapComponentActionListener, ISwapComponentActionHandler> {
 public:
  NetworkedSwapComponentBehaviour() : FeatureChannel(NetworkedActionType::SwapComponent) {}

  void LoadAlternativeModel(int instanceID, int alternativeIndex, const std::string& alternativeGUID) override;
  void ResetToOriginal(int instanceID) override;
  void RemoveModel(int instanceID) override;
  // The total and the index go with each segment, because one message holds just a part of the
  // text.
  void SetConfigurationXMLString(int totalSegments, int segmentIndex,
                                 const std::string& configurationXMLString) override;

  void PerformIntStringAction(int instance, int actionId, int alternative, const std::string& text) override;
  void PerformBoolAction(int instance, int actionId, bool) override;
  void PerformIntIntStringAction(int modelRef, int actionId, int total, int index, const std::string& segment) override;

  // Lets outside code ask whether stored state is still being worked through.
  bool Processing() const { return IsProcessingState(); }

 protected:
  void OnWake() override;
  engine::Task<> LoadState(StateReader& reader) override;
  // Needs a handler to be set, since the pointer is not tested.
  void StateLoaded() override { actionHandler_->ProcessedLateJoinState(); }
};

}  // namespace brindlow
