// Grabbing, dragging and releasing the box's handles.
#include "manipulation/box/ManipulationHandler.h"

#include "engine/core/Clock.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/physics/Collider.h"
#include "layoutmodel/components/SceneUpdates.h"
#include "layoutmodel/undo/MoveRecorder.h"
#include "layoutmodel/undo/UndoManager.h"
#include "manipulation/box/FreeMoveGrab.h"
#include "manipulation/box/ManipulationManager.h"
#include "manipulation/MoveSteps.h"
#include "manipulation/Pointer.h"
#include "manipulation/sectioning/SectionBoxUpdater.h"
#include "manipulation/sectioning/SectioningManager.h"
#include "shell/ApplicationManager.h"
#include "shell/SessionState.h"

namespace brindlow {

using engine::SceneObject;
using engine::Vec3;

COMPONENT(ManipulationHandler, FIELD(manipulationManager_), FIELD(sectioningManager_), FIELD(sectionBoxUpdater_),
          FIELD(modelHolder_), FIELD(manipulationBoxVisuals_).Required(), FIELD(boundsBox_).Required(),
          FIELD(boxHandle_).Required(), FIELD(sectioningBox_), FIELD(floorIndicator_), FIELD(layerMask_),
          FIELD(rotateXHandles_), FIELD(rotateYHandles_), FIELD(rotateZHandles_), FIELD(freeRotateHandles_),
          FIELD(orthogonalPosXHandles_), FIELD(orthogonalPosYHandles_), FIELD(orthogonalPosZHandles_),
          FIELD(sectioningHandles_), FIELD(sectionPlanes_))

ManipulationHandler::ManipulationHandler() = default;
// Defined here because the header only declares BoxGrab and MoveRecorder, and destroying a
// `unique_ptr` needs the complete types.
ManipulationHandler::~ManipulationHandler() = default;

void ManipulationHandler::OnWake() {
  // Inactive handles are collected too, because constraints may switch them on later.
  for (ManipulationHandle* handle :
       manipulationBoxVisuals_->GetAllBelow<ManipulationHandle>(engine::Reach::InactiveToo))
    manipulationHandles_.push_back(handle);
}

void ManipulationHandler::OnDestroy() {
  // The controllers outlive the scene.
  if (currentActiveHandleType_ != HandleType::None && Pointer::Ray()) Pointer::Ray()->SetPointerLength(0);
  // Gives navigation back if the handler goes away in the middle of a free move.
  if (NavigationDisabled()) EndFreeMove();
}

IManipulationActionListener* ManipulationHandler::Listener() {
  return SessionState::Publish(ApplicationManager::Instance().ManipulationActionListener());
}

Vec3 ManipulationHandler::PointerPosition() const {
  // The distance is measured once, when the grab begins, so the dragged point swings with the ray
  // like the tip of a stiff rod.
  return Pointer::Ray()->Origin() + Pointer::Ray()->GazeDirection() * pointerDistance_;
}

void ManipulationHandler::OnConstraintChange(std::shared_ptr<TransformConstraints> newConstraints) {
  currentConstraints_ = std::move(newConstraints);
  for (const auto& handle : manipulationHandles_) handle->HandleCurrentConstraints(currentConstraints_.get());
}

// Beginning ---------------------------------------------------------------------------------------

void ManipulationHandler::HandleManipulationBegun(HandleType handleType, ManipulationHandle* handle) {
  // Finishes a grab that is still open, so that its undo record is committed and its listeners are
  // removed before the state is overwritten.
  HandleManipulationEnded();
  GazeRayHandler* ray = Pointer::Ray();
  // The active type is still None here, so the handle's later release ends nothing.
  if (!ray || !frame_ || !setupComplete_) return;
  // Set before MakeGrab, which chooses the grab by it.
  currentActiveHandleType_ = handleType;
  SetHandlesLocked(true, handle);
  for (const auto& object : currentManipulatables_)
    if (object) object->ManipulationStart(true);
  // Cutting moves no component, so it needs no undo record. Any other grab gives up the section
  // plane that was active.
  if (handleType != HandleType::Sectioning) {
    OpenUndoRecord();
    ReleaseSectionPlane();
  }
  if (!currentManipulatables_.empty()) UndoManager::Instance().SetState(false, false);

  // Has to come before MakeGrab, because the grab's starting point is computed from this distance.
  pointerDistance_ = glm::distance(ray->Origin(), ray->Position());
  ray->SetPointerLength(pointerDistance_);
  nextPoseMessage_ = engine::Clock::Now() + UPDATE_TIME;
  grab_ = MakeGrab(handle);
  // Comes last, since its thumbstick listener uses `grab_`.
  if (handleType == HandleType::Position) BeginFreeMove();
}

void ManipulationHandler::SetHandlesLocked(bool isLocked, const ManipulationHandle* grabbed) {
  for (const auto& handle : manipulationHandles_) {
    // On release `grabbed` is null, so no handle counts as the grabbed one and the lit one goes
    // dark.
    handle->SetInteractionLockedState(isLocked, handle == grabbed);
    for (engine::Collider* collider : handle->Owner().GetAll<engine::Collider>()) collider->SetEnabled(!isLocked);
  }
}

// Undo records hold poses relative to the components' own parents.
void ManipulationHandler::OpenUndoRecord() {
  std::vector<ComponentInstance*> components;
  // Both lists share the index `i`, so if there are parents at all, each component needs its
  // entry, including those destroyed since.
  for (size_t i = 0; i < currentManipulatables_.size(); ++i) {
    if (!currentManipulatables_[i]) continue;
    components.push_back(currentManipulatables_[i]);
    if (!currentManipulatablesParents_.empty()) components.back()->Owner().SetParent(currentManipulatablesParents_[i]);
  }
  // Created while the components hang below their own parents; afterwards they go back below
  // `manipulatableRoot_`, so that the grab still moves them together.
  if (!components.empty()) undoRecord_ = std::make_unique<MoveRecorder>(components);
  if (currentManipulatablesParents_.empty()) return;
  for (ComponentInstance* component : components) component->Owner().SetParent(manipulatableRoot_);
}

std::unique_ptr<BoxGrab> ManipulationHandler::MakeGrab(const ManipulationHandle* handle) {
  const GrabbedBox box{manipulationBoxRoot_, frame_, currentConstraints_, MoveSteps::Current()};
  const Vec3 point = PointerPosition();
  const auto axisAfter = [this](HandleType ofX) {
    // Relies on the order X, Y, Z in HandleType: RotateY minus RotateX is 1, which picks the
    // second matrix column, the frame's own y axis in world space.
    return glm::mat3_cast(frame_->Rotation())[static_cast<int>(currentActiveHandleType_) - static_cast<int>(ofX)];
  };
  switch (currentActiveHandleType_) {
    case HandleType::FreeRotate:
      return std::make_unique<FreeRotateGrab>(box, point);
    case HandleType::RotateX:
    case HandleType::RotateY:
    case HandleType::RotateZ:
      return std::make_unique<AxisRotateGrab>(box, point, axisAfter(HandleType::RotateX));
    case HandleType::OrthPositionX:
    case HandleType::OrthPositionY:
    case HandleType::OrthPositionZ:
      return std::make_unique<AxisMoveGrab>(box, point, axisAfter(HandleType::OrthPositionX));
    case HandleType::Position:
      return std::make_unique<FreeMoveGrab>(
          box, point,
          FreeMoveGrab::Setup{.size = BoxedSize(),
                              .surfaces = dropToFloorAvailable_ ? std::optional(layerMask_) : std::nullopt,
                              .landingMark = floorIndicator_,
                              .isSceneryPart = isSceneryAssy_});
    case HandleType::Sectioning:
      // The handle's index must be valid in `sectionPlanes_`. It is kept after the grab so that
      // the plane's position can be published.
      currentSectionPlane_ = handle->GetHandleIndex();
      sectioningBox_->SetActive(true);
      return std::make_unique<SectionGrab>(box, point, *sectionPlanes_[*currentSectionPlane_], handle->Owner());
    case HandleType::Scale:
    case HandleType::None:
      break;
  }
  return nullptr;
}

// The box that is shown is larger: it leaves some headroom, and doesn't become smaller than its handles.
Vec3 ManipulationHandler::BoxedSize() const {
  // A size of (2, 1, 1) at a frame scale of 0.5 gives (1, 0.5, 0.5). The absolute value drops
  // negative extents.
  return currentManipulatables_.empty() ? boundsBox_->WorldScale()
                                        : glm::abs(currentBoundingBoxSize_) * frame_->WorldScale();
}

void ManipulationHandler::BeginFreeMove() {
  GestureManager::Instance->SetNavigationEnabled(false);
  if (ApplicationManager::Instance().IsTransitionMode()) roomTransitionPause_.Begin(*manipulationBoxRoot_);
  Pointer::Hand()->TouchPressed.Add(this, [this] {
    // The cast holds because this listener is added only for a Position grab and removed in
    // EndFreeMove. `quarterTurn_` is passed by reference and so keeps its value from one click to
    // the next.
    static_cast<FreeMoveGrab&>(*grab_).BeginQuarterTurn(
        Pointer::Hand()->TouchPadValue(), Pointer::Ray()->GetRaycasterTransform()->Rotation(), quarterTurn_);
  });
  if (manipulationManager_) manipulationManager_->SetOverlayState(true);
}

// Each frame --------------------------------------------------------------------------------------

void ManipulationHandler::OnUpdate() {
  roomTransitionPause_.Update();
  if (setupComplete_ && !frame_) DisableManipulationBox();  // the enclosed object was destroyed
  if (!grab_ || !frame_ || !Pointer::Ray()) return;
  grab_->MoveTo(PointerPosition());
  // A section plane is published only at the end of its grab. For the others, a grab begun at 10.0
  // seconds sends its first pose in the first frame after 10.5.
  if (currentActiveHandleType_ == HandleType::Sectioning || engine::Clock::Now() <= nextPoseMessage_) return;
  nextPoseMessage_ = engine::Clock::Now() + UPDATE_TIME;
  PublishPose();
}

void ManipulationHandler::OnLateUpdate() {
  // Done in the late update, so that the visuals take the pose to which this frame's drag has
  // moved the box.
  FollowFrame();
}

void ManipulationHandler::FollowFrame() {
  if (!frame_) return;
  manipulationBoxVisuals_->SetPose(frame_->Position(), frame_->Rotation());
  // Uses x alone, which keeps the visuals uniform. Dividing by the handler's own scale cancels it:
  // a frame scale of 0.5 below a handler scale of 2 gives 0.25.
  manipulationBoxVisuals_->SetLocalScale(Vec3(frame_->WorldScale().x / Owner().WorldScale().x));
}

// Ending ------------------------------------------------------------------------------------------

void ManipulationHandler::HandleManipulationEnded() {
  // Resetting the type first makes a nested or repeated call return at once, and
  // NavigationDisabled is already false when navigation is restored.
  const HandleType ended = std::exchange(currentActiveHandleType_, HandleType::None);
  if (ended == HandleType::None) return;
  // Moving the grab out leaves `grab_` null, so OnUpdate stops dragging. Scale has no grab, but
  // still runs through the rest.
  if (const auto grab = std::move(grab_)) grab->End();
  if (ended == HandleType::Position) EndFreeMove();
  if (const auto record = std::move(undoRecord_)) record->Commit();  // after the drop, which is part of the move
  if (ended == HandleType::Sectioning) {
    sectioningBox_->SetActive(false);
    PublishSectionPlane();
  } else {
    PublishPose();
  }

  for (const auto& object : currentManipulatables_) {
    if (!object) continue;
    object->ManipulationEnd();  // also allows undo again
    // Depends on the enum order: the turning and moving types come before Scale, while Scale and
    // Sectioning leave the meshes where they were.
    if (isSceneryAssy_ && ended < HandleType::Scale) SceneUpdates::MeshesMoved(object->Owner());
  }
  if (Pointer::Ray()) Pointer::Ray()->SetPointerLength(0);
  SceneUpdates::RenderMinimap();
  // Ending the grab may have moved the box once more, so the visuals catch up before the handles
  // react again.
  FollowFrame();
  SetHandlesLocked(false, nullptr);
}

// Undoes BeginFreeMove. It also runs from OnDestroy, hence the checks for a hand and managers that
// may be gone.
void ManipulationHandler::EndFreeMove() {
  roomTransitionPause_.End();
  if (Pointer::Hand()) Pointer::Hand()->TouchPressed.RemoveAll(this);
  if (manipulationManager_) {
    manipulationManager_->SetOverlayState(false);
    manipulationManager_->EnableNavigation();
  } else if (GestureManager::Instance) {
    GestureManager::Instance->SetNavigationEnabled(true);
  }
}

// Sessions ----------------------------------------------------------------------------------------

void ManipulationHandler::PublishPose() const {
  IManipulationActionListener* listener = Listener();
  if (listener && manipulationBoxRoot_)
    listener->UpdateManipulationBoxTransform({manipulationBoxRoot_->Position(), manipulationBoxRoot_->Angles()});
}

void ManipulationHandler::PublishSectionPlane() const {
  IManipulationActionListener* listener = Listener();
  if (listener && currentSectionPlane_)
    listener->PositionSectioningPlane(*currentSectionPlane_, sectionPlanes_[*currentSectionPlane_]->LocalPosition());
}

void ManipulationHandler::ReleaseSectionPlane() {
  // Publishing needs the index, so it has to come before the reset.
  PublishSectionPlane();
  currentSectionPlane_.reset();
}

void ManipulationHandler::NetworkedSectioningPlaneMovement(int index, Vec3 position) {
  // With six planes, index 6 changes nothing, 2 shows only the third plane, and -1 passes this
  // test, hides all of them and returns after the loop.
  if (index >= std::ssize(sectionPlanes_)) return;
  for (int i = 0; i < std::ssize(sectionPlanes_); ++i) sectionPlanes_[i]->SetActive(i == index);
  if (index < 0) return;
  sectionPlanes_[index]->SetLocalPosition(position);
  // The cut is updated only after the plane has its new position.
  sectionBoxUpdater_->UpdateSectioning();
}

}  // namespace brindlow
