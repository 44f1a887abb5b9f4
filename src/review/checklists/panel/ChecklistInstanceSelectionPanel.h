#pragma once

#include "review/checklists/panel/ChecklistInstanceRow.h"
#include "ui/lists/RowList.h"

namespace brindlow {

// The page of the checklists that were saved in this session, of one template or ad hoc.
class ChecklistInstanceSelectionPanel : public engine::Component {
  RECORD(ChecklistInstanceSelectionPanel);

 public:
  void DisplayChecklistInstances(const std::vector<ChecklistInstanceIdentifier>& instances);

 private:
  engine::Ref<engine::SceneObject> rowParent_;
  std::shared_ptr<engine::Template> rowTemplate_;
  RowList<ChecklistInstanceRow> instantiatedRows_;
};

}  // namespace brindlow
