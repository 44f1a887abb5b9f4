/*
 * Gives other code the user's body collider through the static Instance, without a search.
 * Instance and the collider are both set when the marker wakes, so neither is usable earlier.
 */
#pragma once

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"

namespace engine {
class Collider;
}

namespace brindlow {

// Marks the collider of the user's body.
class PlayerCollider : public engine::Component {
  RECORD(PlayerCollider);

 public:
  static inline engine::Ref<PlayerCollider> Instance;
  engine::Collider* Collider() const { return collider_; }

 protected:
  void OnWake() override;

 private:
  engine::Ref<engine::Collider> collider_;
};

}  // namespace brindlow
