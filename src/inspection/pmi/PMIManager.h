#pragma once

#include <map>
#include <memory>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class Template;
}

namespace brindlow {

class CADFile;
class Experience;
class PMIExperienceManager;
class PMIInterfacePanel;

// Keeps track of the loaded models that have PMI, and offers the PMI panel while there are any.
class PMIManager : public engine::Component {
  RECORD(PMIManager);
  static constexpr int kMainModel = -1;  // the instance id outside layouts
  static inline engine::Ref<PMIManager> Instance;

  void Initialise();
  PMIInterfacePanel& InterfacePanel() const { return *pmiInterfacePanel_; }

  // Starts loading the model's experiences of the type "PMI". The first model after a clear opens the panel.
  void ManageNewPMIExperience(int instanceId, engine::SceneObject& modelTransform, std::shared_ptr<CADFile> modelFile,
                              std::vector<std::shared_ptr<Experience>> pmiExperiences);
  void RemoveTrackedPMIExperience(int instanceId);
  void RemoveTrackedPMIExperience(const PMIExperienceManager& experienceManager);
  void ClearPMIPanels();

 private:
  void SetPMIAvailable(bool isAvailable);
  void UpdatePMIPanelAvailablity();

  engine::Ref<PMIInterfacePanel> pmiInterfacePanel_;
  std::shared_ptr<engine::Template> experienceTemplate_;
  std::map<int, engine::Ref<PMIExperienceManager>> pmiExperienceManagers_;
  bool hasDoneFirstTimePopup_ = false;
  bool hasInitialised_ = false;
};

}  // namespace brindlow
