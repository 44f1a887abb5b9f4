#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"
#include "engine/ui/PointerEvent.h"
#include "shell/PointerInterfaces.h"

namespace engine {
class Camera;
}

namespace brindlow {

class GazeRayHandler;
class GazeRayTooltipHandler;
class KelvaneXRRayInteractor;

// Knows the two rays: the pointer ray of the right controller and the menu ray of the left one.
class GazeManager : public engine::Component {
  RECORD(GazeManager);

 public:
  static constexpr int kOrder = -500;  // before menus and panels
  enum class FocusedObjectSource { None, LaserSourced, ProximitySourced };
  static constexpr float kMaxFocusDistance = 10;  // metres
  static constexpr float kMaxRayDistance = 100;

  static inline engine::Ref<GazeManager> Instance;

  GazeRayHandler* PointerRay() const { return pointerRay_; }
  GazeRayHandler* MenuRay() const { return menuRay_; }
  engine::Camera* PlayerCamera() const { return camera_; }

  std::vector<GazeRayHandler*> GetActiveRayHandlers() const;  // those whose pointer is on
  // The ray that caused an interface event; the pointer ray when none did.
  GazeRayHandler* GetGazeRayForPointerEventData(const engine::PointerEvent& event) const;
  GazeRayTooltipHandler* GetCorrectGazeRayTooltipHandler(const IGazeRay* ray) const;

  // No caller yet.
  engine::Vec3 ViewportCentre() const { return viewportCentre_; }

 protected:
  void OnWake() override;
  void OnStart() override;
  void OnDestroy() override;

 private:
  float DistanceToObstacle(const engine::PointerRay& ray) const;

  std::vector<engine::Ref<KelvaneXRRayInteractor>> kelvaneXRRayInteractors_;
  engine::Ref<GazeRayHandler> pointerRay_;
  engine::Ref<GazeRayHandler> menuRay_;
  engine::Ref<engine::Camera> camera_;
  engine::Vec3 viewportCentre_{0};
};

}  // namespace brindlow
