#pragma once

#include <optional>

#include "engine/core/Layers.h"
#include "engine/core/SceneObject.h"

namespace brindlow {

// Finds the surface below a box that is being carried, and computes how the box would stand on it. All in world space.
class DropToSurface {
 public:
  static constexpr float MaxSnapDistance = 2;
  static constexpr float MinSnapDistance = 0.2f;
  static constexpr float SnapPercent = 0.25f;  // of the box's diagonal

  struct Box {
    engine::Vec3 centre{0};
    engine::Quat rotation = engine::kNoRotation;
    engine::Vec3 size{1};

    static Box Of(const engine::SceneObject& unitCube);
  };
  struct Surface {
    engine::Vec3 point{0};
    engine::Vec3 up = engine::kUp;
  };

  // `carried` and the objects below it don't count as surfaces. `viewScale` is 0.1 on the table top.
  DropToSurface(engine::LayerMask surfaces, engine::SceneObject* carried, float viewScale = 1)
      : surfaces_(surfaces), carried_(carried), viewScale_(viewScale) {}

  // The first surface below `origin`. None if the y component of its normal is `leastUpwards` or less.
  std::optional<Surface> CastDown(engine::Vec3 origin, float length, float leastUpwards = 0.707f) const;
  bool IsOnSurface(const Box& box) const;
  // Below the box's centre and within snapping distance of its underside; none when steeper than 45 degrees.
  std::optional<Surface> FindSurface(const Box& box) const;

  // The smallest turn that lays one of the box's faces flat on the surface.
  static engine::Quat TurnOnto(const Box& box, const Surface& surface);
  // The position of the box's centre at which the box, in its present rotation, touches the surface.
  static engine::Vec3 CentreOn(const Box& box, const Surface& surface);
  // Lays a level square of size 1 where the box would stand, and shows it.
  static void ShowIndicator(engine::SceneObject& indicator, const Box& box, const Surface& surface);

 private:
  engine::LayerMask surfaces_;
  engine::Ref<engine::SceneObject> carried_;
  float viewScale_;
};

}  // namespace brindlow
