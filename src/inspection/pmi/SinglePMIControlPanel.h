#pragma once

#include <memory>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

class PMIElementList;
class PMIExperienceManager;
class ProgressPanelViewModel;
struct PMIDefinition;

// The page of the PMI panel for one model: its dimensions listed by part and type, or by view.
class SinglePMIControlPanel : public engine::Component {
  RECORD(SinglePMIControlPanel);
  enum class PMIDisplayMode { None, PMI, Views };

  void DisplayPMI(PMIExperienceManager& experience, bool isVisualization);
  // Lists the definition once it is built, in place of any that is listed or waited for. None empties the page.
  void LoadPMIDisplay(std::shared_ptr<PMIDefinition> definition);
  void ChangeDisplayMode(PMIDisplayMode mode);
  void DisplayPMIContent() { ChangeDisplayMode(PMIDisplayMode::PMI); }
  void DisplayViewsContent() { ChangeDisplayMode(PMIDisplayMode::Views); }

 private:
  engine::Routine CreateUIElementsRoutine();

  engine::Ref<PMIElementList> pmiDisplay_, viewsDisplay_;
  engine::Ref<engine::SceneObject> pmiOnGraphic_, viewsOnGraphic_, backButton_;
  engine::Ref<ProgressPanelViewModel> progressPanel_;
  std::shared_ptr<PMIDefinition> currentPMIDefinition_;
  engine::RoutineHandle listing_;
  PMIDisplayMode currentDisplayMode_ = PMIDisplayMode::Views;
};

}  // namespace brindlow
