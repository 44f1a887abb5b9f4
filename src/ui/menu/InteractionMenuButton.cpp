/*
 * Tells the linked row of a press first and the subscribers of Clicked after it. A simulated click
 * raises the engine button's own event instead of calling the handler here. Interactability is set
 * on the engine button and on the base cell together.
 */
#include "ui/menu/InteractionMenuButton.h"

#include "engine/data/Fields.h"
#include "ui/menu/InteractionMenuRow.h"

namespace brindlow {

COMPONENT(InteractionMenuButton, BASE(InteractionMenuSelectable), FIELD(Clicked),
          METHOD(OnInteractionMenuButtonPressed))

void InteractionMenuButton::SimulateButtonClick() {
  LinkedButton()->Clicked();
}

void InteractionMenuButton::AddNewOnClickMethod(engine::Object* subscriber, std::function<void()> method) {
  Clicked.Add(subscriber, std::move(method));
}

void InteractionMenuButton::SetInteractable(bool isInteractable) {
  LinkedButton()->SetInteractable(isInteractable);
  InteractionMenuSelectable::SetInteractable(isInteractable);
}

void InteractionMenuButton::OnInteractionMenuButtonPressed() {
  if (InteractionMenuRow* row = LinkedMenuRow()) row->ChildButtonPressed(this);
  Clicked();
}

}  // namespace brindlow
