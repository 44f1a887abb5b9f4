#pragma once

#include <optional>

#include "engine/core/Event.h"
#include "engine/core/World.h"
#include "engine/data/Record.h"

namespace brindlow {

struct TeleportRequest {
  engine::Vec3 destinationPosition{0};  // the floor point under the head
  // See XrOrigin::PlaceUser.
  std::optional<engine::Quat> destinationRotation;
  engine::Ref<engine::Scene> scene;  // in which the destination was chosen
};

// Moves the rig as a teleport request says, in its next update.
class TeleportationProvider : public engine::Component {
  RECORD(TeleportationProvider);

 public:
  // Follows every request, also one that could not be carried out: the view stays black until then.
  engine::Event<> LocomotionEnded;

  void QueueTeleportRequest(const TeleportRequest& request);

 protected:
  void OnUpdate() override;
  void OnDisable() override;

 private:
  std::optional<TeleportRequest> request_;
};

}  // namespace brindlow
