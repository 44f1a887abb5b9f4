#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

struct AvatarData;

// The small avatar of a card, put together from parts. It turns and shifts its grandparent to follow the rotation of
// the object above that: the neck bends up to a limit, and the body leans by the rest.
class AvatarDisplayViewModel : public engine::Component {
  RECORD(AvatarDisplayViewModel);

 public:
  void ConfigureAvatar(const AvatarData& data);

 protected:
  void OnLateUpdate() override;

 private:
  engine::Ref<engine::SceneObject> neckJoint_, pivotPoint_;
  engine::Ref<engine::SceneObject> headHair_, headNoHair_, torso_, capNoHair_, capHair_, glasses_, headset_;
};

}  // namespace brindlow
