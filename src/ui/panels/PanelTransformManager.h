#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/physics/Physics.h"
#include "input/ControllerInputType.h"

namespace brindlow {

class GazeRayHandler;
class GestureManager;
class KelvaneControllerHandler;

// A panel that is being carried.
struct GrabbedPanelData {
  engine::Ref<GazeRayHandler> GrabbingRayHandler;
  ControllerPriority GrabbingControllerPriority = ControllerPriority::Unknown;
  engine::RayHit HitInfo;
  engine::Vec3 RayOrigin{0};
  engine::Vec3 RayForward{0};
  bool IsHit = false;
  engine::Ref<engine::SceneObject> HitPanel;
  engine::Ref<engine::SceneObject> HolderObject;  // at the end of the ray; the panel's parent meanwhile
  engine::Ref<engine::SceneObject> OriginalParent;
  float PanelDistance = 0;  // metres from the ray's origin to the holder
};

// Lets the user carry panels: a trigger press on the title bar takes one, letting go or a second press puts
// it down, and the thumbstick moves it away and nearer.
class PanelTransformManager : public engine::Component {
  RECORD(PanelTransformManager);

 public:
  static constexpr int kOrder = -280;  // before the panels
  static inline engine::Ref<PanelTransformManager> Instance;

  engine::SceneObject* PanelsContainer() const { return panels_; }  // where panels stand that aren't locked
  const std::vector<GrabbedPanelData>& CurrentlyGrabbedPanels() const { return currentlyGrabbedPanels_; }

  // Takes the locked panels, which hang on this object, to where the menu is. They stay while it is hidden, even if a
  // hand carries it. Runs in each frame; call it to place a locked panel in the frame in which the menu was summoned.
  void FollowMenu();

  void OnPointerTriggerStateChanged(bool state, ControllerPriority controllerPriority);

  void OnTriggerPressed(ControllerPriority controllerPriority);
  void GrabPanel(KelvaneControllerHandler* controller);
  void OnTriggerReleased(ControllerPriority controllerPriority);

  // No caller yet.
  void OnPrimaryTriggerStateChanged(bool state) { TriggerStateChanged(state, ControllerPriority::Primary); }
  void OnSecondaryTriggerStateChanged(bool state) { TriggerStateChanged(state, ControllerPriority::Secondary); }
  void OnPrimaryTriggerReleased() { EndHolding(ControllerPriority::Primary); }
  void OnSecondaryTriggerReleased() { EndHolding(ControllerPriority::Secondary); }

 protected:
  void OnWake() override;
  void OnStart() override;
  void OnUpdate() override;

 private:
  bool& IsHolding(ControllerPriority priority);
  void TriggerStateChanged(bool state, ControllerPriority priority);
  void EndHolding(ControllerPriority priority);
  void Carry(GrabbedPanelData& grabbed);
  void ReleasePanel(const GrabbedPanelData& grabbed);

  int speedOfPanelMovement_ = 50;  // frames for a metre with the thumbstick fully pushed
  engine::Ref<engine::SceneObject> interactionMenuCanvasTransform_;
  engine::Ref<engine::SceneObject> panels_;
  engine::Ref<GestureManager> gestureManager_;
  std::vector<GrabbedPanelData> currentlyGrabbedPanels_;
  bool primaryTriggerIsHolding_ = false;
  bool secondaryTriggerIsHolding_ = false;
};

}  // namespace brindlow
