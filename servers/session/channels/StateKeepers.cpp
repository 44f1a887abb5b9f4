#include "StateKeepers.h"

#include "protocol/BaseNetworkedBehaviour.h"

namespace brindlow::server {
namespace {

// Even an empty state must be sent: features queue their work until it has been replayed.
class EmptyStateKeeper : public BaseNetworkedBehaviour {
 public:
  std::optional<engine::Bytes> GetState() override { return engine::Bytes(); }
};

}  // namespace

const engine::ComponentClass* StateKeeperOf(NetworkedActionType channel) {
  using enum NetworkedActionType;
  switch (channel) {
    // TODO(collaboration/channels): give each of these a keeper of its own, in this folder.
    case Layout:
    case Animation:
    case Measurement:
    case HideShow:
    case Manipulation:
    case SwapMaterial:
    case Waypoints:
    case SwapComponent:
    case ProductStructure:
    case Undo:
      return &engine::ComponentClass::Of<EmptyStateKeeper>();
    case Snapshot:  // has no state
    case Visualization:
    case None:
      break;
  }
  return nullptr;
}

}  // namespace brindlow::server
