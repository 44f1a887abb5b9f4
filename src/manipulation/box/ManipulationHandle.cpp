/*
 * Links one handle of the box to the pointer: gaze lights it and shows its tooltip, and a trigger
 * press starts a manipulation in the handler above it, which the release ends. Constraints decide
 * whether the handle is active at all. While the handler has locked the handles, gaze and presses
 * are ignored, so the look of each stays fixed until the lock is lifted.
 */
#include "manipulation/box/ManipulationHandle.h"

#include "engine/data/Fields.h"
#include "engine/render/Material.h"
#include "engine/render/Renderable.h"
#include "manipulation/box/ManipulationHandler.h"
#include "manipulation/Pointer.h"

namespace brindlow {

COMPONENT(ManipulationHandle, FIELD(handleVisualsTransform_).Required(), FIELD(inactiveHandlerSize_),
          FIELD(activeHandlerSize_), FIELD(handleType_), FIELD(handleIndex_), FIELD(defaultMaterial_).Required(),
          FIELD(highlightMaterial_).Required(), FIELD(tooltipMessage_))

namespace {

bool IsAllowed(ManipulationHandle::HandleType type, const TransformConstraints& constraints) {
  using enum ManipulationHandle::HandleType;
  switch (type) {
    case FreeRotate:
      return !constraints.HasRConstraint();
    case RotateX:
      return !constraints.LockRotationInX();
    case RotateY:
      return !constraints.LockRotationInY();
    case RotateZ:
      return !constraints.LockRotationInZ();
    case OrthPositionX:
      return !constraints.LockManipulationInX();
    case OrthPositionY:  // the y and z arrows use each other's locks; stored guides rely on that
      return !constraints.LockManipulationInZ();
    case OrthPositionZ:
      return !constraints.LockManipulationInY();
    case Scale:
      return constraints.CanScale();
    case Sectioning:
      return constraints.CanSection();
    // The free-move handle stays visible even when moving is locked; `preventFreePositionGrab_`
    // refuses the grab instead.
    case Position:
    case None:
      break;
  }
  return true;
}

}  // namespace

void ManipulationHandle::OnWake() {
  ShowFocus(false);
}

void ManipulationHandle::OnDisable() {
  // Only a focused handle takes the tooltip away, since otherwise it may belong to something else.
  if (focusedHandle_) Pointer::HideTooltip(Pointer::Ray());
  ShowFocus(false);
}

std::string ManipulationHandle::GetName() const {
  return Owner().Name();
}

ManipulationHandler& ManipulationHandle::Handler() const {
  // The result is dereferenced unchecked, so a handle must be placed below a ManipulationHandler.
  // Inactive parents count too.
  return *Owner().GetInParents<ManipulationHandler>(engine::Reach::InactiveToo);
}

void ManipulationHandle::HandleCurrentConstraints(const TransformConstraints* constraints) {
  preventFreePositionGrab_ = handleType_ == HandleType::Position && constraints && constraints->HasMConstraint();
  // Null constraints forbid nothing and make the handle active again.
  Owner().SetActive(!constraints || IsAllowed(handleType_, *constraints));
}

void ManipulationHandle::ShowFocus(bool isFocused) {
  focusedHandle_ = isFocused;
  handleVisualsTransform_->SetLocalScale(isFocused ? activeHandlerSize_ : inactiveHandlerSize_);
  for (engine::Renderable* renderer :
       handleVisualsTransform_->GetAllBelow<engine::Renderable>(engine::Reach::InactiveToo))
    renderer->SetSharedMaterial(isFocused ? highlightMaterial_ : defaultMaterial_);
}

void ManipulationHandle::OnGazeEnter(IGazeRay* ray) {
  if (!isControlling_ || interactionLocked_ || ray != Pointer::Ray()) return;
  ShowFocus(true);
  Pointer::ShowTooltip(ray, tooltipMessage_);
}

void ManipulationHandle::OnGazeExit(IGazeRay* ray) {
  if (!isControlling_ || interactionLocked_ || ray != Pointer::Ray()) return;
  if (!interactedHandle_) ShowFocus(false);
  Pointer::HideTooltip(ray);
}

void ManipulationHandle::SetInteractionLockedState(bool interactionLocked, bool interactedHandle) {
  interactionLocked_ = interactionLocked;
  interactedHandle_ = interactedHandle;
  // The flags must be set first. On locking, the exit returns at once and the grabbed handle stays
  // lit with its tooltip; on unlocking, it dims the handle and hides the tooltip.
  if (focusedHandle_) OnGazeExit(Pointer::Ray());
}

void ManipulationHandle::OnSelect(IGazeRay* ray) {
  if (!isControlling_ || interactionLocked_ || preventFreePositionGrab_ || ray != Pointer::Ray()) return;
  Handler().HandleManipulationBegun(handleType_, this);
  // The release is listened for on the hand, not on the handle, so it ends the grab wherever the
  // pointer is by then.
  Pointer::Hand()->TriggerReleased.Add(this, &ManipulationHandle::HandleSelectionEnded);
}

void ManipulationHandle::HandleSelectionEnded() {
  Pointer::Hand()->TriggerReleased.RemoveAll(this);
  Handler().HandleManipulationEnded();
}

}  // namespace brindlow
