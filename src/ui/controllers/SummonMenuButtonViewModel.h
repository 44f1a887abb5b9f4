#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class Toggle;
}

namespace brindlow {

// A toggle on a controller that shows the menu, for when both triggers grab.
class SummonMenuButtonViewModel : public engine::Component {
  RECORD(SummonMenuButtonViewModel);

 public:
  void SetButtonVisibility(bool isVisible);
  void SetToggleState(bool isOn);  // without showing or hiding the menu
  void OnSummonMenuToggleValueChanged(bool isOn);

 private:
  engine::Ref<engine::SceneObject> summonMenuToggleContainer_;
  engine::Ref<engine::Toggle> summonMenuToggle_;
};

}  // namespace brindlow
