#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Layers.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class Collider;
}

namespace brindlow {

// Finds the object within a controller's reach that the user most likely means to grab.
class GrabControllerProximityHandler : public engine::Component {
  RECORD(GrabControllerProximityHandler);

 public:
  static constexpr int kOrder = -435;  // before the ray that reads it
  enum class CollisionRadiusCheckPercentage {
    Percent100,
    Percent90,
    Percent80,
    Percent70,
    Percent60,
    Percent50,
    Percent40,
    Percent30,
    Percent20,
    Percent10,
    None,
  };
  using Step = CollisionRadiusCheckPercentage;

  engine::Vec3 Origin() const { return origin_; }
  bool IsHit() const { return isHit_; }
  engine::SceneObject* HitTransform() const { return hitTransform_; }
  engine::Vec3 HitPosition() const { return hitPosition_; }
  float Distance() const { return distance_; }

  void SetProximityCheckState(bool isOn);           // the search and the object that shows its reach
  void SetProximityGrabVisibilityState(bool isOn);  // only that object

  engine::Collider* FindClosestCollider(Step step);
  float GetCollisionRadiusFromPercent(Step step) const;
  static Step GetNextPercentage(Step step, bool smaller);
  std::vector<engine::Collider*> GetHitColliders(float radius) const;
  engine::Collider* GetClosestColliderToOrigin(const std::vector<engine::Collider*>& colliders) const;

  // No caller yet.
  void SetOrigin(engine::Vec3 origin) { origin_ = origin; }

 protected:
  void OnWake() override;
  void OnUpdate() override;

 private:
  void SetVisualState();

  engine::LayerMask collisionLayerMask_;
  engine::Ref<engine::SceneObject> proximityVisuals_;
  std::vector<Step> checkedRadii_;
  float proximityCollisionSize_ = 0.1f;
  bool performProximityCollision_ = false;
  bool proximityVisualState_ = false;
  engine::Vec3 origin_{0}, hitPosition_{0};
  engine::Ref<engine::SceneObject> hitTransform_;
  float distance_ = 0;
  bool isHit_ = false;
};

}  // namespace brindlow
