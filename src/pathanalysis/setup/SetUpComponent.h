#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/math/Types.h"

namespace engine {
class Sprite;
}

// What motion analysis and animations both do with a layout's component.
namespace brindlow {

class ComponentInstance;
class GhostVisuals;

namespace SetUpComponent {

std::string Name(const ComponentInstance& component);
std::shared_ptr<engine::Sprite> Thumbnail(const ComponentInstance& component);          // none when its file has none
std::vector<ComponentInstance*> OtherGroupMembers(const ComponentInstance& component);  // those not swapped out

// A ghost where the component stands now, named `kind` + " GHOST: (its name)". Its colliders are off.
GhostVisuals* MakeGhost(ComponentInstance& component, const std::string& kind);

void ShowOutline(ComponentInstance& component, const engine::Color& colour, float width);
void SetOutlineColour(ComponentInstance& component, const engine::Color& colour);
void HideOutline(ComponentInstance& component);

// Ends grabs of the component and removes it from the layout's manipulation box, which would otherwise keep moving it.
void Release(ComponentInstance& component);
// Sets the world pose and publishes it.
void Move(ComponentInstance& component, const engine::Pose& pose);
// Sets the pose in the layout, whatever holds the component now, and publishes nothing.
void Place(ComponentInstance& component, const engine::Pose& poseInLayout);

}  // namespace SetUpComponent
}  // namespace brindlow
