#pragma once

#include "engine/ui/UiText.h"
#include "web/records/Checklists.h"

namespace brindlow {

// A template in the list of available checklists.
class ChecklistIdentifierRow : public engine::Component {
  RECORD(ChecklistIdentifierRow);

 public:
  void SetLinkedDefinition(const ChecklistIdentifier& identifier);
  void OnRowSelectButtonPressed();

 private:
  engine::Ref<engine::UiText> nameText_, descriptionText_;
  ChecklistIdentifier linkedIdentifier_;
};

}  // namespace brindlow
