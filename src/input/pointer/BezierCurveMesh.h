#pragma once

#include "engine/render/DynamicRenderable.h"
#include "input/pointer/BezierCurveData.h"

namespace brindlow {

// A tube of square section along one curve, whose points are world positions.
class BezierCurveMesh : public engine::DynamicRenderable {
  RECORD(BezierCurveMesh);

 public:
  // A ring of vertices every `segmentLength` along the curve, which must be more than 0. `granularity` is the number of
  // steps in which the curve is measured.
  void CreateMesh(const BezierCurveData& curve, float segmentLength, float granularity, float thickness);

 protected:
  void OnEnable() override;

 private:
  void AddRing(engine::Vec3 centre, engine::Quat rotation, float thickness);
};

}  // namespace brindlow
