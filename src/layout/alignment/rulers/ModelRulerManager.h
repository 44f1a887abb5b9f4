#pragma once

#include "engine/core/SceneObject.h"
#include "inspection/measuring/IAutoDimensions.h"
#include "layout/alignment/AlignableSurfaceSide.h"

namespace brindlow {

class AlignableObject;
class AlignmentDistanceRuler;

// The six rulers of a model, which show how far each face is from the nearest snapping plane ahead of it. A ruler is
// made when it is first shown.
class ModelRulerManager : public engine::Component, public IAutoDimensions {
 public:
  using Rulers = std::array<engine::Ref<AlignmentDistanceRuler>, kSideCount>;

  // Metres at full scale.
  static constexpr float MinDistanceRulerDistance = 0.05f;
  static constexpr float MaxDistanceRulerDistance = 0.5f;

  void SetAlignableObjectReference(AlignableObject* object);
  void Initialize();  // once the model has its instance id, by which other users' dimensions find it

  // Highlights the plane. A ruler of length 0 is hidden.
  void UpdateRayPositions(int rayIndex, engine::Vec3 start, engine::Vec3 end,
                          engine::SceneObject* alignmentSurface) override;
  void DisableRuler(int rayIndex) override;  // and its plane's highlight
  void DisableRulers();
  void PollRays();  // measures all six faces once
  void RenderAlignmentSide(int index, bool state);
  const Rulers& GetAlignmentDistanceRulers() const { return rulers_; }

  // No caller yet.
  void EnableRulers() { PollRays(); }

 private:
  void ShowRuler(int index, engine::Vec3 start, engine::Vec3 end);
  void HideRuler(int index);
  void MeasureAgain();

  engine::Ref<AlignableObject> aligningObject_;
  Rulers rulers_;
  std::array<engine::Ref<engine::SceneObject>, kSideCount> alignmentSurfaces_;  // that each ruler hit last
  engine::Ref<engine::SceneObject> alignmentDistanceRulersHolder_;
  int instanceId_ = -1;
};

}  // namespace brindlow
