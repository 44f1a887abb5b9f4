/*
 * Writes the owning object's name to the log from the enable and disable callbacks, and keeps no
 * state.
 */
#include "shell/DebugState.h"

#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"

namespace brindlow {

COMPONENT(DebugState)

void DebugState::OnEnable() {
  engine::Log::Info("{} enabled", Owner().Name());
}

void DebugState::OnDisable() {
  engine::Log::Info("{} disabled", Owner().Name());
}

}  // namespace brindlow
