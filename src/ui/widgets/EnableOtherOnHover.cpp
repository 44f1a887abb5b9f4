/*
 * Switches lists of objects and components on and off with the pointer. Enter and exit record the
 * hover state and then call the virtual HoverChanged, which decides what that state means; the
 * drag variant overrides it to add a second condition.
 */
#include "ui/widgets/EnableOtherOnHover.h"

#include "engine/data/Fields.h"

using namespace engine;

namespace brindlow {

COMPONENT(EnableOtherOnHover, FIELD(objectsToEnableOnHover_), FIELD(componentsToEnableOnHover_),
          FIELD(invertedBehaviour_), METHOD(SetMuteHoverOverResponse))
COMPONENT(EnableOtherOnHoverOrDrag, BASE(EnableOtherOnHover))

void EnableOtherOnHover::SetManagedObjectsStates(bool isActive) {
  // Inversion flips the result: hovered and inverted gives off, not hovered and inverted gives on.
  const bool isOn = isActive != invertedBehaviour_;
  for (SceneObject* object : objectsToEnableOnHover_)
    if (object) object->SetActive(isOn);
  for (Component* component : componentsToEnableOnHover_)
    if (component) component->SetEnabled(isOn);
}

void EnableOtherOnHover::OnWake() {
  // No hover has been recorded yet, so this puts everything in its resting state.
  SetManagedObjectsStates(isHoveredOver_);
}

void EnableOtherOnHover::OnDestroy() {
  // The managed objects can outlive this one, so they are returned to their resting state, even
  // when muted.
  SetManagedObjectsStates(false);
}

void EnableOtherOnHover::HoverChanged() {
  // Muted, the objects stay as they last were.
  if (!muteHoverOverResponse_) SetManagedObjectsStates(isHoveredOver_);
}

void EnableOtherOnHover::OnPointerEnter(const PointerEvent&) {
  isHoveredOver_ = true;
  HoverChanged();
}

void EnableOtherOnHover::OnPointerExit(const PointerEvent&) {
  isHoveredOver_ = false;
  HoverChanged();
}

void EnableOtherOnHoverOrDrag::HoverChanged() {
  // A drag that leaves the object keeps the others on until it ends.
  SetManagedObjectsStates(IsHoveredOver() || isDragging_);
}

void EnableOtherOnHoverOrDrag::OnBeginDrag(const PointerEvent&) {
  isDragging_ = true;
  HoverChanged();
}

void EnableOtherOnHoverOrDrag::OnEndDrag(const PointerEvent&) {
  isDragging_ = false;
  HoverChanged();
}

}  // namespace brindlow
