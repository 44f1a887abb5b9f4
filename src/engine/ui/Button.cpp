/*
 * Passes a pointer click on as Clicked while the button is enabled and interactable.
 */
#include "engine/ui/Button.h"

#include "engine/data/Fields.h"

namespace engine {

COMPONENT(Button, BASE(Selectable), FIELD(Clicked))

void Button::OnPointerClick(const PointerEvent&) {
  if (IsActiveAndEnabled() && IsInteractable()) Clicked();
}

}  // namespace engine
