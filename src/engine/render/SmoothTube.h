#pragma once

#include <span>

#include "engine/render/Mesh.h"

namespace engine {

struct TubeProfile {
  float radius = 0.5f;
  int sides = 12;
  float segmentsPerMetre = 100;  // fewer along a path of more than 50,000 such segments
};

// A closed tube along a smooth spline through all the points. Empty for fewer than two different ones. Any thread.
MeshData SmoothTube(std::span<const Vec3> points, const TubeProfile& profile);

}  // namespace engine
