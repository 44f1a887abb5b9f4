#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "input/pointer/TooltipTimer.h"

namespace engine {
class RectTransform;
class UiText;
}  // namespace engine

namespace brindlow {

// A tooltip beside an element of a menu. It appears after a short delay and disappears by itself.
// In no scene yet.
class MenuTipViewModel : public engine::Component {
  RECORD(MenuTipViewModel);

 public:
  void ShowTooltip(const std::string& title, const std::string& description, const engine::RectTransform* owner);
  void HideTooltip();

 protected:
  void OnUpdate() override;
  void OnDisable() override;

 private:
  engine::Ref<engine::SceneObject> toolTipRoot_;
  engine::Ref<engine::UiText> titleText_, descriptionText_;
  float tooltipDelayTime_ = 1;
  float tooltipShowTime_ = 5;
  TooltipTimer timer_;
};

}  // namespace brindlow
