#pragma once

#include "guides/objects/GuideShape.h"

namespace brindlow {

// An arrow that can bend to either side.
class ArrowShape : public GuideShape {
  RECORD(ArrowShape);

 public:
  void InitialiseFromData(const std::string& name, int shapeInstanceIndex) override;

  ArrowCurvature CurrentCurvature() const { return currentCurvature_; }
  void SetArrowCurvature(ArrowCurvature curvature) { SetArrowCurvature(static_cast<int>(curvature)); }
  void SetArrowCurvature(int blendState);  // as stored; one that names no curvature is only stored

 private:
  std::vector<engine::Ref<engine::SceneObject>> forms_;  // by curvature; one is shown
  ArrowCurvature currentCurvature_ = ArrowCurvature::Straight;
};

}  // namespace brindlow
