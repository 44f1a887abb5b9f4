/*
 * Switches a component on or off, telling the lifecycle only of real changes and after the flag is
 * set.
 */
#include "engine/core/Component.h"

#include "engine/core/WorldState.h"

namespace engine {

void Component::SetEnabled(bool enabled) {
  if (enabled_ == enabled) return;
  enabled_ = enabled;
  World::Get().state_->lifecycle.EnabledChanged(*this);
}

bool Component::IsActiveAndEnabled() const {
  return enabled_ && owner_->IsActiveInHierarchy();
}

}  // namespace engine
