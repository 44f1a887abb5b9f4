/*
 * Switches a list of objects on while a pointer is over the owner and off when it leaves. Waking
 * hides them; later pointer events, an optional Toggle and disabling all end in SetShown.
 * isHoveredOver_ makes a toggle change count only during a hover, and blockNextPointerExit_ tells
 * the exit handler to skip one exit.
 */
#include "ui/menu/ShowOnHoverBehaviour.h"

#include "engine/data/Fields.h"
#include "engine/ui/Toggle.h"

using namespace engine;

namespace brindlow {

COMPONENT(ShowOnHoverBehaviour, FIELD(objectsToShow_), FIELD(useLinkedToggle_), FIELD(isMuted_), METHOD(HideObjects))

void ShowOnHoverBehaviour::OnWake() {
  if (Toggle* toggle = useLinkedToggle_ ? Owner().Get<Toggle>() : nullptr)
    toggle->Changed.Add(this, &ShowOnHoverBehaviour::OnToggleChanged);
  HideObjects();
}

// When a row folds, its cells get no pointer exit.
void ShowOnHoverBehaviour::OnDisable() {
  isHoveredOver_ = blockNextPointerExit_ = false;
  if (!isMuted_) HideObjects();
}

bool ShowOnHoverBehaviour::IsAllowedByToggle() const {
  const Toggle* toggle = useLinkedToggle_ ? Owner().Get<Toggle>() : nullptr;
  return !toggle || toggle->IsOn();
}

void ShowOnHoverBehaviour::OnPointerEnter(const PointerEvent&) {
  isHoveredOver_ = true;
  if (!isMuted_ && IsAllowedByToggle()) SetShown(true);
}

void ShowOnHoverBehaviour::OnPointerExit(const PointerEvent&) {
  // Reading the flag also clears it. After the toggle went on, the first exit leaves hover state
  // and objects as they are, and the next one hides them.
  if (std::exchange(blockNextPointerExit_, false)) return;
  isHoveredOver_ = false;
  if (!isMuted_) HideObjects();
}

void ShowOnHoverBehaviour::OnToggleChanged(bool isOn) {
  if (!isHoveredOver_) return;
  SetShown(isOn);
  blockNextPointerExit_ = isOn;
}

void ShowOnHoverBehaviour::SetShown(bool isShown) {
  for (SceneObject* object : objectsToShow_)
    if (object) object->SetActive(isShown);
}

}  // namespace brindlow
