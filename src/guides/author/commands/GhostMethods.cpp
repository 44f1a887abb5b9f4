/*
 * Adds ghosts to a parent on this step or the previous one, and switches link automovers through
 * an assembly's top node.
 */
#include "guides/author/commands/GhostMethods.h"

#include "guides/hands/GuidesManipulationHandler.h"
#include "guides/objects/GhostParent.h"
#include "guides/objects/GuideAssembly.h"
#include "guides/objects/GuideAssemblyNode.h"
#include "guides/ui/GuidesUI.h"
#include "guides/ui/StepPanel.h"

namespace brindlow {

void GhostMethods::AddGhost(GhostParent& parent) {
  GuidesManipulationHandler::EndManipulation();
  parent.CreateGhost(true);
  // Adding a ghost on the previous step doesn't rewrite this panel.
  GuidesUI::StepPanel()->WriteActionsRequiredPanel();
}

void GhostMethods::AddGhostOnPreviousStep(GhostParent& parent) {
  GuidesManipulationHandler::EndManipulation();
  parent.CreateGhostOnPreviousStep();
}

// Does nothing for an assembly without a top node.
void GhostMethods::SetLinkAutomoversOn(GuideAssembly& assembly, bool isOn) {
  if (GuideAssemblyNode* top = assembly.TopNode()) top->SetLinkAutomoversState(isOn, true);
}

}  // namespace brindlow
