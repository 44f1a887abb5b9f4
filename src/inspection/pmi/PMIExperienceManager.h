#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

class CADFile;
class Experience;
class ExperienceFileLoaded;
class LoadPMIFile;
class PMIInterfacePanel;
class PMIPreviewRow;
class PMIViewModel;

// The PMI of one model instance: fetches its packages, reports on its row of the panel, and has them built.
class PMIExperienceManager : public engine::Component {
  RECORD(PMIExperienceManager);

  void Initialise(PMIInterfacePanel& panel);
  void LoadPMIExperiences(engine::SceneObject& modelTransform, std::shared_ptr<CADFile> modelFile,
                          std::vector<std::shared_ptr<Experience>> experiences);
  void DestroyExperience();  // with its row

  std::string ModelDisplayName() const;
  PMIViewModel& PMIVM() const { return *pmiViewModel_; }

 private:
  engine::Routine WatchLoad(std::shared_ptr<ExperienceFileLoaded> loader, std::shared_ptr<LoadPMIFile> reader);

  engine::Ref<PMIViewModel> pmiViewModel_;
  engine::Ref<PMIInterfacePanel> panel_;
  engine::Ref<PMIPreviewRow> linkedPreviewRow_;
  engine::Ref<engine::SceneObject> modelRoot_;
  std::shared_ptr<CADFile> cadFile_;
};

}  // namespace brindlow
