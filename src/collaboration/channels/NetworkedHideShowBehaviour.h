/*
 * Joins both directions of hiding and showing parts: the listener overrides take local calls,
 * PerformBoolStringAction takes an action that came in, and the handler given to SetActionHandler
 * is only bound there, so what it does to the parts lies outside this class.
 */
#pragma once

#include "collaboration/channels/FeatureChannel.h"
#include "inspection/hiding/HideShowActions.h"

namespace brindlow {

// Carries the hiding and showing of parts.
class NetworkedHideShowBehaviour : public FeatureChannel<IHideShowActionListener, IHideShowActionHandler> {
 public:
  NetworkedHideShowBehaviour() : FeatureChannel(NetworkedActionType::HideShow) {}

  void SetInstanceVisibility(int instanceId, bool visibility, const std::string& instanceName) override;
  void ShowAllInstances() override;

  void PerformBoolStringAction(int modelRef, int actionId, bool isShown, const std::string& path) override;
  void SetActionHandler(IHideShowActionHandler* handler) override { Bind(handler); }

 protected:
  void OnWake() override;
  engine::Task<> LoadState(StateReader& reader) override;
  void StateLoaded() override;
  void OnDestroy() override {}
};

}  // namespace brindlow
