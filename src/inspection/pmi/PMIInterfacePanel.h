/*
 * Declares the panel that lists experiences and opens one of them for control. The interface
 * state, the selected experience and the map of rows are shared by the methods for adding,
 * removing and selecting, which keep the three in step.
 */
#pragma once

#include <map>

#include "ui/panels/BasePanelBehaviour.h"

namespace engine {
class Template;
class UiText;
}  // namespace engine

namespace brindlow {

class PMIExperienceManager;
class PMIPreviewRow;
class SinglePMIControlPanel;

// The PMI panel: an overview with a row for each model that has PMI, or the control page of one of them.
class PMIInterfacePanel : public BasePanelBehaviour {
  RECORD(PMIInterfacePanel);
  enum class InterfaceState { Overview, SinglePMIControl, NoPMIs };

  void Initialise();
  InterfaceState CurrentInterfaceState() const { return currentInterfaceState_; }

  void AddPMIExperienceManager(PMIExperienceManager& experience);
  void RemovePMIExperienceManager(PMIExperienceManager& experience);
  // Null when the experience has no row.
  PMIPreviewRow* GetPreviewRowForPMIExp(const PMIExperienceManager& experience) const;
  void OnPMISelected(PMIExperienceManager& experience);
  // Leaves currentPMI_ as it is, so removing that experience later still clears the control page.
  void OnBackButtonPressed() { SetInterfaceState(InterfaceState::Overview); }

 private:
  void SetInterfaceState(InterfaceState state);

  engine::Ref<engine::UiText> titleText_;
  engine::Ref<engine::SceneObject> pmiOverviewPanel_, pmiPreviewRowParent_;
  std::shared_ptr<engine::Template> rowTemplate_;
  engine::Ref<SinglePMIControlPanel> singlePMIControlPanel_;
  engine::Ref<PMIExperienceManager> currentPMI_;
  InterfaceState currentInterfaceState_ = InterfaceState::NoPMIs;
  // Keyed by address, so an experience has to be removed before it is destroyed.
  std::map<const PMIExperienceManager*, engine::Ref<PMIPreviewRow>> instantiatedPreviewRows_;
};

}  // namespace brindlow
