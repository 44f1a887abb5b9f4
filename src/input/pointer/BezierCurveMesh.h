#pragma once

#include "engine/render/Renderable.h"
#include "input/pointer/BezierCurveData.h"

namespace brindlow {

// The square tube that is drawn along one curve, whose points are places in the world.
class BezierCurveMesh : public engine::Renderable {
  RECORD(BezierCurveMesh);

 public:
  // A ring of corners each `segmentLength` along the curve, which must be more than 0. `granularity` is
  // the number of steps in which the curve is measured.
  void CreateMesh(const BezierCurveData& curve, float segmentLength, float granularity, float thickness);

 protected:
  void OnEnable() override;

 private:
  struct Arrays {
    std::vector<engine::Vertex> vertices;
    std::vector<uint32_t> indices;
  };
  void AddRing(engine::Vec3 centre, engine::Quat rotation, float thickness);

  std::shared_ptr<Arrays> arrays_;  // kept, so that a moving line takes no new memory
};

}  // namespace brindlow
