#pragma once

#include "engine/ui/UiText.h"
#include "web/records/Checklists.h"

namespace brindlow {

// A saved checklist in the list, with the date of its last save.
class ChecklistInstanceRow : public engine::Component {
  RECORD(ChecklistInstanceRow);

 public:
  void SetLinkedDefinition(const ChecklistInstanceIdentifier& instance);
  void OnRowSelectButtonPressed();

 private:
  engine::Ref<engine::UiText> nameText_, dateInstantiatedText_;
  ChecklistInstanceIdentifier linkedInstanceIdentifier_;
};

}  // namespace brindlow
