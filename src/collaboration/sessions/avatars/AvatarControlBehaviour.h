#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

class InteractionMenuToggle;

// Lets a toggle of the menu show and hide all avatars. The choice is kept for later sessions.
class AvatarControlBehaviour : public engine::Component {
  RECORD(AvatarControlBehaviour);

 public:
  void ShowAvatars(bool areShown);
  void SetAvatarState(bool areShown);  // without keeping it

 protected:
  void OnEnable() override;
  void OnStart() override;

 private:
  engine::Ref<InteractionMenuToggle> avatarToggle_;
};

}  // namespace brindlow
