/*
 * Destroys the listed objects on wake when the named environment variable holds no text.
 */
#include "shell/EnvVarBehaviour.h"

#include <cstdlib>

#include "engine/core/World.h"
#include "engine/data/Fields.h"

namespace brindlow {

COMPONENT(EnvVarBehaviour, FIELD(environmentVariable_), FIELD(objects_))

void EnvVarBehaviour::OnWake() {
  const char* value = std::getenv(environmentVariable_.c_str());
  // A variable set to an empty text counts as unset.
  if (value && *value) return;
  for (const auto& object : objects_)
    if (object) Owner().World().Destroy(object.Get());
}

}  // namespace brindlow
