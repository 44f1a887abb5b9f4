// Components that keep things readable and in their place while the user walks around.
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

class ScaleByDistanceToCamera : public engine::Component {
  RECORD(ScaleByDistanceToCamera);

 protected:
  void OnLateUpdate() override;  // once everything has its place

 private:
  float scaleWhenNear_ = 0.1f;
  float scaleWhenFar_ = 1;
  float nearDistance_ = 1;
  float farDistance_ = 10;
  bool ignoreParentScale_ = true;
};

// Holds its owner midway between two things. Survives the loading of scenes.
class OrientBetweenTwoPointsBehaviour : public engine::Component {
  RECORD(OrientBetweenTwoPointsBehaviour);

 public:
  void SetPoints(engine::SceneObject* pointA, engine::SceneObject* pointB, bool rotationEnabled);
  void Clear();

 protected:
  void OnWake() override;
  void OnUpdate() override;

 private:
  engine::Ref<engine::SceneObject> pointA_, pointB_;
  bool rotationEnabled_ = false;
};

}  // namespace brindlow
