#pragma once

#include <functional>
#include <optional>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "ui/ToolScope.h"

namespace brindlow {

// Scales an object while both grips are held, by the ratio in which the hands move apart.
class TransformScaler : public engine::Component {
  RECORD(TransformScaler);

 public:
  enum class ScalingMode { Off, Locked, ScaleX, ScaleY, ScaleZ };  // Locked keeps the proportions
  static inline engine::Ref<TransformScaler> Instance;

  // `onScaleEnd`, which may be empty, runs when a grip is let go, but not when scaling is switched off.
  void SetScalingModeOn(ScalingMode mode, engine::SceneObject* transformToScale, std::function<void()> onScaleEnd = {});
  void SetScalingModeOff();
  ScalingMode CurrentMode() const { return mode_; }
  bool ScalingModeOn() const { return mode_ != ScalingMode::Off; }

 protected:
  void OnWake() override { Instance = this; }
  void OnStart() override;
  void OnUpdate() override;
  void OnDestroy() override { SetScalingModeOff(); }

 private:
  struct Gesture {
    engine::Vec3 initialScale;
    float initialDistance;
  };
  void ScaleModel();

  ControllerTooltipsManager::Message transformScaleTooltipMessage_;
  ScalingMode mode_ = ScalingMode::Off;
  engine::Ref<engine::SceneObject> transformToScale_;
  std::function<void()> onScaleEnd_;
  std::optional<Gesture> gesture_;
  ToolScope hints_;
  bool pointerGripDown_ = false;
  bool menuGripDown_ = false;
};

}  // namespace brindlow
