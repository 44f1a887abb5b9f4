#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class Camera;
}

namespace brindlow {

// The figure that replays a head path. Its origin is between the eyes; its body stays upright.
class UserPathGhostVisuals : public engine::Component {
  RECORD(UserPathGhostVisuals);

 public:
  engine::Camera* HeadCamera() const { return headCamera_; }  // films the head view of a playback

 protected:
  void OnLateUpdate() override;

 private:
  engine::Ref<engine::Camera> headCamera_;
  engine::Ref<engine::SceneObject> body_;
};

}  // namespace brindlow
