#pragma once

namespace brindlow {

class BasePanelBehaviour;

// From now on the panel opens to the side of the user's view, so that it hides neither the menu nor what it controls.
void OpenBesideView(BasePanelBehaviour& panel, float degreesToTheRight);

}  // namespace brindlow
