/*
 * Sets its object active or inactive at each change of the overlay menu.
 */
#include "ui/menu/OverlayMenuReactBehaviour.h"

#include "engine/data/Fields.h"
#include "ui/menu/OverlayMenuManager.h"

namespace brindlow {

COMPONENT(OverlayMenuReactBehaviour, FIELD(reaction_))

void OverlayMenuReactBehaviour::OnWake() {
  if (OverlayMenuManager* menu = OverlayMenuManager::Instance)
    menu->OverlayMenuActiveStateChanged.Add(this, &OverlayMenuReactBehaviour::MenuChanged);
}

void OverlayMenuReactBehaviour::MenuChanged(bool isOpen) {
  // With InvertActiveState the right side is false, so an open menu hides the object and a closed
  // one shows it.
  Owner().SetActive(isOpen == (reaction_ == OverlayMenuReactType::MatchActiveState));
}

}  // namespace brindlow
