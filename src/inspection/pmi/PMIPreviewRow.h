#pragma once

#include <memory>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class UiText;
}

namespace brindlow {

class ErrorPanelViewModel;
class PMIExperienceManager;
class PMIInterfacePanel;
class PMIVisibilityMark;
class ProgressPanelViewModel;
struct PMIDefinition;

// A model in the overview of the PMI panel. Its buttons wait until the PMI is loaded.
class PMIPreviewRow : public engine::Component {
  RECORD(PMIPreviewRow);

  void OnInstantiate(PMIExperienceManager& experience, PMIInterfacePanel& panel);
  void UpdateTextElements();
  ProgressPanelViewModel& ProgressPanelVM() const { return *blockingProgressPanel_; }
  ErrorPanelViewModel& ErrorPanelVM() const { return *blockingErrorPanel_; }

  void OnRowButtonPressed();
  void OnQuickPMITogglePressed();  // all dimensions on, or all off

 private:
  void PMIDefinitionChanged(std::shared_ptr<PMIDefinition> definition);

  engine::Ref<engine::UiText> pmiNameText_;
  engine::Ref<PMIVisibilityMark> quickToggle_;
  engine::Ref<engine::SceneObject> openIcon_;
  engine::Ref<ProgressPanelViewModel> blockingProgressPanel_;
  engine::Ref<ErrorPanelViewModel> blockingErrorPanel_;
  engine::Ref<PMIExperienceManager> linkedPMIExperience_;
  engine::Ref<PMIInterfacePanel> pmiInterfacePanel_;
  std::shared_ptr<PMIDefinition> currentPMIDefinition_;
};

}  // namespace brindlow
