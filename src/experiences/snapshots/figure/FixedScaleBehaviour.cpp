/*
 * Keeps the world scale at scale_ when the parent's changes: 1 under a parent of 0.5 becomes a
 * local 2. A zero parent scale is skipped to avoid dividing by it.
 */
#include "experiences/snapshots/figure/FixedScaleBehaviour.h"

#include "engine/data/Fields.h"

namespace brindlow {

COMPONENT(FixedScaleBehaviour, FIELD(scale_))

void FixedScaleBehaviour::OnUpdate() {
  const float parentScale = Owner().Parent() ? Owner().Parent()->WorldScale().x : 1;
  if (std::exchange(previousScale_, parentScale) != parentScale && parentScale != 0)
    Owner().SetLocalScale(engine::Vec3(scale_ / parentScale));
}

}  // namespace brindlow
