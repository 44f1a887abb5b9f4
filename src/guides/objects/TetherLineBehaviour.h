#pragma once

#include <array>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class LineRenderer;
}  // namespace engine

namespace brindlow {

class TetherSphere;

// The sagging line from the tether's sphere to its fixed point.
class TetherLineBehaviour : public engine::Component {
  RECORD(TetherLineBehaviour);

 public:
  // It leaves the sphere level, and reaches the fixed point from below.
  static std::array<engine::Vec3, 5> ControlPoints(engine::Vec3 sphere, engine::Vec3 tetherPoint);

  void DrawLine();

 protected:
  void OnBeforeRender() override { DrawLine(); }  // after the step panel has turned to the user

 private:
  engine::Ref<TetherSphere> tether_;
  engine::Ref<engine::SceneObject> tetherSphere_;
  engine::Ref<engine::LineRenderer> line_;
};

}  // namespace brindlow
