#pragma once

#include <utility>
#include <vector>

#include "protocol/INetworkedBehaviour.h"

namespace brindlow {

// The channel registry, as the relay sees it. `actionType` is a NetworkedActionType's number, or any other that a peer
// has sent.
class INetworkedActionManager {
 public:
  using States = std::vector<std::pair<int, engine::Bytes>>;  // by actionType, in the order of registration

  virtual ~INetworkedActionManager() = default;

  virtual void Initialise() = 0;
  virtual void ClearStates() = 0;
  virtual States GetStatesOfSession() = 0;
  virtual void PerformAction(int actionType, const INetworkedBehaviour::Action& action) = 0;
  virtual void SendStateAlert(int actionType, int numberSegments) = 0;
  virtual void SendChunk(int actionType, const engine::Bytes& chunk) = 0;
  virtual void SetState(int actionType, const engine::Bytes& state) = 0;
};

}  // namespace brindlow
