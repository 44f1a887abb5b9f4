#pragma once

#include <memory>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "guides/model/IStepMonitor.h"

namespace engine {
class Button;
class Material;
}  // namespace engine

namespace brindlow {

// Hides the surroundings and all other objects while an animated model plays, behind a fade to black. The next step
// shows them again at the latest.
class AnimationSceneryManager : public engine::Component, public IStepMonitor {
  RECORD(AnimationSceneryManager);

 public:
  static inline engine::Ref<AnimationSceneryManager> Instance;

  bool IsHidingScenery() const { return isHidingScenery_; }  // also during the fade
  void SetHideSceneryStateOn(bool isOn);
  void OnAnimationPanelClosed() { SetHideSceneryStateOn(false); }

  void LoadAStep(engine::Guid) override {}
  void UnloadAStep(engine::Guid) override { ShowSceneryAtOnce(); }

 protected:
  void OnWake() override { Instance = this; }
  void OnStart() override;
  void OnDisable() override;

 private:
  engine::Routine FadeAndSwap();
  void ShowSceneryAtOnce();
  void HideScenery();
  void ShowScenery();
  void Hide(engine::SceneObject& object);

  engine::Ref<engine::Button> hideShowButton_;
  std::shared_ptr<engine::Material> alternativeSky_, defaultSky_;
  std::vector<engine::Ref<engine::SceneObject>> hiddenObjects_;   // those that were on
  std::vector<engine::Ref<engine::SceneObject>> undrawnObjects_;  // of the surroundings
  engine::Ref<engine::Scene> skyScene_;                           // whose sky is replaced; none while scenery shows
  engine::RoutineHandle fade_;
  bool isFadingOut_ = false;
  bool isHidingScenery_ = false;
};

}  // namespace brindlow
