/*
 * Holds two running totals for the whole program, created at zero on the first call of Instance.
 * Adding and removing both end in SetTriangleValues, which replaces the pair.
 */
#pragma once

#include <cstdint>

namespace brindlow {

// How many triangles the loaded models have: each mesh counted once, and as placed.
class TriangleCountManager {
 public:
  static TriangleCountManager& Instance() {
    static TriangleCountManager instance;
    return instance;
  }

  int32_t TrianglesTotal() const { return trianglesTotal_; }
  int32_t TrianglesInstanced() const { return trianglesInstanced_; }
  void SetTriangleValues(int32_t triangles, int32_t instancedTriangles) {
    trianglesTotal_ = triangles;
    trianglesInstanced_ = instancedTriangles;
  }
  void AddTriangleValues(int32_t triangles, int32_t instancedTriangles) {
    SetTriangleValues(trianglesTotal_ + triangles, trianglesInstanced_ + instancedTriangles);
  }
  // Must get the same counts that were added: after adding 100 and 300, removing 100 and 300
  // restores the former totals.
  void RemoveTriangleValues(int32_t triangles, int32_t instancedTriangles) {
    AddTriangleValues(-triangles, -instancedTriangles);
  }

 private:
  int32_t trianglesTotal_ = 0;
  int32_t trianglesInstanced_ = 0;
};

}  // namespace brindlow
