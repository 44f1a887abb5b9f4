#pragma once

#include <memory>

#include "engine/core/Layers.h"
#include "engine/data/Record.h"
#include "guides/hands/GuideGrab.h"
#include "guides/hands/GuideHover.h"
#include "guides/model/IStepMonitor.h"
#include "input/IGrabber.h"
#include "manipulation/box/RoomTransitionPause.h"

namespace brindlow {

class GroupMultiSelectHandler;

// What the right controller does to the objects of a guide. In grab mode the trigger starts a GuideTriggerGrab and the
// grip a GuideGripGrab; an author's trigger also shows the object in the info panel, deletes it or adds it to a group.
// In select mode the trigger answers a step that asks for a part. Grabs are announced through GuideObjectEvents.
class GuidesGrabBehaviour : public engine::Component, public IGrabber, public IStepMonitor {
  RECORD(GuidesGrabBehaviour);

 public:
  using Message = ControllerTooltipsManager::Message;
  static constexpr const char* INCORRECT_SELECTION_TEXT = "Incorrect Selection! Try again.";
  static inline engine::Ref<GuidesGrabBehaviour> Instance;

  bool IncrementalMove = false;  // the trigger moves things in the layout's steps

  // Modes ---------------------------------------------------------------------------------------------
  void SetGrabModeActive(bool active);
  void SetSelectModeActive(bool active);  // replaces grab mode, and gives it back
  // While grab mode is on: the trigger gives parts to the handler instead of grabbing them.
  void SetGroupNodeSelectionModeActive(bool active, GroupMultiSelectHandler* handler);
  bool GrabModeEnabled() const { return grabModeEnabled_; }
  bool SelectModeEnabled() const { return selectModeEnabled_; }
  bool GroupNodeSelectionModeEnabled() const { return groupNodeSelectionModeEnabled_; }
  bool DeleteModeOn() const;

  // Holding -------------------------------------------------------------------------------------------
  bool IsGrabbing() const override { return heldBy_ != Button::None; }
  void DropGrabbedObject();  // the move is recorded before this returns
  void ReleaseGrab() override { DropGrabbedObject(); }
  static void AnnounceGrab(GuidesObject& object, bool isGrabbed);  // raises the event of its kind, if there is one

  void LoadAStep(engine::Guid) override { hover_.Refresh(); }
  void UnloadAStep(engine::Guid) override { LetGoOfEverything(); }

  // For the hover and the grabs -------------------------------------------------------------------------
  engine::SceneObject* TrackingPoint() const { return trackingPoint_; }  // a child of the hand
  engine::SceneObject* FloorIndicator() const { return floorIndicator_; }
  const std::shared_ptr<engine::Material>& BoxLockedMaterial() const { return boxLockedMaterial_; }
  const std::shared_ptr<engine::Material>& BoxMoveMaterial() const { return boxMoveMaterial_; }
  const std::shared_ptr<engine::Material>& BoxRigidMaterial() const { return boxRigidMaterial_; }
  const Message& RotatePushPullTooltipMessage() const { return grabRotatePushPullTooltipMessage_; }
  engine::LayerMask FloorLayers() const { return layerMask_; }
  float PushSensitivity() const { return pushSensitivity_; }

 protected:
  void OnWake() override;
  void OnStart() override;
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  enum class Button { None, Trigger, Grip };

  void OnTriggerPressed();
  void StartPrimaryGrab();
  void StopPrimaryGrab();
  void StartSecondaryGrab();
  void StopSecondaryGrab();
  bool MayGrab() const;
  void BeginGrab(Button button);
  void LetGoOf(GuidesObject& object);
  void LetGoOfEverything();
  void OnOverlayMenuActiveStateChanged(bool isOpen);

  void TryHighlightingObject();
  void DeleteObject(GuidesObject& object);
  void AddNodeToGroup();
  void SelectObject();
  void EndSelectObject();
  void ShowSelectPointer(bool isSelecting) const;

  // Set in the scene.
  std::shared_ptr<engine::Material> boxLockedMaterial_, boxMoveMaterial_, boxRigidMaterial_;
  std::shared_ptr<engine::Material> pointerMat_, selectModePointerMat_;
  engine::Ref<engine::SceneObject> floorIndicator_;
  engine::LayerMask layerMask_;  // what counts as a surface
  float pushSensitivity_ = 1;
  Message grabTriggerTooltipMessage_, grabGripTooltipMessage_, grabRotatePushPullTooltipMessage_,
      selectModeTriggerTooltipMessage_;

  engine::Ref<engine::SceneObject> trackingPoint_;
  ToolScope grabHints_, selectHints_;
  GuideHover hover_{*this};
  std::unique_ptr<GuideGrab> grab_;  // outlasts the trigger while the overlay menu is open
  engine::Ref<GuidesObject> grabbedObject_;
  Button heldBy_ = Button::None;
  RoomTransitionPause roomTransition_;
  engine::Ref<GroupMultiSelectHandler> groupHandler_;
  bool grabModeEnabled_ = false;
  bool selectModeEnabled_ = false;
  bool groupNodeSelectionModeEnabled_ = false;
  bool canSelectObject_ = true;
};

}  // namespace brindlow
