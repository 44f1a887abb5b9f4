/*
 * Publishes this manager as the shared Instance, then runs the base initialisation.
 */
#include "ui/tooltips/TooltipManager.h"

#include "engine/data/Fields.h"

namespace brindlow {

COMPONENT(TooltipManager, BASE(BaseTooltipManager))

void TooltipManager::Initialise() {
  Instance = this;
  BaseTooltipManager::Initialise();
}

}  // namespace brindlow
