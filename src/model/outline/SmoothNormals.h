#pragma once

#include <vector>

#include "engine/render/Mesh.h"

namespace brindlow {

// For each vertex the mean direction of the normals at its place; zero where they cancel out. Any thread.
std::vector<engine::PackedDirection> SmoothNormals(std::span<const engine::Vertex> vertices);

}  // namespace brindlow
