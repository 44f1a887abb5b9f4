#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

class ErrorPanelViewModel;
class ProgressPanelViewModel;
class SnapshotSequenceViewModel;

// Runs the scene ExperienceSnapshots: reads the current experience's package and hands it to the player.
class SnapshotSequenceManager : public engine::Component {
  RECORD(SnapshotSequenceManager);

  // These tell whether the player moved.
  bool Home();
  bool Back();
  bool Next();

 protected:
  void OnWake() override;
  void OnStart() override;
  void OnDestroy() override { DestroyPlayer(); }

 private:
  engine::Routine Load();
  void DestroyPlayer();

  engine::Ref<SnapshotSequenceViewModel> snapshotSeqVM_;
  engine::Ref<ProgressPanelViewModel> progressPanelVM_;
  engine::Ref<ErrorPanelViewModel> errorPanelVM_;
};

}  // namespace brindlow
