#include "guides/author/ghosts/GhostAreaAutomoverButton.h"

#include "engine/data/Fields.h"
#include "engine/ui/Button.h"
#include "guides/author/ghosts/GhostArea.h"
#include "guides/hands/TooltipHandler.h"
#include "guides/objects/GuidesGhost.h"

using namespace engine;

namespace brindlow {

COMPONENT(GhostAreaAutomoverButton, FIELD(automoverType_))

void GhostAreaAutomoverButton::OnWake() {
  Owner().Get<Button>()->Clicked.Add(this, [this] { SetGhostAsAutomover(automoverType_); });
}

void GhostAreaAutomoverButton::SetGhostAsAutomover(GhostType automoverType) {
  GhostArea& area = *Owner().GetInParents<GhostArea>(Reach::InactiveToo);
  GuidesGhost* ghost = area.TargetGhost();
  area.SetAutoMoverButtonsActive(nullptr, false);
  if (ghost) ghost->SetType(automoverType, true);
  TooltipHandler::HideTooltip();
}

}  // namespace brindlow
