#pragma once

#include <functional>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "ui/menu/IOverlayPage.h"

namespace engine {
class Toggle;
}

namespace brindlow {

class MetaSettingsViewModel;
class VarjoSettingsViewModel;

// The panel with the mixed-reality switch and the settings of the back-end in use: a page of the overlay menu,
// and of the start screen's settings.
class MixedRealitySettingsViewModel : public engine::Component, public IOverlayPage {
  RECORD(MixedRealitySettingsViewModel);

 public:
  void Show(std::function<void()> onCloseAction = {});
  void OnCloseButtonPressed();
  void SetMixedRealityMode(bool isOn);

  void OnOverlayMenuShown() override;

 protected:
  void OnWake() override;

 private:
  void ShowState(bool isOn);

  engine::Ref<engine::Toggle> mixedRealityToggle_;
  engine::Ref<VarjoSettingsViewModel> varjoSettingsViewModel_;
  engine::Ref<MetaSettingsViewModel> metaSettingsViewModel_;
  std::function<void()> onCloseAction_;
};

}  // namespace brindlow
