/*
 * Shows the picture and caption of one tool, and on a click gives that tool to the target ghost of
 * the ghost area around it. With no target, a click changes no ghost.
 */
#include "guides/author/ghosts/GhostAreaAutomoverButton.h"

#include "engine/data/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "guides/author/ghosts/GhostArea.h"
#include "guides/hands/TooltipHandler.h"
#include "guides/objects/GuidesGhost.h"
#include "guides/objects/Toolbox.h"

using namespace engine;

namespace brindlow {

COMPONENT(GhostAreaAutomoverButton, FIELD(automoverType_).Required(), FIELD(picture_).Required(),
          FIELD(caption_).Required())

void GhostAreaAutomoverButton::OnWake() {
  Owner().Get<Button>()->Clicked.Add(this, [this] { SetGhostAsAutomover(automoverType_); });
}

void GhostAreaAutomoverButton::OnStart() {
  // The result is dereferenced unchecked, so automoverType_ must be a type that has a tool.
  const ActivatorType tool = *ActivatorOf(automoverType_);
  picture_->SetSprite(Toolbox::Instance->ToolSprite(tool));
  caption_->SetText(Toolbox::Instance->ToolCaption(tool));
}

void GhostAreaAutomoverButton::SetGhostAsAutomover(GhostType automoverType) {
  GhostArea& area = *Owner().GetInParents<GhostArea>(Reach::InactiveToo);
  // Read before the buttons are closed, because SetAutoMoverButtonsActive(nullptr, false) clears
  // the target.
  GuidesGhost* ghost = area.TargetGhost();
  area.SetAutoMoverButtonsActive(nullptr, false);
  if (ghost) ghost->SetType(automoverType, true);
  TooltipHandler::HideTooltip();
}

}  // namespace brindlow
