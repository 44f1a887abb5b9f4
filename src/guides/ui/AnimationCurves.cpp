/*
 * Makes the first instance that wakes the shared source of curves, and requires each curve to be
 * set in the data.
 */
#include "guides/ui/AnimationCurves.h"

#include "engine/data/Fields.h"

using namespace engine;

namespace brindlow {

COMPONENT(AnimationCurves, FIELD(linear_).Required(), FIELD(linearFlat_).Required(), FIELD(log_).Required(),
          FIELD(reverseLog_).Required(), FIELD(exp_).Required(), FIELD(reverseExp_).Required(),
          FIELD(positiveQuadratic_).Required(), FIELD(flatPositiveQuadratic_).Required(),
          FIELD(negativeQuadratic_).Required(), FIELD(flatNegativeQuadratic_).Required())

void AnimationCurves::OnWake() {
  // A second instance that wakes later leaves the first in place, so callers keep getting the same
  // curves.
  if (!Instance) Instance = this;
}

}  // namespace brindlow
