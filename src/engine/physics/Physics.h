#pragma once

#include <optional>
#include <vector>

#include "engine/core/Layers.h"
#include "engine/core/Ref.h"
#include "engine/core/SceneObject.h"
#include "engine/math/Types.h"

namespace engine {

class Collider;

struct RayHit {
  Vec3 point{0};
  Vec3 normal{0};      // of the face, towards its front
  float distance = 0;  // along the ray
  int triangle = -1;   // of a mesh: its corners are the mesh's indices from 3 * triangle; -1 for other colliders
  Ref<Collider> collider;
  Ref<SceneObject> object;
};

// Queries of the scene's colliders. They see every change made before the call. Colliders that are disabled or lie on
// inactive objects are never found, nor are trigger volumes. Main thread only.
class Physics {
 public:
  // The nearest hit. A ray passes through the back of a mesh's faces and out of solids it begins in, and
  // never hits the layer "Ignore Raycast".
  static std::optional<RayHit> CastRay(const Ray& ray, float length, LayerMask layers = {});

  // All that touch the sphere or box, in the order in which they were first enabled. Meshes are hollow.
  static std::vector<Collider*> OverlapSphere(Vec3 centre, float radius, LayerMask layers = {});
  static std::vector<Collider*> OverlapBox(Vec3 centre, Vec3 halfSize, Quat rotation, LayerMask layers = {});

  // Registers new and moved colliders now instead of in the next query, so that a time slice includes what its work
  // causes.
  static void CatchUp();
};

}  // namespace engine
