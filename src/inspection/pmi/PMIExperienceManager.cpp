/*
 * Carries the PMI of one model from file loading to display. Initialise must run first, since
 * loading reports to the preview row that it fetches from the panel. A background loader then
 * works with the reader while a routine shows progress on that row; at the end either the error
 * goes to the row or the reader's definitions go to the view model.
 */
#include "inspection/pmi/PMIExperienceManager.h"

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "inspection/pmi/LoadPMIFile.h"
#include "inspection/pmi/PMIInterfacePanel.h"
#include "inspection/pmi/PMIPreviewRow.h"
#include "inspection/pmi/PMIViewModel.h"
#include "shell/ExperienceState.h"
#include "ui/messages/ErrorPanelViewModel.h"
#include "ui/messages/ProgressPanelViewModel.h"
#include "web/BackgroundLoad.h"
#include "web/records/CADFile.h"
#include "web/ShowProgressOf.h"

namespace brindlow {

COMPONENT(PMIExperienceManager, FIELD(pmiViewModel_).Required())

void PMIExperienceManager::Initialise(PMIInterfacePanel& panel) {
  panel_ = &panel;
  // The panel makes the row in this call, so the lookup below must come after it.
  panel.AddPMIExperienceManager(*this);
  linkedPreviewRow_ = panel.GetPreviewRowForPMIExp(*this);
}

std::string PMIExperienceManager::ModelDisplayName() const {
  return cadFile_ ? cadFile_->Name : std::string();
}

void PMIExperienceManager::LoadPMIExperiences(engine::SceneObject& modelTransform, std::shared_ptr<CADFile> modelFile,
                                              std::vector<std::shared_ptr<Experience>> experiences) {
  modelRoot_ = &modelTransform;
  cadFile_ = std::move(modelFile);
  linkedPreviewRow_->UpdateTextElements();
  const auto reader = std::make_shared<LoadPMIFile>();
  const auto loader = std::make_shared<ExperienceFileLoaded>(reader, cadFile_->Id, std::move(experiences));
  loader->LoadInBackground();
  StartRoutine(WatchLoad(loader, reader));
}

engine::Routine PMIExperienceManager::WatchLoad(std::shared_ptr<ExperienceFileLoaded> loader,
                                                std::shared_ptr<LoadPMIFile> reader) {
  const WorkInProgress work{.isComplete = [loader] { return loader->IsComplete(); },
                            .progress = &BackgroundLoad::Progress,
                            .opensPanel = false};
  co_await ShowProgressOf(work, &linkedPreviewRow_->ProgressPanelVM(), "Processing PMI...");
  // The row may have gone during the wait, and the error panel used below with it.
  if (!linkedPreviewRow_) co_return;

  if (loader->IsError()) {
    linkedPreviewRow_->ErrorPanelVM().ShowError("PMI Load Error", loader->Error(), nullptr, false);
  } else if (modelRoot_) {
    // Makes the first definition current before OnPMISelected, which has the control page read it
    // from the view model.
    pmiViewModel_->ShowPMIView(reader->PMIDefinitions(), *modelRoot_);
    if (!ExperienceState::Instance().IsLayoutOpen()) panel_->OnPMISelected(*this);
  }
}

void PMIExperienceManager::DestroyExperience() {
  // The panel finds the row by this object's address and may log its name, so it is told while the
  // object still exists.
  if (panel_) panel_->RemovePMIExperienceManager(*this);
  Owner().SetActive(false);  // ends loading and building at once
  Owner().World().Destroy(&Owner());
}

}  // namespace brindlow
