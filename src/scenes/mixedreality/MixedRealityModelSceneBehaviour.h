#pragma once

#include "input/mixedreality/MixedRealitySceneBehaviour.h"

namespace brindlow {

class GridSceneryBehaviour;
class WorldSceneViewModel;

// For scenes with a model: also hides their surroundings in mixed reality, and allows the real room's planes to be
// shown.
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
