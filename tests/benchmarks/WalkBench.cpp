// Teleporting in the plant: 20,000 parts of 10 million triangles. Its decks are open beams, so it is given floors,
// in which its columns, vessels and pipes leave thousands of holes.
#include "engine/core/World.h"
#include "engine/math/Math.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/MeshShapes.h"
#include "input/locomotion/NavigationBehaviour.h"
#include "input/locomotion/NavigationManager.h"
#include "input/locomotion/TeleportationManager.h"
#include "MeasuredProgram.h"

using namespace brindlow;
using engine::Driver;

namespace {

constexpr int kDirections = 72, kRuns = 5;

void AddFloors() {
  engine::SceneObject* floors = engine::World::Get().Create("Floors");
  for (const float height : {0.05f, 2.9f, 5.7f}) {
    engine::SceneObject* floor = engine::World::Get().Create("Floor", floors);
    floor->SetLayer(engine::kCadModelLayer);
    floor->SetPosition({0, height, 0});
    floor->SetLocalScale({190, 0.1f, 190});
    floor->Add<engine::MeshRenderer>()->SetMesh(engine::shapes::SharedBox());
  }
  NavigationManager::Instance->AddMeshes(floors);
}

// All round, from steeply down to high up. Gives the mean time of a frame's updates, in milliseconds.
double SweepArc(Driver& driver, int& validTargets) {
  const TeleportationManager& teleport = *engine::World::Get().Find<TeleportationManager>();
  const engine::Vec3 place = driver.Require("@head").Position();
  double sum = 0;
  for (int i = 0; i < kDirections; ++i) {
    const engine::Vec3 angles(30 - 10 * static_cast<float>(i % 9), 360.0f * static_cast<float>(i) / kDirections, 0);
    driver.PointAt(place + engine::FromAngles(angles) * engine::kForward * 1000.0f);
    for (int phase = 0; phase <= static_cast<int>(engine::Phase::BeforeRender); ++phase)
      sum += engine::World::Get().PhaseTimes()[phase];
    validTargets += teleport.HasValidTarget();
  }
  return sum / kDirections;
}

}  // namespace

FIGURES(Walk, {"walk.build", "ms", 11}, {"walk.buildTime", "s"}, {"walk.area", "triangles"}, {"walk.aim", "ms", 1}) {
  bench::MeasuredProgram program;
  Driver& driver = program.Driver();
  program.SignIn();
  program.OpenModel("Process plant");
  program.Play("press trigger left\npress menu");

  // The person in its middle, and all of it within the movement bounds.
  engine::SceneObject& plant = driver.Require("ModelHolder");
  plant.SetPosition(plant.Position() * engine::kUp);
  AddFloors();
  program.Play("wait 1\nwait until idle");

  const engine::Stopwatch watch;
  bench::Report("walk.build", program.LongestFrame([&] {
    driver.Press(Driver::Button::Menu);
    if (!NavigationBehaviour::IsTeleportModeOn()) driver.Fail("teleport mode did not start");
    driver.PushThumbstick({0, 1});  // the arc is up when the area appears
    driver.WaitFor(
        "the walkable area", [] { return !NavigationManager::Instance->IsUpdating(); }, 300);
    driver.RunFrames(10);
  }));
  bench::Report("walk.buildTime", watch.Seconds());
  bench::Report("walk.area", driver.Require("Walkable area").Get<engine::MeshRenderer>()->Mesh()->Indices().size() / 3);

  int validTargets = 0;
  double best = std::numeric_limits<double>::max();
  for (int run = 0; run < kRuns; ++run) best = std::min(best, SweepArc(driver, validTargets));
  if (validTargets == 0 || validTargets == kRuns * kDirections) driver.Fail("the arc must meet both floor and parts");
  bench::Report("walk.aim", best);
}
