/*
 * Builds tasks and steps from the document and fills in what it lacks, so that other code can
 * count on ids and on a first step.
 */
#include "guides/model/records/Task.h"

#include "engine/core/Log.h"
#include "guides/model/GuideSteps.h"

namespace brindlow::Data {

Step::Step(const GuideXML::Step& read)
    : Description_(read.Description),
      TetherPosition_(read.TetherPosition.Value),
      TaskID(read.TaskID),
      StepID(read.StepID.IsEmpty() ? engine::Guid::New() : read.StepID),
      alignment_(read.Alignment),
      isCritical_(read.IsCritical) {}

void Step::SetStepAlignment(const std::string& alignment) {
  // Parsing is only a check, as the text itself is kept. A name that doesn't parse leaves the
  // former alignment.
  if (engine::ParseEnum<StepAlignment>(alignment))
    alignment_ = alignment;
  else
    engine::Log::Warning("What are you trying to do?");
}

Task::Task(const GuideXML::Task& read)
    : Description_(read.Description), id_(read.TaskID), steps_(read.Steps.begin(), read.Steps.end()) {
  // The id has to be settled first, since it replaces whatever task id the steps were read with.
  if (id_.IsEmpty()) GenerateGuid();
  if (steps_.empty()) GenerateStepArray();
  for (Step& step : steps_) step.TaskID = id_;
}

void Task::GenerateStepArray() {
  GuideXML::Step only;
  only.Description = "Step 1";
  only.TaskID = id_;
  steps_.assign(1, Step(only));
}

}  // namespace brindlow::Data
