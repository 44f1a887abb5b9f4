/*
 * Holds the one shared instance, made when Instance is first called.
 */
#include "shell/ExperienceState.h"

namespace brindlow {

ExperienceState& ExperienceState::Instance() {
  static ExperienceState instance;
  return instance;
}

}  // namespace brindlow
