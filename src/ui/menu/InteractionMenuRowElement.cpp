/*
 * Makes a row element that is no cell usable or unusable through the CanvasGroup on its own
 * object.
 */
#include "ui/menu/InteractionMenuRowElement.h"

#include "engine/data/Fields.h"
#include "ui/menu/MenuCell.h"

namespace brindlow {

COMPONENT(InteractionMenuRowElement)

void InteractionMenuRowElement::SetInteractable(bool isInteractable) {
  MenuCell::SetInteractable(*Owner().Get<engine::CanvasGroup>(), isInteractable);
}

}  // namespace brindlow
