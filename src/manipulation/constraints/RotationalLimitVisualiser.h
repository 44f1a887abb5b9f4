#pragma once

#include <array>

#include "engine/core/Routine.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/Material.h"
#include "layoutmodel/constraints/TransformConstraints.h"

namespace brindlow {

// Shows an axis's rotation range: a ghost of the object at each end and an arc between them, which fade out.
class RotationalLimitVisualiser : public engine::Component {
  RECORD(RotationalLimitVisualiser);

 public:
  static constexpr float VISUALS_TIME = 2;  // seconds

  void VisualiseLimits(engine::SceneObject& object, const TransformConstraints& constraints,
                       TransformConstraints::Axis axis);
  void ClearVisuals();

 protected:
  void OnDisable() override { ClearVisuals(); }
  void OnDestroy() override { DestroyGhosts(); }

 private:
  using MaterialPtr = std::shared_ptr<engine::Material>;

  void DestroyGhosts();
  engine::Routine DimVisualsOverTime(MaterialPtr ghostMaterial, MaterialPtr lineMaterial);

  engine::Ref<engine::LineRenderer> lineRenderer_;
  std::vector<MaterialPtr> visualiserMaterials_;  // of x, y and z; the line takes their colours
  MaterialPtr lineMaterial_;

  engine::Ref<engine::SceneObject> duplicatedObject_;
  std::array<engine::Ref<engine::SceneObject>, 2> ghosts_;  // at the minimum and the maximum
  engine::RoutineHandle dimmingRoutine_;
};

}  // namespace brindlow
