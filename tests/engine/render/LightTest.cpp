/*
 * Checks lamps, a reflection probe and the render scales by reading single pixels or picture
 * sizes. Each test builds its scene through the Studio fixture and compares pictures with each
 * other, so no stored pictures are needed.
 */
#include "engine/render/ReflectionProbe.h"
#include "Studio.h"

namespace engine {

// With 33 pixels each way, 16 is the exact middle.
static Color32 Middle(Camera& camera) {
  return camera.TakePicture({33, 33}).At(16, 16);
}

TEST_F(Studio, LampsLightWhatIsWithinTheirRangeConeAndLayers) {
  Show(shapes::SharedBox(), Material::Opaque({0.5f, 0.5f, 0.5f}, 0, 0));
  LookFrom({0, 0, -3}, {0, 0, 0});
  const int unlit = Middle(*camera).r;
  SceneObject& place = *world.Create("Lamp");
  place.SetPosition({0, 0, -1.5f});
  Light& lamp = *place.Add<Light>();
  const struct {
    LightType type;
    float range, yaw;
    uint32_t layers;
    bool lights;
  } cases[] = {{LightType::Point, 10, 180, ~0u, true}, {LightType::Point, 0.9f, 0, ~0u, false},
               {LightType::Point, 10, 0, 0, false},    {LightType::Spot, 10, 20, ~0u, true},
               {LightType::Spot, 10, 35, ~0u, false},  {LightType::Directional, 0, 0, ~0u, true}};
  lamp.SetIntensity(0.5f);
  // The lamp is 1 m from the box's near side, so a range of 0.9 falls short. A point light shines
  // backwards too, hence the yaw of 180. The spot's cone reaches the middle at 20 degrees but not
  // at 35, and a directional light ignores its range of 0.
  for (const auto& one : cases) {
    SCOPED_TRACE(&one - cases);
    lamp.SetType(one.type);
    lamp.SetRange(one.range);
    lamp.SetLayerMask(one.layers);
    place.SetAngles({0, one.yaw, 0});
    const int gain = Middle(*camera).r - unlit;
    EXPECT_TRUE(one.lights ? gain > 15 : gain == 0) << gain;
  }
}

TEST_F(Studio, MetalMirrorsWhatTheProbeCapturedOnTheRightSide) {
  Show(shapes::SharedSphere(), Material::Opaque({1, 1, 1}, 1, 0.95f));
  auto* probe = world.Create("Probe")->Add<ReflectionProbe>();
  auto paint = std::make_shared<Material>("Unlit");
  paint->SetMainColor({1, 0, 0});
  MeshRenderer* wall = Show(shapes::SharedBox(), paint);
  wall->Owner().SetLocalScale(Vec3(3));
  // Grey has equal red and green, so the difference shows the red wall alone.
  const auto rednessFrom = [&](Vec3 direction) {
    LookFrom(direction * 2.0f, Vec3(0));
    const Color32 pixel = Middle(*camera);
    return pixel.r - pixel.g;
  };
  wall->Owner().SetPosition({-8, -8, -8});
  rednessFrom(kForward);  // the first capture
  // Off the middle of each side of the cube map, so that a mirrored side shows.
  for (const Vec3 side : {Vec3(1, 0.5f, 0.5f), Vec3(-1, 0.5f, 0.5f), Vec3(0.5f, 1, 0.5f), Vec3(0.5f, -1, 0.5f),
                          Vec3(0.5f, 0.5f, 1), Vec3(0.5f, 0.5f, -1)}) {
    // The camera stands between sphere and wall, so the sphere's middle mirrors straight back to
    // the wall.
    wall->Owner().SetPosition(side * 8.0f);
    // The probe still holds the wall at its previous place until it is asked to render again.
    EXPECT_LT(rednessFrom(side), 20);  // not captured yet
    probe->RequestRender();
    EXPECT_GT(rednessFrom(side), 25);
  }
}

TEST_F(Studio, AHeadsetsEyeScaleTakesThePlaceOfTheRenderScale) {
  renderer->SetQuality({.renderScale = 0.5f, .occlusion = 1, .eyeScale = 1.5f});
  Show(shapes::SharedBox(), Material::Opaque({1, 1, 1}));
  renderer->DrawFrame({40, 40});
  EXPECT_EQ(renderer->ReadLastFrame().Width(), 20);
  const EyeView eye;
  const PictureTarget target{.size = {40, 40}};
  renderer->DrawFrame({&eye, 1}, {&target, 1});
  // 40 * 1.5 = 60; with both scales applied it would be 30.
  EXPECT_EQ(renderer->ReadLastFrame().Width(), 60);
}

}  // namespace engine
