#pragma once

#include <memory>
#include <optional>
#include <span>
#include <string_view>

#include "engine/render/Mesh.h"

namespace engine::shapes {

// Plain solids with normals and texture coordinates, centred on the origin.
MeshData Box(Vec3 size = Vec3(1), Color32 color = {});
MeshData Sphere(float radius = 0.5f, int segments = 32);
MeshData Cylinder(float radius = 0.5f, float height = 1, int segments = 32);  // upright, closed
MeshData Cone(float radius = 0.5f, float height = 1, int segments = 32);      // point up, closed
MeshData Torus(float radius = 0.5f, float tubeRadius = 0.1f, int segments = 48, int sides = 16);
MeshData Quad(Vec2 size = Vec2(1));                  // upright, faces -z: readable when looking along z
MeshData Floor(Vec2 size = Vec2(1), int cells = 1);  // level, faces up

// A round tube through the points, with closed ends. Bends follow the points without twisting.
MeshData Tube(std::span<const Vec3> points, float radius, int sides = 12, Color32 color = {});

// "Box", "Sphere", "Cylinder", "Cone", "Torus", "Quad" or "Floor", as scenes call them; none for others.
std::optional<MeshData> ByName(std::string_view name);

// Box, Sphere and Quad of the default size, shared by all who ask.
const std::shared_ptr<Mesh>& SharedBox();
const std::shared_ptr<Mesh>& SharedSphere();
const std::shared_ptr<Mesh>& SharedQuad();

}  // namespace engine::shapes
