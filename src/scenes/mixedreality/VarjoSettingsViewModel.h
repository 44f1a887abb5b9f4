#pragma once

#include <functional>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class CanvasGroup;
class UiText;
}  // namespace engine

namespace brindlow {

// The settings of the VarjoManager: the near view with its distance, and reflections.
class VarjoSettingsViewModel : public engine::Component {
  RECORD(VarjoSettingsViewModel);

 public:
  void ShowUI();
  void Show(std::function<void()> onCloseAction);  // as a panel by itself
  void OnCloseButtonPressed();

  void SetNearViewMode(bool isOn);
  void SetMixedRealityMode(bool isOn);
  void OnViewDistanceChanged(float metres);
  void SetRelections(bool isOn);

 private:
  engine::Ref<engine::CanvasGroup> mixedRealitySettings_, nearViewSettings_;
  engine::Ref<engine::UiText> distanceText_;
  std::vector<engine::Ref<engine::SceneObject>> uiToShow_;
  std::function<void()> onCloseAction_;
};

}  // namespace brindlow
