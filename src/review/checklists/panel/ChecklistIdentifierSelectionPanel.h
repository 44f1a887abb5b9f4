#pragma once

#include "review/checklists/panel/ChecklistIdentifierRow.h"
#include "ui/lists/RowList.h"

namespace brindlow {

// The first page: the platform's templates, and the button for ad-hoc checklists.
class ChecklistIdentifierSelectionPanel : public engine::Component {
  RECORD(ChecklistIdentifierSelectionPanel);

 public:
  void DisplayChecklistIdentifiers(const std::vector<ChecklistIdentifier>& identifiers);
  void OnAdhocChecklistButtonPressed();

 private:
  engine::Ref<engine::SceneObject> rowParent_, noTemplatesMessageText_;
  std::shared_ptr<engine::Template> rowTemplate_;
  RowList<ChecklistIdentifierRow> instantiatedRows_;
};

}  // namespace brindlow
