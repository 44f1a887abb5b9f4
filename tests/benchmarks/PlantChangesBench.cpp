// What tools do to all 20,000 parts of the plant at once.
#include <random>

#include "engine/math/Math.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/Renderable.h"
#include "engine/scene/Copy.h"
#include "PlantLoad.h"
#include "shell/SceneObjectExtensions.h"

using namespace engine;
using brindlow::PlantLoad;

namespace {

// From above the plant to places on its floor.
void CastRays(const Bounds& plant, int count) {
  // The generator is made anew with the same seed, so each call with the same plant and count
  // casts the same rays. The rays of Settle thus prepare the very parts that the timed rays meet.
  std::mt19937 random(1);
  std::uniform_real_distribution<float> share;
  const auto place = [&](float y) {
    return Vec3(Lerp(plant.min.x, plant.max.x, share(random)), y, Lerp(plant.min.z, plant.max.z, share(random)));
  };
  for (int i = 0; i < count; ++i) {
    // Each ray starts one unit above the highest point, so that it begins outside the plant.
    const Vec3 from = place(plant.max.y + 1);
    bench::Use(Physics::CastRay({from, Normalized(place(plant.min.y) - from)}, 1000));
  }
}

// Until the workers have built their search trees.
void Settle(PlantLoad& load, const Bounds& plant) {
  // The pauses alone make this at least half a second. The rays are cast in every round, so that
  // parts they meet are asked for while the workers run.
  for (int i = 0; i < 100; ++i) {
    load.Frame();
    CastRays(plant, 200);
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
  }
}

std::vector<SceneObject*> MakeCells(const Bounds& plant) {
  constexpr int kSide = 20;
  constexpr float kCellSize = 10;
  std::vector<SceneObject*> cells;
  for (int i = 0; i < kSide * kSide; ++i) {
    SceneObject* cell = cells.emplace_back(World::Get().CreateInactive("Cell"));
    // The 400 cells form a square of 20 by 20. Cell 0 lies at (-100, -100) from the centre and
    // cell 399 at (90, 90), as 19 - 10 = 9.
    cell->SetPosition(plant.Centre() + Vec3(i % kSide - kSide / 2, 0, i / kSide - kSide / 2) * kCellSize);
    auto* box = cell->Add<BoxCollider>();
    box->SetSize({kCellSize, plant.Size().y, kCellSize});
    box->SetIsTrigger(true);
    box->SetTestsBoundsOnly(true);
    box->SetTriggerLayers(LayerMask::Of(kCadModelLayer));
    cell->SetActive(true);
  }
  return cells;
}

}  // namespace

FIGURES(Churn, {"physics.rayAfterChurn", "ms", 0.05}) {
  PlantLoad load;
  load.Finish();
  const Bounds plant = brindlow::TransformExtensions::RendererBounds(&load.Model());
  // A copy is added, destroyed at once and added again, with time to settle after each addition.
  // The rays are then timed in a scene that has had 20,000 parts taken out and put in, and holds
  // the plant twice.
  SceneObject* copy = Copy(load.Model());
  Settle(load, plant);
  World::Get().DestroyNow(copy);
  Copy(load.Model());
  Settle(load, plant);
  bench::Report("physics.rayAfterChurn", bench::BestOf(10, [&] { CastRays(plant, 200); }) / 200);
}

FIGURES(Cells, {"physics.cellsIdle", "ms", 0.5}, {"physics.cellsMoving", "ms", 8}) {
  PlantLoad load;
  load.Finish();
  const Bounds plant = brindlow::TransformExtensions::RendererBounds(&load.Model());
  const std::vector<SceneObject*> cells = MakeCells(plant);
  Settle(load, plant);
  bench::Report("physics.cellsIdle", bench::BestOf(20, [&] {
                  // The cells are given a rotation that changes nothing, so this figure shows the
                  // cost of writing to them without a move.
                  for (SceneObject* cell : cells) cell->SetRotation(kNoRotation);
                  World::Get().RunFrame(0.01);
                }));
  bench::Report("physics.cellsMoving", bench::BestOf(20, [&] {
                  // The step is added to the present position, so all parts move in every run.
                  load.Model().SetPosition(load.Model().Position() + Vec3(0.05f, 0, 0.02f));
                  World::Get().RunFrame(0.01);
                }));
}

FIGURES(Override, {"render.override", "ms", 11}) {
  PlantLoad load;
  load.Finish();
  const auto parts = load.Model().GetAllBelow<Renderable>();
  const PropertyId glow("_EmissionColor");
  double best = std::numeric_limits<double>::max();
  for (int i = 0; i < 5; ++i) {
    // Each BestOf runs once, because the overrides have to be cleared between runs and that must
    // stay out of the time.
    best = std::min(best, bench::BestOf(1, [&] {
                      for (Renderable* part : parts) part->SetOverride(glow, {0.2f, 0.1f, 0, 1});
                    }));
    for (Renderable* part : parts) part->ClearOverrides();
  }
  bench::Report("render.override", best);
}
