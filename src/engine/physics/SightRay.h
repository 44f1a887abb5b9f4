#pragma once

#include "engine/physics/Physics.h"
#include "engine/render/SectionCut.h"

namespace engine {

// As Physics::CastRay, for whoever points at what is seen: passes what the section box, plane or sphere has removed,
// and meets the insides that it lays open.
std::optional<RayHit> CastSightRay(const Ray& ray, float length, LayerMask layers = {},
                                   const SectionCut& cut = SectionCut::Current());

}  // namespace engine
