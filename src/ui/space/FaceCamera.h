#pragma once

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

// Turns its owner to the viewer, unless they are very near.
// In no scene yet.
class FaceCamera : public engine::Component {
  RECORD(FaceCamera);

 protected:
  void OnStart() override;
  void OnUpdate() override;
  virtual void ModifyLookDirection() {}

  engine::Ref<engine::SceneObject> camera_;
  engine::Vec3 lookDirection_{0};  // away from the viewer
};

using BaseFaceCamera = FaceCamera;

}  // namespace brindlow
