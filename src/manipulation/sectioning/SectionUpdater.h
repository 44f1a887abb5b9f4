#pragma once

#include <optional>

#include "engine/core/Component.h"
#include "engine/data/Record.h"
#include "engine/math/Types.h"

namespace brindlow {

// A section plane or sphere that cuts while its object is active. The plane keeps what lies ahead of it, the sphere
// what lies inside.
class SectionUpdater : public engine::Component {
  RECORD(SectionUpdater);

 public:
  enum class Type { Plane, Sphere, None };

  void IncreaseSphereSize() { SetSphereRadius(sphereRadius_ + kRadiusStep); }
  void DecreaseSphereSize() { SetSphereRadius(sphereRadius_ - kRadiusStep); }

  // No caller yet.
  float SphereRadius() const { return sphereRadius_; }

 protected:
  void OnEnable() override;
  void OnBeforeRender() override;
  void OnDisable() override;

 private:
  static constexpr float kRadiusStep = 0.01f;

  void SetSphereRadius(float metres);

  engine::Ref<engine::SceneObject> plane_;  // whose pose counts; none: the component's own object
  engine::Ref<engine::SceneObject> shell_;  // a sphere of diameter 1 that shows the radius
  Type sectionerType_ = Type::None;
  float sphereRadius_ = 0.5f;
  std::optional<engine::Pose> sentPose_;
};
ENUM_NAMES(SectionUpdater::Type, Plane, Sphere, None)

}  // namespace brindlow
