#pragma once

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

// Places its object slightly in front of the parent, on the viewer's side, and turns it to the viewer.
class BaseLookAtCamera : public engine::Component {
  RECORD(BaseLookAtCamera);

 public:
  virtual float OffsetDistance() const { return offsetDistance_; }

 protected:
  void OnStart() override;
  void OnLateUpdate() override;

  float offsetDistance_ = 0.2f;  // metres; 0 leaves the position alone
  bool flipChildren_ = false;    // the forward axis points away from the viewer, as texts need it
  engine::Ref<engine::SceneObject> parent_;
  engine::Ref<engine::SceneObject> camera_;
};

// Faces the main camera, and keeps close to its parent while the pointer ray is on a panel.
class LookAtCamera : public BaseLookAtCamera {
  RECORD(LookAtCamera);

 public:
  float OffsetDistance() const override;

 protected:
  void OnStart() override;
};

}  // namespace brindlow
