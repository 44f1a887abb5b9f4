#pragma once

#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

class AvatarEyeBeamBehaviour;

// Hides a figure, with its beams and the collider beside this component, while the user's head is in it.
// In no scene yet.
class HideWhenNearBehaviour : public engine::Component {
  RECORD(HideWhenNearBehaviour);

 protected:
  void OnUpdate() override;

 private:
  void SetHidden(bool isHidden);

  std::vector<engine::Ref<engine::SceneObject>> objectsToHide_;
  engine::Ref<AvatarEyeBeamBehaviour> eyeBeams_;
  engine::Ref<engine::SceneObject> centrePoint_;
  float offset_ = 0.4f;  // the distance at which it hides, at scale 1
  bool isHidden_ = false;
};

}  // namespace brindlow
