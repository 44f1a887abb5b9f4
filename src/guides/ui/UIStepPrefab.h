#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Guid.h"
#include "engine/data/Record.h"

namespace engine {
class UiText;
}  // namespace engine

namespace brindlow {

// A step's row in the outline; a click goes to that step.
class UIStepPrefab : public engine::Component {
  RECORD(UIStepPrefab);

 public:
  void Initialise(engine::Guid stepId, int stepNumber);
  void UpdateStep();
  void StepIsFailed(bool failed);
  void GoToStep(engine::Guid stepId);

  // No caller yet.
  bool IsStepFailed() const;

 private:
  engine::Ref<engine::UiText> stepNumber_, stepDesc_;
  engine::Ref<engine::SceneObject> errorFlag_;
  engine::Guid stepId_;
  int number_ = 0;
};

}  // namespace brindlow
