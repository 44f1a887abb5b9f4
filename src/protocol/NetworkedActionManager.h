#pragma once

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "protocol/INetworkedActionManager.h"
#include "protocol/NetworkedActionType.h"

namespace brindlow {

// The channel registry, on the relay's scene object: adds a controller for each channel and passes it the channel's
// actions and states.
class NetworkedActionManager : public engine::Component, public INetworkedActionManager {
 public:
  void Initialise() override;  // a second call does nothing
  INetworkedBehaviour* GetController(NetworkedActionType actionType) const;
  void SetActiveState(bool isActive);

  void ClearStates() override;
  States GetStatesOfSession() override;
  void PerformAction(int actionType, const INetworkedBehaviour::Action& action) override;
  void SendStateAlert(int actionType, int numberSegments) override;
  void SendChunk(int actionType, const engine::Bytes& chunk) override;
  void SetState(int actionType, const engine::Bytes& state) override;

 private:
  struct Entry {
    NetworkedActionType type;
    std::string_view name;
    engine::Ref<INetworkedBehaviour> controller;
  };
  std::vector<Entry> networkedControllers_;
};

}  // namespace brindlow
