/*
 * Shows one definition in two lists, by part and by view, of which the display mode shows one at a
 * time. LoadPMIDisplay clears the lists and starts a routine, which waits until the definition is
 * built, collects the entries for both lists and then completes the progress. Passing null empties
 * the page.
 */
#include "inspection/pmi/SinglePMIControlPanel.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "inspection/pmi/PMIElementList.h"
#include "inspection/pmi/PMIExperienceManager.h"
#include "inspection/pmi/PMIViewModel.h"
#include "ui/messages/ProgressPanelViewModel.h"

namespace brindlow {

COMPONENT(SinglePMIControlPanel, FIELD(pmiDisplay_).Required(), FIELD(viewsDisplay_).Required(),
          FIELD(pmiOnGraphic_).Required(), FIELD(viewsOnGraphic_).Required(), FIELD(backButton_).Required(),
          FIELD(progressPanel_).Required(), METHOD(DisplayPMIContent), METHOD(DisplayViewsContent))

void SinglePMIControlPanel::DisplayPMI(PMIExperienceManager& experience, bool isVisualization) {
  backButton_->SetActive(!isVisualization);
  LoadPMIDisplay(experience.PMIVM().CurrentPMIDefinition());
}

void SinglePMIControlPanel::LoadPMIDisplay(std::shared_ptr<PMIDefinition> definition) {
  // Selecting the same definition again keeps its lists, or lets a listing in progress go on.
  if (definition == currentPMIDefinition_) return;
  // The routine reads currentPMIDefinition_ after each wait, so it must stop before that is
  // replaced or becomes null.
  listing_.Stop();
  currentPMIDefinition_ = std::move(definition);
  pmiDisplay_->Clear();
  viewsDisplay_->Clear();
  ChangeDisplayMode(currentDisplayMode_);
  // Completes the progress, which a stopped listing may have left open.
  if (!currentPMIDefinition_) return progressPanel_->SetProgress(1);
  progressPanel_->ShowProgress("Loading PMI");
  listing_ = engine::StartRoutine(CreateUIElementsRoutine());  // goes on while the panel is minimised
}

// Checks once a frame, because entries collected earlier would lack elements that the builder
// hasn't linked yet.
engine::Routine SinglePMIControlPanel::CreateUIElementsRoutine() {
  while (!currentPMIDefinition_->DefinitionProcessed) co_await engine::NextFrame();
  co_await engine::NextFrame();  // the builder has used up this frame's slice
  engine::Log::Info("Generating PMI UI");
  std::vector<PMIListEntry> byPart, byView;
  currentPMIDefinition_->SetPMIElementRowRecursive(byPart, 0);
  currentPMIDefinition_->SetPMIViewElements(byView);
  // Both lists are filled whatever the mode, so ChangeDisplayMode only has to switch objects.
  pmiDisplay_->Show(currentPMIDefinition_, std::move(byPart));
  viewsDisplay_->Show(currentPMIDefinition_, std::move(byView));
  progressPanel_->SetProgress(1);
}

void SinglePMIControlPanel::ChangeDisplayMode(PMIDisplayMode mode) {
  currentDisplayMode_ = mode;
  pmiDisplay_->Owner().SetActive(mode == PMIDisplayMode::PMI);
  pmiOnGraphic_->SetActive(mode == PMIDisplayMode::PMI);
  viewsDisplay_->Owner().SetActive(mode == PMIDisplayMode::Views);
  viewsOnGraphic_->SetActive(mode == PMIDisplayMode::Views);
}

}  // namespace brindlow
