#pragma once

#include <optional>

#include "engine/data/Record.h"
#include "input/mixedreality/SkyOverride.h"

namespace brindlow {

// Hides a scene's environment object and its sky while mixed reality is on. The camera is left alone; scenes with
// a MixedRealitySceneBehaviour don't need this one.
// In no scene yet.
class MixedRealityVisualisationBehaviour : public engine::Component {
  RECORD(MixedRealityVisualisationBehaviour);

 protected:
  void OnWake() override;
  void OnDestroy() override { sky_.reset(); }

 private:
  void OnMixedRealityModeChanged(bool isOn);

  engine::Ref<engine::SceneObject> environment_;
  std::optional<SkyOverride> sky_;
};

}  // namespace brindlow
