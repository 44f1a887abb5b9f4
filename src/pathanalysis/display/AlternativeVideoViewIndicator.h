#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class Camera;
}

namespace brindlow {

// The marker of the camera that films a path's external view.
class AlternativeVideoViewIndicator : public engine::Component {
  RECORD(AlternativeVideoViewIndicator);

 public:
  engine::Camera* Camera() const { return camera_; }
  engine::SceneObject* CameraContainer() const { return cameraContainer_; }  // turned to aim it

 private:
  engine::Ref<engine::Camera> camera_;
  engine::Ref<engine::SceneObject> cameraContainer_;
};

}  // namespace brindlow
