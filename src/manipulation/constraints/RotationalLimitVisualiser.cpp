/*
 * Draws the range as two ghosts and an arc, then fades them over VISUALS_TIME. Each call to
 * VisualiseLimits first clears what an earlier one shows, then places the ghosts and the line and
 * starts the dimming routine. That routine and the setup share the same two material copies, so
 * changing their alpha fades everything at once. Ghosts are only hidden afterwards and are used
 * again while the object stays the same.
 */
#include "manipulation/constraints/RotationalLimitVisualiser.h"

#include "engine/core/Clock.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "model/ObjectDuplicator.h"
#include "shell/ColorExtensions.h"

namespace brindlow {

using engine::Material;
using engine::Vec3;

COMPONENT(RotationalLimitVisualiser, FIELD(lineRenderer_).Required(), FIELD(visualiserMaterials_),
          FIELD(lineMaterial_).Required())

namespace {

constexpr float kArcRadius = 0.05f;

// A point for each degree from the minimum up to the maximum. The arc runs through 0 if the maximum is smaller.
std::vector<Vec3> Arc(Vec3 centre, engine::Quat original, int axis, int min, int max) {
  // The columns are the object's original axes. The arc turns around the chosen one and starts
  // from the next: for y (1) that is z (2), for z it wraps to x.
  const engine::Mat3 axes = glm::mat3_cast(original);
  std::vector<Vec3> points;
  // From 30 to 90 gives 60 points, at 30 to 89. From 350 to 10 gives 360 - 340 = 20 points, at 350
  // to 369, which passes through 0.
  const int count = std::min(max >= min ? max - min : 360 - (min - max), 360);
  for (int i = 0; i < count; ++i)
    points.push_back(centre +
                     engine::AngleAxis(static_cast<float>(min + i), axes[axis]) * axes[(axis + 1) % 3] * kArcRadius);
  return points;
}

void SetAlpha(Material& material, float alpha) {
  material.SetMainColor(ColorExtensions::ModifyAlpha(material.MainColor(), alpha));
}

}  // namespace

void RotationalLimitVisualiser::VisualiseLimits(engine::SceneObject& object, const TransformConstraints& constraints,
                                                TransformConstraints::Axis axis) {
  if (!Owner().IsActiveInHierarchy()) return;
  ClearVisuals();
  const int index = TransformConstraints::Index(axis);
  // Fading changes the colour, so it works on copies and leaves the configured materials as they
  // are.
  const MaterialPtr ghostMaterial = Material::Copy(*visualiserMaterials_.at(index));
  const MaterialPtr lineMaterial = Material::Copy(*lineMaterial_);
  lineMaterial->SetMainColor(ghostMaterial->MainColor());
  SetAlpha(*lineMaterial, 1);

  // Ghosts are copies of one object, so they are of no use for another.
  if (std::exchange(duplicatedObject_, &object) != &object) DestroyGhosts();
  const TransformConstraints::Range range = constraints.LocalRange(axis);
  // The casts drop fractions: 45.7 is shown at 45.
  const int ends[] = {static_cast<int>(range.min), static_cast<int>(range.max)};
  for (size_t end = 0; end < ghosts_.size(); ++end) {
    engine::Ref<engine::SceneObject>& ghost = ghosts_[end];
    if (!ghost) ghost = ObjectDuplicator::DuplicateObject(object, false, ghostMaterial);
    if (!ghost) continue;
    ghost->SetActive(true);
    // A ghost that is used again still has the faded material of the last call.
    for (engine::Renderable* renderer : ghost->GetAllBelow<engine::Renderable>())
      renderer->SetSharedMaterial(ghostMaterial);
    ghost->SetPose(object.Position(), constraints.OriginalRotation() *
                                          engine::AngleAxis(static_cast<float>(ends[end]), engine::Mat3(1)[index]));
  }

  lineRenderer_->SetSharedMaterial(lineMaterial);
  lineRenderer_->SetPoints(Arc(object.Position(), constraints.OriginalRotation(), index, ends[0], ends[1]));
  lineRenderer_->SetEnabled(true);
  dimmingRoutine_ = StartRoutine(DimVisualsOverTime(ghostMaterial, lineMaterial));
}

engine::Routine RotationalLimitVisualiser::DimVisualsOverTime(MaterialPtr ghostMaterial, MaterialPtr lineMaterial) {
  const float ghostAlpha = ghostMaterial->MainColor().a;
  for (float seconds = 0; seconds < VISUALS_TIME; seconds += engine::Clock::Step()) {
    SetAlpha(*ghostMaterial, ghostAlpha * (1 - seconds / VISUALS_TIME));
    SetAlpha(*lineMaterial, 1 - seconds / VISUALS_TIME);
    co_await engine::NextFrame();
  }
  // The handle is emptied first because ClearVisuals stops it, and here that would be the routine
  // that is running.
  dimmingRoutine_ = {};
  ClearVisuals();
}

void RotationalLimitVisualiser::ClearVisuals() {
  dimmingRoutine_.Stop();
  for (const auto& ghost : ghosts_)
    if (ghost) ghost->SetActive(false);
  if (lineRenderer_) lineRenderer_->SetEnabled(false);
}

void RotationalLimitVisualiser::DestroyGhosts() {
  for (auto& ghost : ghosts_)
    if (ghost) engine::World::Get().Destroy(std::exchange(ghost, nullptr).Get());
}

}  // namespace brindlow
