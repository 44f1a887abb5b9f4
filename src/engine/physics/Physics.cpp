/*
 * Hands the static queries to the one PhysicsScene, after turning a sphere or box into a Hull.
 */
#include "engine/physics/Physics.h"

#include "engine/physics/PhysicsScene.h"

namespace engine {

std::optional<RayHit> Physics::CastRay(const Ray& ray, float length, LayerMask layers) {
  return PhysicsScene::Get().CastRay(ray, length, layers, nullptr);
}

std::vector<Collider*> Physics::OverlapSphere(Vec3 centre, float radius, LayerMask layers) {
  return PhysicsScene::Get().Overlap(Hull::Sphere(centre, radius), layers);
}

std::vector<Collider*> Physics::OverlapBox(Vec3 centre, Vec3 halfSize, Quat rotation, LayerMask layers) {
  Mat3 axes(rotation);
  // Hull::Box spans -1 to 1, so the axes are scaled by half sizes: 2 along x around a centre at 10
  // reaches from 8 to 12.
  return PhysicsScene::Get().Overlap(Hull::Box(Mat4(Vec4(axes[0] * halfSize.x, 0), Vec4(axes[1] * halfSize.y, 0),
                                                    Vec4(axes[2] * halfSize.z, 0), Vec4(centre, 1))),
                                     layers);
}

void Physics::CatchUp() {
  PhysicsScene::Get().Update();
}

}  // namespace engine
