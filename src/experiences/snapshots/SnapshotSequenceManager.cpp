/*
 * Load reads the package in the background while a progress panel shows, then hands the data to
 * the player or shows the error. The navigation methods pass on to the player and return false
 * once it is gone.
 */
#include "experiences/snapshots/SnapshotSequenceManager.h"

#include "engine/data/Fields.h"
#include "experiences/snapshots/LoadSnapshotSequenceFile.h"
#include "experiences/snapshots/SnapshotSequenceViewModel.h"
#include "shell/ApplicationManager.h"
#include "ui/messages/ErrorPanelViewModel.h"
#include "ui/messages/ProgressPanelViewModel.h"
#include "web/ShowProgressOf.h"

namespace brindlow {

COMPONENT(SnapshotSequenceManager, FIELD(snapshotSeqVM_).Required(), FIELD(progressPanelVM_).Required(),
          FIELD(errorPanelVM_).Required())

void SnapshotSequenceManager::OnWake() {
  // The setting belongs to the application rather than to this scene, so it is put back on each
  // start.
  ApplicationManager::Instance().SetIsSnapshotTransparencyOff(false);
}

void SnapshotSequenceManager::OnStart() {
  StartRoutine(Load());
}

engine::Routine SnapshotSequenceManager::Load() {
  const auto reader = std::make_shared<LoadSnapshotSequenceFile>();
  const auto loader = std::make_shared<ExperienceFileLoaded>(reader, false);
  loader->LoadInBackground();
  const WorkInProgress work{.isComplete = [loader] { return loader->IsComplete(); },
                            .progress = &BackgroundLoad::Progress};
  co_await ShowProgressOf(work, progressPanelVM_.Get(), "Processing Snapshot Sequence Experience...");
  // The player may have been destroyed during the wait.
  if (!snapshotSeqVM_) co_return;
  // The background load fills the reader, so its data is taken only after the load has completed
  // without an error.
  if (!loader->IsError()) co_return snapshotSeqVM_->ShowView(loader->ZipFileNames().front(), reader->Snapshots());
  // The error panel may call this after the component has gone, hence the reference that is
  // tested.
  const auto destroyPlayer = [self = engine::Ref(this)] {
    if (self) self->DestroyPlayer();
  };
  errorPanelVM_->ShowError("Snapshot Sequence Experience", loader->Error(), destroyPlayer, false);
}

// The player has moved to the other floating panels, so it doesn't end with this scene by itself.
void SnapshotSequenceManager::DestroyPlayer() {
  // The reference is cleared before the panel is destroyed, so a second call, from OnDestroy after
  // the error panel's, does nothing.
  if (SnapshotSequenceViewModel* player = std::exchange(snapshotSeqVM_, nullptr)) player->DestroyPanel();
}

bool SnapshotSequenceManager::Home() {
  return snapshotSeqVM_ && snapshotSeqVM_->CommandHome();
}

bool SnapshotSequenceManager::Back() {
  return snapshotSeqVM_ && snapshotSeqVM_->CommandBack();
}

bool SnapshotSequenceManager::Next() {
  return snapshotSeqVM_ && snapshotSeqVM_->CommandNext();
}

}  // namespace brindlow
