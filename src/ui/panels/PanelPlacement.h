#pragma once

#include "engine/math/Types.h"

namespace brindlow {

class BasePanelBehaviour;

// A place for a panel that hides neither the menu nor the model. Metres from the eyes: right, up, ahead.
inline constexpr engine::Vec3 kBelowView(0, -0.45f, 0.95f);

void PlaceFromEyes(BasePanelBehaviour& panel, engine::Vec3 fromEyes);  // by the direction in which the user faces
void StepAsideForMenu(BasePanelBehaviour& panel);  // to the right of its column, if the panel would hide that
void StepAsideFor(BasePanelBehaviour& panel, const BasePanelBehaviour& neighbour);  // to its right, in the same way
// From now on the panel opens there.
void SetOpeningPlace(BasePanelBehaviour& panel, engine::Vec3 fromEyes);
// From now on the panel opens to the right of the menu's column whenever it would hide the menu.
void OpenBesideMenu(BasePanelBehaviour& panel);
// From now on the panel opens at the right of the view, so that menu and model stay free. A panel that would hide it
// there steps back, and it takes that one's place.
void OpenBesideView(BasePanelBehaviour& panel);

}  // namespace brindlow
