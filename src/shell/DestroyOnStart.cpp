/*
 * Asks the world to destroy the component's own object from OnStart.
 */
#include "shell/DestroyOnStart.h"

#include "engine/core/World.h"
#include "engine/data/Fields.h"

using namespace engine;

namespace brindlow {

COMPONENT(DestroyOnStart)

void DestroyOnStart::OnStart() {
  Owner().World().Destroy(&Owner());
}

}  // namespace brindlow
