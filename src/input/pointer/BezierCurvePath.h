#pragma once

#include <memory>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "input/ControllerInputType.h"
#include "input/pointer/BezierCurveData.h"

namespace engine {
class Material;
}

namespace brindlow {

class BezierCurveMesh;
class GestureManager;

// A pointer's line: a thin tube that leaves the controller straight and bends to where the ray ends. Its points are
// world positions, so its object must be at the world's origin.
class BezierCurvePath : public engine::Component {
  RECORD(BezierCurvePath);

 public:
  void SetAttachedControllerPriority(ControllerPriority priority) { attachedControllerPriority_ = priority; }

  void InstantiatePath();
  void RecalculateCurve(engine::Vec3 start, engine::Vec3 forward, engine::Vec3 end);  // hidden when it has no length
  void CreateMesh();
  void SetPointerVisibility(bool isVisible);
  void SetPointerMat(std::shared_ptr<engine::Material> material);
  void SetUseTransparentMaterial(bool isTransparent);

  const BezierCurveData& Curve(int index) const { return curveDatas_[index]; }
  float GetPathThicknessForControllerCurve(ControllerPriority priority) const;

  // No caller yet.
  ControllerPriority AttachedControllerPriority() const { return attachedControllerPriority_; }

 protected:
  void OnWake() override;

 private:
  void GestureManagerTriggerUpdate(bool isPressed, ControllerPriority priority);
  void ShowCurves();
  void MatchTransparentMaterial();

  engine::Ref<GestureManager> gestureManager_;
  float pointB_ = 0.2f;  // where the control points lie, as fractions of the distance from start to end
  float pointC_ = 0.4f;
  std::vector<BezierCurveData> curveDatas_;
  std::vector<engine::Ref<BezierCurveMesh>> curveMeshes_;
  float curveGranularity_ = 90;
  float curveSegmentLength_ = 2.5f;
  int segmentCount_ = 10;
  std::shared_ptr<engine::Material> material_, transparentMaterial_;
  bool useTransparentMaterial_ = false;
  bool isVisible_ = true;
  bool hasLength_ = true;
  ControllerPriority attachedControllerPriority_ = ControllerPriority::Primary;
  float defaultCubeThickness_ = 0.002f;  // metres
  float primaryControllerCurrentCubeThickness_ = 0.002f;
  float secondaryControllerCurrentCubeThickness_ = 0.002f;
};

}  // namespace brindlow
