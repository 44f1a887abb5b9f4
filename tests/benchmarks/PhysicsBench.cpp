// A pointer in a model of 20,000 parts with 500 triangles each, 10 million in all.
#include "../engine/physics/Scenery.h"
#include "Bench.h"
#include "engine/physics/SphereCollider.h"
#include "engine/render/MeshShapes.h"

using namespace engine;

namespace {

constexpr int kParts = 20'000;

void CastAtModel(std::mt19937& random, int rays) {
  for (int i = 0; i < rays; ++i) {
    // The origin lies 35 from the middle. The direction is normalised so that the limit of 100 is
    // a distance.
    const Vec3 origin = glm::normalize(RandomVector(random, 1)) * 35.f;
    bench::Use(Physics::CastRay({origin, glm::normalize(RandomVector(random, 12) - origin)}, 100));
  }
}

}  // namespace

FIGURES(Rays, {"physics.firstRay", "ms", 8}, {"physics.ray", "ms", 0.05}, {"physics.moveSome", "ms", 0.5},
        {"physics.moveAll", "ms", 3}, {"physics.trigger", "ms", 0.2}) {
  World world;
  std::mt19937 random(1);
  // The root stays inactive until all parts are below it, so that they become active together and
  // not one by one.
  SceneObject* root = world.CreateInactive("model");
  std::vector<SceneObject*> parts;
  for (int i = 0; i < kParts; ++i) {
    parts.push_back(world.Create("part", root));
    parts.back()->SetLocalPose(RandomVector(random, 20), FromAngles(RandomVector(random, 180)));
    const auto ball = std::make_shared<Mesh>("ball", shapes::Sphere(0.4f, 22));  // each has its own
    parts.back()->Add<MeshCollider>()->SetMesh(ball);
  }
  root->SetActive(true);
  // Timed once and not as a best of several, because a second ray would find the preparations of
  // the first one done.
  const Stopwatch watch;
  CastAtModel(random, 1);
  bench::Report("physics.firstRay", watch.Milliseconds());

  // The rays and pauses last at least 1.5 seconds, which gives background work on the meshes time
  // to end before single rays are timed.
  for (int i = 0; i < 300; ++i) {
    CastAtModel(random, 100);
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
  }
  bench::Report("physics.ray", bench::BestOf(10, [&] { CastAtModel(random, 1000); }) / 1000);

  bench::Report("physics.moveSome", bench::BestOf(20, [&] {
                  // One part in a hundred moves: 0, 100, 200 and so on to 19,900. The ray
                  // afterwards brings the cost of taking in the moves into the figure.
                  for (int i = 0; i < kParts / 100; ++i) parts[i * 100]->SetLocalPosition(RandomVector(random, 20));
                  CastAtModel(random, 1);
                }));
  float way = 0;
  bench::Report("physics.moveAll", bench::BestOf(20, [&] {
                  // The height grows with each run, so that every run is a real move and not the
                  // same position set again.
                  root->SetPosition({0, way += 0.01f, 0});
                  CastAtModel(random, 1);
                }));

  // A volume that goes with the user's head through the parts, at rest otherwise.
  auto* volume = world.Create("volume")->Add<SphereCollider>();
  volume->SetIsTrigger(true);
  // An untimed frame takes in the new volume first.
  world.RunFrame(0.01);
  bench::Report("physics.trigger", bench::BestOf(20, [&] {
                  volume->Owner().SetPosition(RandomVector(random, 10));
                  world.RunFrame(0.01);
                }));
}
