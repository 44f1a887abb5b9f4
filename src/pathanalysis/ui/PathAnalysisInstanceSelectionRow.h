/*
 * Declares a list row that shares ownership of the recording linked to it and refers back to the
 * page it was given. Delete mode and multiple-select mode are separate flags, each with its own
 * setter.
 */
#pragma once

#include <memory>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class Toggle;
class UiText;
}  // namespace engine

namespace brindlow {

class PathAnalysisDefinition;
class PathAnalysisInstanceSelection;

// One recording in the list of the layout's recordings.
class PathAnalysisInstanceSelectionRow : public engine::Component {
  RECORD(PathAnalysisInstanceSelectionRow);

 public:
  void SetLinkedInstance(std::shared_ptr<PathAnalysisDefinition> definition, PathAnalysisInstanceSelection* page);
  void SetInDeleteMode(bool isOn);
  void SetInMultipleSelectMode(bool isOn);
  void UpdateVisuals();  // clears its tick
  void OnRowButtonPressed();
  void OnDeleteButtonPressed();

 private:
  void SetTicked(bool isTicked);

  engine::Ref<engine::UiText> instanceName_, objectCountText_, totalTimeText_;
  engine::Ref<engine::SceneObject> notSavedIndicatorGroup_, deleteButtonContainer_, rowOutline_;
  engine::Ref<engine::Toggle> isRowSelectedToggle_;
  // A new row starts in neither mode.
  bool inDeleteMode_ = false;
  bool inMultipleSelectMode_ = false;
  bool linkedDefinitionSavedToLayout_ = false;
  // Shared, so the recording stays alive for as long as this row links it, whatever other holders
  // do.
  std::shared_ptr<PathAnalysisDefinition> linkedAnalysis_;
  engine::Ref<PathAnalysisInstanceSelection> selectionPage_;
};

}  // namespace brindlow
