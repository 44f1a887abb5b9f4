#pragma once

#include <optional>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/math/Gradient.h"
#include "input/player/PlayerPositioningType.h"

namespace engine {
class LineRenderer;
}

namespace brindlow {

class CameraFadeManager;
class KelvaneXRRayInteractor;
class NavigationBehaviour;
class TeleportArc;
class TeleportationProvider;
struct TeleportRequest;

// Shows the teleport arc with its landing marker while the user aims, and carries out every teleport behind
// a fade. Features call NavigationBehaviour, which calls this.
class TeleportationManager : public engine::Component {
  RECORD(TeleportationManager);

 public:
  bool TeleportIsAllowed() const { return teleportIsAllowed_; }
  void SetTeleportIsAllowed(bool isAllowed) { teleportIsAllowed_ = isAllowed; }

  // Aiming
  void ResetTeleport();  // forgets a chosen height of arrival
  void BeginTeleport();
  void EndTeleport();
  // The stick turns the facing arrow; with the grip held it raises or lowers the head indicator instead.
  void UpdateTeleportParameters(engine::Vec2 stick, bool gripHeld);
  bool HasValidTarget() const { return teleportBegun_ && validTeleport_; }

  // Both do nothing while another teleport is under way or teleporting is not allowed.
  void PerformTeleport();  // to the target under the arc, if that is valid
  // The rotation counts only with `matchOrientation`. Fading in takes half of `fadeInTime`.
  void PerformTeleport(PlayerPositioningType positioningType, engine::Vec3 position,
                       std::optional<engine::Quat> rotation, std::optional<float> fadeOutTime,
                       std::optional<float> fadeInTime, bool matchOrientation);

 protected:
  void OnWake() override;
  void OnUpdate() override;

 private:
  float HeadHeight() const { return hmdTransform_->LocalPosition().y; }
  float HeightOfArrival() const;
  void UpdateHeadIndicator();
  void UpdateDirection(engine::Vec2 stick);
  void TeleportUser(TeleportRequest request, float fadeOutTime, float fadeInTime);
  void OnLocomotionEnded();

  engine::Ref<engine::SceneObject> hmdTransform_;
  engine::Ref<NavigationBehaviour> navigationBehaviour_;
  engine::Ref<CameraFadeManager> cameraFadeManager_;
  engine::Ref<TeleportationProvider> teleportProvider_;
  engine::Ref<KelvaneXRRayInteractor> kelvaneXRRayInteractor_;
  engine::Ref<TeleportArc> teleportArc_;
  engine::Ref<engine::SceneObject> pointerRay_, teleportRay_;  // exactly one is shown
  engine::Ref<engine::SceneObject> teleportMarker_, teleportDirectionPointer_;
  float teleportDirectionTouchpadDeadzone_ = 0.5f;
  engine::Ref<engine::SceneObject> headEndPositionIndicator_;  // a child of the marker
  engine::Ref<engine::LineRenderer> headEndPositionLineRenderer_, teleportLineRenderer_;
  engine::Gradient validColorGradient_{{{0, {1, 1, 1, 1}}, {1, {1, 1, 1, 1}}}};
  engine::Gradient invalidColorGradient_{{{0, {1, 0, 0, 1}}, {1, {1, 0, 0, 1}}}};

  engine::Vec3 teleportEndLocation_{0};
  std::optional<float> chosenHeight_;  // of the head above the target; only the grip in a scan's mesh view chooses it
  float headIndicatorSize_ = 0;        // half its height
  float fadeInTime_ = 0;              // of the teleport under way
  bool teleportBegun_ = false;
  bool validTeleport_ = false;
  bool isPerformingTeleport_ = false;
  bool teleportIsAllowed_ = true;
};

}  // namespace brindlow
