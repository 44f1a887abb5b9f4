#pragma once

#include "engine/math/Types.h"

namespace engine {

class Light;
class RenderScene;
struct FrameData;
struct Surroundings;

const Light* FindSun(const RenderScene& scene);  // the brightest directional light, or none

// Writes the sun, the ambient and fill light and the point and spot lights nearest to the eye, all scaled by the
// exposure.
void DescribeLighting(FrameData& frame, const RenderScene& scene, const Surroundings& surroundings, Vec3 eye);

}  // namespace engine
