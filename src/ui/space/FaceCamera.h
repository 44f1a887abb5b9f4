#pragma once

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

// Turns its owner to the viewer, unless they are very near.
class BaseFaceCamera : public engine::Component {
  RECORD(BaseFaceCamera);

 protected:
  void OnStart() override;
  void OnUpdate() override;
  virtual void ModifyLookDirection() {}

  engine::Ref<engine::SceneObject> camera_;
  engine::Vec3 lookDirection_{0};  // away from the viewer
};

class FaceCamera : public BaseFaceCamera {
  RECORD(FaceCamera);
};

}  // namespace brindlow
