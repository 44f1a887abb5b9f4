// Small meshes and scenes for the tests and benchmarks of the physics queries.
#pragma once

#include <random>

#include "engine/core/World.h"
#include "engine/math/Math.h"
#include "engine/physics/MeshCollider.h"

namespace engine {

// A closed box from -1 to 1 whose faces look outwards, each of many small triangles.
inline std::shared_ptr<Mesh> BoxMesh(int cells = 1) {
  std::vector<Vertex> vertices;
  std::vector<uint32_t> indices;
  for (int face = 0; face < 6; ++face) {
    const int axis = face % 3;
    const float side = face < 3 ? 1.f : -1.f;
    const auto first = static_cast<uint32_t>(vertices.size());
    for (int i = 0; i <= cells; ++i)
      for (int k = 0; k <= cells; ++k) {
        Vertex vertex;
        vertex.position[axis] = side;
        vertex.position[(axis + 1) % 3] = 2.f * i / cells - 1;
        vertex.position[(axis + 2) % 3] = (2.f * k / cells - 1) * side;
        vertices.push_back(vertex);
      }
    for (int i = 0; i < cells; ++i)
      for (int k = 0; k < cells; ++k) {
        const uint32_t corner = first + i * (cells + 1) + k;
        const uint32_t next = corner + cells + 1;
        for (uint32_t index : {corner, next, corner + 1, corner + 1, next, next + 1}) indices.push_back(index);
      }
  }
  return std::make_shared<Mesh>("box", MeshData::Take(std::move(vertices), std::move(indices)));
}

inline Vec3 RandomVector(std::mt19937& random, float size) {
  std::uniform_real_distribution<float> number(-size, size);
  return {number(random), number(random), number(random)};
}

// Parts of all sizes and directions, some of them mirrored, below one root.
inline std::vector<MeshCollider*> Scatter(SceneObject* root, int count, const std::shared_ptr<Mesh>& mesh, int seed) {
  std::mt19937 random(seed);
  std::vector<MeshCollider*> parts;
  for (int i = 0; i < count; ++i) {
    SceneObject* part = World::Get().Create("part", root);
    part->SetLocalPose(RandomVector(random, 12), FromAngles(RandomVector(random, 180)));
    part->SetLocalScale(RandomVector(random, 0.5f) + Vec3(i % 5 ? 0.6f : -0.6f, 0.6f, 0.6f));
    parts.push_back(part->Add<MeshCollider>());
    parts.back()->SetMesh(mesh);
  }
  return parts;
}

}  // namespace engine
