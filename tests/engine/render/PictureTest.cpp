#include "Studio.h"

namespace engine {

TEST_F(Studio, Materials) {
  auto floor = std::make_shared<Mesh>("Floor", shapes::Floor({12, 12}));
  Show(floor, Material::Opaque({0.75f, 0.75f, 0.75f}, 0, 0.4f), {0, -0.5f, 0});
  const Color paints[] = {{0.85f, 0.12f, 0.1f}, {0.95f, 0.65f, 0.05f}, {0.1f, 0.35f, 0.7f}, {0.9f, 0.9f, 0.9f}};
  for (int i = 0; i < 4; ++i) Show(shapes::SharedSphere(), Material::Opaque(paints[i], 0, 0.2f + 0.22f * i), {i * 1.2f - 1.8f, 0, 0});
  const Color metals[] = {{0.77f, 0.78f, 0.78f}, {0.91f, 0.78f, 0.42f}, {0.95f, 0.64f, 0.54f}, {0.5f, 0.5f, 0.52f}};
  for (int i = 0; i < 4; ++i) Show(shapes::SharedSphere(), Material::Opaque(metals[i], 1, 0.5f + 0.15f * i), {i * 1.2f - 1.8f, 0, 1.3f});
  auto cylinder = std::make_shared<Mesh>("Cylinder", shapes::Cylinder(0.3f, 1.0f, 48));
  Show(cylinder, Material::Opaque({0.77f, 0.78f, 0.78f}, 1, 0.72f), {-2.7f, 0, -0.7f});
  Show(shapes::SharedBox(), Material::SeeThrough({0.3f, 0.6f, 0.8f, 0.3f}), {2.6f, 0, -0.6f});
  auto torus = std::make_shared<Mesh>("Torus", shapes::Torus(0.35f, 0.12f));
  Show(torus, Material::Opaque({0.91f, 0.78f, 0.42f}, 1, 0.8f), {0, -0.35f, -1.3f});
  LookFrom({0.5f, 1.7f, -4.6f}, {0, 0, 0.2f});
  const Image picture = camera->TakePicture({1000, 600});
  picture.SavePng("/tmp/render-1.png");
}

}  // namespace engine
