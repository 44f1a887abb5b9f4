#pragma once

#include <optional>

#include "engine/core/Event.h"
#include "engine/render/Camera.h"
#include "input/mixedreality/SkyOverride.h"

namespace brindlow {

// Clears the main camera to transparent and removes the sky while mixed reality is on.
class MixedRealitySceneBehaviour : public engine::Component {
  RECORD(MixedRealitySceneBehaviour);

 public:
  engine::Event<> MixedRealityEnabled, MixedRealityDisabled;

 protected:
  virtual void OnMixedRealityModeChanged(bool isOn);
  void OnWake() override;
  void OnDestroy() override;

 private:
  void ClearBackground();
  void RestoreBackground();

  engine::Ref<engine::Camera> camera_;  // whose settings are saved; none while mixed reality is off
  engine::CameraBackground originalClearFlags_ = engine::CameraBackground::Sky;
  engine::Color originalBackground_;
  std::optional<SkyOverride> sky_;
  bool currentMixedRealityState_ = false;
};

}  // namespace brindlow
