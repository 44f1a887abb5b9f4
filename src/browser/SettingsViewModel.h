#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "start/BootFilesManager.h"
#include "start/ISettingsPanel.h"

namespace engine {
class CanvasGroup;
class Toggle;
class UiText;
}  // namespace engine

namespace brindlow {

class LibraryCreditsPanel;
class ManageCachePanel;
class MixedRealitySettingsViewModel;

// The user's settings. Pointer smoothing takes effect at once, the others with Apply; cancelling puts all back.
class SettingsViewModel : public engine::Component, public ISettingsPanel {
  RECORD(SettingsViewModel);

 public:
  void Show() override;

  // The controls:
  void Apply();
  void OnCancelButtonPressed();
  void OnPointerSmoothingSettingChanged(bool isOn);
  void OnConfigFileOverrideToggleChanged(bool isOn);
  void OnManageCacheButtonPressed();
  void OnDisplayCreditsButtonPressed();
  void OnMixedRealitySettingsButtonPressed();
  void OnGraphicsSettingsButtonPressed();
  void UpdateCacheSettings();  // how much is cached

 private:
  void SetUIElements();
  ClientConfigurationFileData GetCurrentSettingsConfigurationData() const;
  int SmoothingLevel() const;

  engine::Ref<engine::Toggle> doubleSidedRenderingToggle_, transitionModeToggle_, controllerTooltipsToggle_,
      configFileOverrideToggle_;
  std::vector<engine::Ref<engine::Toggle>> pointerSmoothingToggles_;  // off, low, medium, high
  engine::Ref<engine::CanvasGroup> contentPanelCanvasGroup_;          // what the configuration file may impose
  engine::Ref<engine::UiText> cacheText_;
  engine::Ref<ManageCachePanel> manageCachePanel_;
  engine::Ref<LibraryCreditsPanel> creditsPanel_;
  engine::Ref<MixedRealitySettingsViewModel> mixedRealitySettings_;
  engine::Ref<engine::SceneObject> graphicsSettingsPanel_;

  ClientConfigurationFileData initialSettingsValues_, previousSettingsValues_;
  int originalPointerSmoothingIndex_ = 0;
};

}  // namespace brindlow
