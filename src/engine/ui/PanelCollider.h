#pragma once

#include <optional>

#include "engine/physics/Physics.h"
#include "engine/ui/PointerRay.h"

namespace engine {

// The panel's own collider, such as that of its title bar, through which the ray reaches it. Whatever else stands in
// the way is passed over: this is for panels that are drawn on top of the scene.
std::optional<RayHit> PanelColliderAt(const PointerHit& panel, const Ray& ray, LayerMask layers = {});

}  // namespace engine
