#pragma once

#include "engine/math/Types.h"

namespace brindlow {

class BasePanelBehaviour;

// Places for a panel that hide neither the menu nor the model. Metres from the eyes: right, up, ahead.
inline constexpr engine::Vec3 kBesideView(0.64f, -0.15f, 1.2f);
inline constexpr engine::Vec3 kBelowView(0, -0.45f, 0.95f);

void PlaceFromEyes(BasePanelBehaviour& panel, engine::Vec3 fromEyes);  // by the direction in which the user faces
void StepAsideForMenu(BasePanelBehaviour& panel);  // to the right of its column, if the panel would hide that
void StepAsideFor(BasePanelBehaviour& panel, const BasePanelBehaviour& neighbour);  // to its right, in the same way
// From now on the panel opens there.
void SetOpeningPlace(BasePanelBehaviour& panel, engine::Vec3 fromEyes);
// From now on the panel opens to the right of the menu's column whenever it would hide the menu.
void OpenBesideMenu(BasePanelBehaviour& panel);

}  // namespace brindlow
