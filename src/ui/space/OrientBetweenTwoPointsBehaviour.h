#pragma once

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

// Keeps its object midway between two others. It stays when scenes are loaded.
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
