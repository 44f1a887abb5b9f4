#pragma once

#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class CanvasGroup;
class Toggle;
}  // namespace engine

namespace brindlow {

// The settings of the MetaDeviceManager: whether the real room's planes are shown.
class MetaSettingsViewModel : public engine::Component {
  RECORD(MetaSettingsViewModel);

 public:
  void ShowUI();
  void SetARPlaneMode(bool isOn);
  void SetMixedRealityUI(bool isOn);  // the settings are usable only in mixed reality

 protected:
  void OnWake() override;
  void OnEnable() override;

 private:
  engine::Ref<engine::CanvasGroup> mixedRealitySettings_;
  engine::Ref<engine::Toggle> arPlanesToggle_;
  std::vector<engine::Ref<engine::SceneObject>> uiToShow_;
};

}  // namespace brindlow
