#pragma once

#include <optional>

#include "engine/physics/Physics.h"
#include "engine/ui/PointerRay.h"

namespace engine {

// The collider of the panel itself, such as its title bar's, that the ray meets at or just before the panel's surface.
// All other colliders are ignored: this is for panels that are drawn on top of the scene.
std::optional<RayHit> PanelColliderAt(const PointerHit& panel, const Ray& ray, LayerMask layers = {});

}  // namespace engine
