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
  static constexpr float kLeastUpwards = 0.707f;
  static constexpr float surfaceCheckTolerance = 0.005f;  // how far a box that stands on a surface may be from it
  static constexpr float smallPositionOffset = 0.001f;    // of the indicator

  struct Box {
    engine::Vec3 centre{0};
    engine::Quat rotation = engine::kNoRotation;
    engine::Vec3 size{1};

    static Box Of(const engine::SceneObject& unitCube);
    float LowestHeight() const;  // of its corners
  };
  struct Surface {
    engine::Vec3 point{0};
    engine::Vec3 up = engine::kUp;
  };

  // `carried` and the objects below it don't count as surfaces. `viewScale` is 0.1 on the table top.
  DropToSurface(engine::LayerMask surfaces, engine::SceneObject* carried, float viewScale = 1)
      : surfaces_(surfaces), carried_(carried), viewScale_(viewScale) {}

  // The first surface below `origin`. None if the y component of its normal is `leastUpwards` or less.
  std::optional<Surface> CastDown(engine::Vec3 origin, float length, float leastUpwards = kLeastUpwards) const;
  std::optional<float> LevelFloorUnder(const Box& box) const;  // the height of the floor that the box stands on
  // These look below the box's centre. They also find a surface that the underside has sunk into by up to 20 cm.
  std::optional<Surface> FindFloor(const Box& box) const;  // however deep
  // Within snapping distance, else one that the lower half of the box has sunk into, or a layout's lowest floor if the
  // box is below that. None steeper than 45 degrees.
  std::optional<Surface> FindSurface(const Box& box) const;

  // Where things stand beside a layout's scenery: the height of the room's floor, on the table top to scale.
  static float GroundLevel();
  static bool IsBelowTableTop(engine::Vec3 point);  // as the room's floor is; false at full size
  // The smallest turn that lays one of the box's faces flat on the surface.
  static engine::Quat TurnOnto(const Box& box, const Surface& surface);
  // The position of the box's centre at which the box, in its present rotation, touches the surface.
  static engine::Vec3 CentreOn(const Box& box, const Surface& surface);
  // Lays a level square of size 1 where the box would stand, and shows it.
  static void ShowIndicator(engine::SceneObject& indicator, const Box& box, const Surface& surface);

 private:
  std::optional<Surface> TableTopUnder(engine::Vec3 origin, float length) const;
  std::optional<Surface> CastFromWithin(const Box& box, float depth, float leastUpwards) const;

  engine::LayerMask surfaces_;
  engine::Ref<engine::SceneObject> carried_;
  float viewScale_;
};

}  // namespace brindlow
