#pragma once

#include "engine/data/Guid.h"

namespace brindlow {

// Anything that looks different from step to step. It registers with StepTracker::StartMonitoring.
class IStepMonitor {
 public:
  virtual ~IStepMonitor() = default;
  virtual void LoadAStep(engine::Guid stepId) = 0;    // show yourself as on this step
  virtual void UnloadAStep(engine::Guid stepId) = 0;  // the step is being left: save and hide as needed
};

}  // namespace brindlow
