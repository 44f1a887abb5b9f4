#pragma once

#include <optional>
#include <span>

#include "engine/core/Component.h"
#include "engine/core/Layers.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"
#include "engine/physics/Physics.h"

namespace brindlow {

class KelvaneControllerHandler;
class KelvaneXRController;
class SmoothPointerHandler;
class WorldCursor;

// What a ray hits: a panel or an object of the scene.
struct UIRaycastResult {
  engine::Ref<engine::SceneObject> object;
  float distance = 0;
  engine::Vec3 worldPosition{0};
  engine::Vec3 worldNormal{0};
};

struct PointerRaycast {
  bool isHit = false;
  std::optional<UIRaycastResult> result;
  engine::RayHit hit;  // without an object where a panel won; its point is then the panel's
  bool isUIClosest = false;
};

// Casts one controller's ray on the scene and on panels, and decides which of the two is nearer.
class KelvaneXRRayInteractor : public engine::Component {
  RECORD(KelvaneXRRayInteractor);

 public:
  static constexpr int kOrder = -440;

  int RayId() const;  // of its ray on panels
  engine::SceneObject* RayOrigin() const { return rayOriginTransform_; }
  SmoothPointerHandler* GetSmoothPointerHandler() const { return smoothPointerHandler_; }
  void SetMaxRayDistance(float metres) { maxRayDistance_ = metres; }
  brindlow::WorldCursor* WorldCursor() const { return worldCursor_; }
  void SetWorldCursor(engine::Ref<brindlow::WorldCursor> cursor) { worldCursor_ = cursor; }

  PointerRaycast GetCurrentRaycast() const;
  // The same along a curve, given as a line of points.
  PointerRaycast GetCurrentCurvedRaycast(std::span<const engine::Vec3> linePoints) const;
  // How far panels along the ray can be reached.
  float DistanceToObstacle(const engine::Ray& ray) const;

  // No caller yet.
  float MaxRayDistance() const { return maxRayDistance_; }

 protected:
  void OnWake() override;
  void OnDisable() override;

 private:
  void PointAtPanels();
  engine::Ray CurrentRay() const;
  PointerRaycast Decide(std::optional<engine::RayHit> hit) const;

  engine::Ref<KelvaneControllerHandler> controllerHandler_;
  engine::Ref<KelvaneXRController> xrController_;
  engine::Ref<SmoothPointerHandler> smoothPointerHandler_;
  engine::Ref<engine::SceneObject> rayOriginTransform_;
  engine::Ref<brindlow::WorldCursor> worldCursor_;
  engine::LayerMask raycastLayerMask_{~(1u << engine::kHiddenLayer)};  // models that are not shown yet
  float maxRayDistance_ = 100;
};

}  // namespace brindlow
