#pragma once

#include <limits>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class CanvasGroup;
class SphereCollider;
}  // namespace engine

namespace brindlow {

class PlayerCollider;

// Fades its canvas groups and objects out as the user walks into its sphere, a trigger volume.
// In no scene yet.
class ProximityFadeEffect : public engine::Component {
  RECORD(ProximityFadeEffect);

 public:
  float GetAlphaFromUserDistance();
  void SetObjectAlpha(float alpha);

 protected:
  void OnStart() override;
  void OnUpdate() override;
  void OnTriggerEnter(engine::Collider& other) override;
  void OnTriggerExit(engine::Collider& other) override;

 private:
  engine::SphereCollider* Sphere();

  float enableThreshold_ = 0.25f;  // metres: hidden within it
  std::vector<engine::Ref<engine::CanvasGroup>> canvasGroupsToManage_;
  std::vector<engine::Ref<engine::SceneObject>> objectsToManage_;
  engine::Ref<engine::SphereCollider> sphereCollider_;
  float distanceToUser_ = std::numeric_limits<float>::max();
  engine::Ref<PlayerCollider> playerCollider_;  // while in the sphere
  float shownAlpha_ = -1;
};

}  // namespace brindlow
