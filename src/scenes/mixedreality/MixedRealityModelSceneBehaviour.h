#pragma once

#include "input/mixedreality/MixedRealitySceneBehaviour.h"

namespace brindlow {

class GridSceneryBehaviour;
class WorldSceneViewModel;

// For scenes with a model: also tells the surroundings of mixed reality, and lets the real room's planes be shown.
class MixedRealityModelSceneBehaviour : public MixedRealitySceneBehaviour {
  RECORD(MixedRealityModelSceneBehaviour);

 protected:
  void OnMixedRealityModeChanged(bool isOn) override;
  void OnWake() override;
  void OnDestroy() override;

 private:
  engine::Ref<GridSceneryBehaviour> gridSceneryBehaviour_;
  engine::Ref<WorldSceneViewModel> worldSceneViewModel_;
};

}  // namespace brindlow
