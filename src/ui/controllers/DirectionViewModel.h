#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

// Points to a target while that is out of view.
// In no scene yet.
class DirectionViewModel : public engine::Component {
  RECORD(DirectionViewModel);

 protected:
  void OnUpdate() override;

 private:
  float angle_ = 45;  // degrees from the middle of the view, beyond which the indicator shows
  engine::Ref<engine::SceneObject> indicator_, target_;
};

}  // namespace brindlow
