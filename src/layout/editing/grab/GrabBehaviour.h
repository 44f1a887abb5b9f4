#pragma once

#include <memory>

#include "engine/core/Layers.h"
#include "engine/data/Record.h"
#include "input/IGrabber.h"
#include "input/pointer/GazeManager.h"
#include "layout/editing/grab/Grab.h"
#include "layout/editing/grab/GrabHover.h"
#include "manipulation/box/RoomTransitionPause.h"

namespace brindlow {

class KelvaneControllerHandler;

// Picks up a layout's components with one hand: the trigger starts a PrimaryGrab of what GrabHover has found, the grip
// a SecondaryGrab. It belongs to the layout's scene, and registers with the controller of its hand.
class GrabBehaviour : public engine::Component, public IGrabber {
  RECORD(GrabBehaviour);

 public:
  using Message = ControllerTooltipsManager::Message;
  using FocusSource = GazeManager::FocusedObjectSource;

  bool IsGrabSnapToggleOn = false;  // a component that is released near its ghost snaps to it

  // Switching ---------------------------------------------------------------------------------------
  // On the left hand, grabbing takes the place of the menu and of undoing all. See GrabHover for `grabOverride`.
  void EnabledGrab(bool grabOverride);
  void DisableGrab();
  bool GrabModeEnabled() const { return hasEvents_; }
  void SetActiveState(bool isActive);  // an inactive hand neither marks nor grabs
  bool IsActive() const { return isActive_; }
  void ChangeFocusSource(FocusSource newFocusSource);  // applies to the ray only while grabbing is enabled
  void SetMultiSelect(bool isActive) { hover_.SetMultiSelect(isActive); }

  // Holding -----------------------------------------------------------------------------------------
  bool IsGrabbing() const override { return heldBy_ != Button::None; }
  void ReleaseGrab() override;  // the move is recorded before this returns
  void DropGrabbedObject() { ReleaseGrab(); }
  void ForceTerminateGrabs(bool isLayoutExit);  // with `isLayoutExit` also disables grabbing
  bool UsesThumbstick() const;                  // walking is then off
  GrabHover& Hover() { return hover_; }

  // For the grabs ---------------------------------------------------------------------------------
  Grab* CurrentGrab() const { return grab_.get(); }
  const MoveRecorder* CurrentMove() const { return grab_ ? &grab_->Recorder() : nullptr; }
  engine::SceneObject* TrackingPoint() const { return trackingPoint_; }  // moves with the hand
  float GrabDistanceFromLaserSource() const { return grabDistanceFromLaserSource_; }
  void PauseRoomTransition(engine::SceneObject& held);

  ControllerHandedness Handedness() const { return handedness_; }
  KelvaneControllerHandler* Controller() const { return attachedControllerHandler_; }
  brindlow::GazeRayHandler* GazeRayHandler() const;
  GestureHandler& Gestures() const;
  ControllerOverlayViewModel* OverlayVM() const;

  const std::shared_ptr<engine::Material>& BoxHierarchyMaterial() const { return boxHierarchyMaterial_; }
  const std::shared_ptr<engine::Material>& BoxLockedMaterial() const { return boxLockedMaterial_; }
  const std::shared_ptr<engine::Material>& BoxMoveMaterial() const { return boxMoveMaterial_; }
  const Message& RotatePushPullTooltipMessage() const { return rotatePushPullTooltipMessage_; }
  const Message& SceneryHierarchyTooltipMessage() const { return sceneryHierarchyTooltipMessage_; }
  engine::LayerMask FloorLayers() const { return layerMask_; }
  float PushSensitivity() const { return pushSensitivity_; }

  // No caller yet.
  engine::SceneObject* GrabbedComponentHolderTransform() const { return grab_ ? grab_->Holder() : nullptr; }

 protected:
  void OnWake() override;
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  enum class Button { None, Trigger, Grip };

  void ListenToButtons();
  void StartGripping();  // the trigger
  void StopGripping();
  void StartGrabbing();  // the grip
  void StopGrabbing();
  void ActivateGrab(ComponentInstance* candidate, Button button);
  bool MayGrab(ComponentInstance& candidate) const;
  void OnOverlayMenuActiveStateChanged(bool isOpen);
  void UndoManagerReset() { hover_.Refresh(); }
  void ApplyFocusSource();
  void SetControllerVisualState(bool showsController) const;

  // Set in the scene.
  ControllerHandedness handedness_ = ControllerHandedness::Right;
  std::shared_ptr<engine::Material> boxHierarchyMaterial_, boxLockedMaterial_, boxMoveMaterial_;
  engine::LayerMask layerMask_;  // what counts as a floor
  float pushSensitivity_ = 1;
  bool grabBehaviourStartsActive_ = true;
  Message rotatePushPullTooltipMessage_, sceneryHierarchyTooltipMessage_;

  engine::Ref<KelvaneControllerHandler> attachedControllerHandler_;
  engine::Ref<engine::SceneObject> trackingPoint_;
  GrabHover hover_{*this};
  std::unique_ptr<Grab> grab_;  // kept after the release while the overlay menu is open
  Button heldBy_ = Button::None;
  ToolScope buttons_;
  RoomTransitionPause roomTransition_;
  FocusSource currentFocusSource_ = FocusSource::LaserSourced;
  float grabDistanceFromLaserSource_ = 0;
  bool hasEvents_ = false;
  bool isActive_ = true;
};

}  // namespace brindlow
