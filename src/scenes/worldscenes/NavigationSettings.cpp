/*
 * Takes the navigable space from the world bounds of the owner's box collider.
 */
#include "scenes/worldscenes/NavigationSettings.h"

#include "engine/data/Fields.h"

namespace brindlow {

COMPONENT(NavigationSettings)

engine::Bounds NavigationSettings::GetBounds() const {
  return Owner().Get<engine::BoxCollider>()->WorldBounds();
}

}  // namespace brindlow
