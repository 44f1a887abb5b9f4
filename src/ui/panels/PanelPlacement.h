#pragma once

#include "engine/math/Types.h"

namespace engine {
class SceneObject;
}

namespace brindlow {

class BasePanelBehaviour;

// A place for a panel that hides neither the menu nor the model. Metres from the eyes: right, up, ahead.
inline constexpr engine::Vec3 kBelowView(0, -0.45f, 0.95f);

void PlaceFromEyes(BasePanelBehaviour& panel, engine::Vec3 fromEyes);  // by the direction in which the user faces
void StepAsideForMenu(BasePanelBehaviour& panel);  // to the right of its column, if the panel would hide that
void StepAsideFor(BasePanelBehaviour& panel, const BasePanelBehaviour& neighbour);  // to its right, in the same way
void StepAsideFor(BasePanelBehaviour& panel, const engine::Bounds& thing);  // to its right, if it would hide the panel
// When the menu opens that many metres before the eyes: free panels that would hide its column, or anything of the
// model browser, move behind it along the line of sight.
void SendPanelsBehindMenu(float menuDistance);
// How far the panels that hang beside the menu's column must step back so that none lies over the model browser,
// which is wider. 0 while that isn't shown.
float StepBehindBrowser(const engine::SceneObject& carrying);
// From now on the panel opens there.
void SetOpeningPlace(BasePanelBehaviour& panel, engine::Vec3 fromEyes);
// From now on the panel opens to the right of the menu's column whenever it would hide the menu.
void OpenBesideMenu(BasePanelBehaviour& panel);
// From now on the panel opens at the right of the view, so that menu and model stay free. A panel that would hide it
// there steps back, and it takes that one's place.
void OpenBesideView(BasePanelBehaviour& panel);

}  // namespace brindlow
