#pragma once

#include "layoutmodel/paths/PathAnalysisDefinition.h"
#include "pathanalysis/ui/PathAnalysisDetailsRow.h"
#include "shell/Property.h"

namespace engine {
class UiText;
}  // namespace engine

namespace brindlow {

class PathAnalysisPlaybackDurationIndicator;

// One recording of a comparison.
class PathAnalysisDefinitionDetailsRow : public PathAnalysisDetailsRow {
  RECORD(PathAnalysisDefinitionDetailsRow);

 public:
  void SetLinkedInstance(std::shared_ptr<PathAnalysisDefinition> definition);
  const std::shared_ptr<PathAnalysisDefinition>& LinkedAnalysis() const { return linkedAnalysis_; }
  const engine::Color& CurrentColor() const { return currentColor_; }

  void OnShowHidePathDisplayButtonPressed() override;
  void UpdatePathDisplayColor(const engine::Color& colour) override;
  void UpdatePathVisibility();  // by this row and the overview's switches for avatars and lines
  void OnRowButtonPressed();    // shows the recording alone

  PROPERTY(engine::Ref<PathAnalysisPlaybackDurationIndicator>, LinkedDurationIndicator)

 private:
  engine::Ref<engine::UiText> instanceNameText_, objectCountText_, totalTimeText_;
  std::shared_ptr<PathAnalysisDefinition> linkedAnalysis_;
  engine::Color currentColor_;
};

}  // namespace brindlow
