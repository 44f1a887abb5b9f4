#pragma once

namespace brindlow {

class GhostParent;
class GuideAssembly;

// An author's commands on ghosts. Adding one ends a running manipulation.
namespace GhostMethods {

void AddGhost(GhostParent& parent);
void AddGhostOnPreviousStep(GhostParent& parent);
void SetLinkAutomoversOn(GuideAssembly& assembly, bool isOn);

}  // namespace GhostMethods

}  // namespace brindlow
