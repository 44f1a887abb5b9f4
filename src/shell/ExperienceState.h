#pragma once

#include "shell/Property.h"

namespace brindlow {

// What kind of experience is open, for features below the ones that run it. Layout editing, guides and the viewer
// write it; each event is raised only when its value really changes. Main thread.
class ExperienceState {
 public:
  static ExperienceState& Instance();

  OBSERVED_PROPERTY(bool, IsLayoutOpen)  // the layout scene is there, also below a guide
  OBSERVED_PROPERTY(bool, IsTableTop)    // the layout is shrunk to a table top
  OBSERVED_PROPERTY(bool, IsGuideLoading)
  OBSERVED_PROPERTY(bool, IsGuideRunning)  // the guide scene is there
  OBSERVED_PROPERTY(bool, IsAuthorMode)    // of the running guide
};

}  // namespace brindlow
