/*
 * Shows an active dot at full opacity and dims an inactive one to a configurable alpha, 0.3 by
 * default.
 */
#include "scenes/graphics/StateIndicatorGraphicHandler.h"

#include "engine/data/Fields.h"

using namespace engine;

namespace brindlow {

COMPONENT(StateIndicatorGraphicHandler, FIELD(canvasGroup_), FIELD(inactiveStateValue_))

void StateIndicatorGraphicHandler::SetState(bool isActive) {
  if (canvasGroup_) canvasGroup_->SetAlpha(isActive ? 1 : inactiveStateValue_);
}

}  // namespace brindlow
