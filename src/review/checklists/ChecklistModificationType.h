#pragma once

#include "engine/data/Record.h"

namespace brindlow {

// What has changed in a checklist. The values travel between the users of a session.
enum class ChecklistModificationType {
  ChecklistNameChanged,
  ChecklistSummaryChanged,
  ChecklistDescriptionChanged,
  ChecklistStepAdded,
  ChecklistStepRemoved,
  StepStatus,
  StepSummary,
  StepDescription,
  StepPinTransform,
  StepTextComment,
  StepLinkedSessionComment,
  StepLinkedPartsChanged,
};
ENUM_NAMES(ChecklistModificationType, ChecklistNameChanged, ChecklistSummaryChanged, ChecklistDescriptionChanged,
           ChecklistStepAdded, ChecklistStepRemoved, StepStatus, StepSummary, StepDescription, StepPinTransform,
           StepTextComment, StepLinkedSessionComment, StepLinkedPartsChanged)

}  // namespace brindlow
