#pragma once

#include <memory>

#include "engine/data/Record.h"
#include "layoutmodel/paths/PathAnalysisDefinition.h"
#include "ui/lists/RowList.h"

namespace engine {
class Toggle;
}  // namespace engine

namespace brindlow {

class ButtonBehaviour;
class PathAnalysisInstanceSelectionRow;

// The list of the layout's recordings. A row opens its recording; two modes, which exclude each other, delete
// recordings and tick those to compare.
class PathAnalysisInstanceSelection : public engine::Component {
  RECORD(PathAnalysisInstanceSelection);

 public:
  using Definition = std::shared_ptr<PathAnalysisDefinition>;
  static constexpr size_t MINIMUM_NUMBER_OF_PATHS_TO_SELECT = 1;
  static constexpr size_t MAXIMUM_NUMBER_OF_PATHS_TO_SELECT = 5;
  static constexpr const char* SELECT_INSTANCE_TITLE = "Select Instance";
  static constexpr const char* DELETE_INSTANCE_TITLE = "Delete Instance";
  static constexpr const char* COMPARE_INSTANCES_TITLE = "Select Instances to Compare";

  // Ends both modes; an internal refresh keeps delete mode.
  void DisplayInstanceSelection(const PathAnalysisDefinitionList& definitions, bool isInternalRefresh);
  void UpdateDeleteModeUI();  // only the presenter deletes
  bool InDeleteMode() const;
  bool InMultipleSelectMode() const;

  void OnDeleteModeToggleValueChanged(bool isOn);
  void OnMultipleSelectToggleValueChanged(bool isOn);
  void OnConfirmMultipleSelectButtonPressed() { DefinitionInstancesSelected(currentlySelectedPaths_); }

  // For the rows.
  void AddSelectedPath(const Definition& definition);
  void RemoveSelectedPath(const Definition& definition);
  void DefinitionInstancesSelected(PathAnalysisDefinitionList definitions);
  void DefinitionInstanceDeleteRequested(Definition definition);

 private:
  void UpdateMultipleSelectionValidityUI();

  engine::Ref<engine::SceneObject> rowParent_, noContentMessage_;
  std::shared_ptr<engine::Template> rowTemplate_;
  engine::Ref<engine::Toggle> deleteModeToggle_, multipleSelectModeToggle_;
  engine::Ref<ButtonBehaviour> confirmMultipleSelectButton_;
  RowList<PathAnalysisInstanceSelectionRow> instantiatedRows_;
  PathAnalysisDefinitionList currentlySelectedPaths_;  // in the order they were ticked
};

}  // namespace brindlow
