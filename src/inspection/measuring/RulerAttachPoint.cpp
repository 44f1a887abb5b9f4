/*
 * Finds its ruler on waking, while it is still below it, and removes that ruler when the point is
 * destroyed.
 */
#include "inspection/measuring/RulerAttachPoint.h"

#include "engine/data/Fields.h"
#include "inspection/measuring/RulerLine.h"

namespace brindlow {

COMPONENT(RulerAttachPoint)

void RulerAttachPoint::OnWake() {
  ruler_ = Owner().GetInParents<RulerLine>();
}

void RulerAttachPoint::OnDestroy() {
  if (ruler_) ruler_->Remove();
}

}  // namespace brindlow
