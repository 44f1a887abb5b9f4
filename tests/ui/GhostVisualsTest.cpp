/*
 * Checks the ghost's pulsing material and the trail that runs to it from the part, by running a
 * small world frame by frame with chosen time steps. The fixture builds part and ghost anew for
 * each test; a test then calls Initialise before it enables the visuals. No real time passes, so
 * seconds here are sums of steps.
 */
#include "ui/ghosts/GhostVisuals.h"

#include <gtest/gtest.h>

#include "engine/core/World.h"
#include "engine/math/Math.h"
#include "engine/physics/Collider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/MeshShapes.h"
#include "engine/render/TrailRenderer.h"
#include "model/ObjectDuplicator.h"
#include "ui/space/GlobalMaterialsManager.h"

namespace brindlow {
namespace {

using namespace engine;

// A cube of 1 m, and its ghost 3 m to the right.
class GhostVisualsTest : public testing::Test {
 protected:
  GhostVisualsTest() {
    // The curve rises from 0 to 1 at 0.5 and falls back to 0 at 1.
    FromText("0 0; 0.5 1; 1 0", world.Create("Materials")->Add<GlobalMaterialsManager>()->PulseCurve);
    part->SetLayer(kCadModelLayer);
    part->Add<MeshRenderer>()->Show(shapes::SharedBox(), Material::Opaque());
    ghost = ObjectDuplicator::DuplicateObject(*part, true, shared);
    ghost->SetLayer(kCadModelLayer);
    ghost->SetPosition({3, 0, 0});
    visuals = ghost->Add<GhostVisuals>();
  }
  const Material& GhostMaterial() const { return *ghost->Get<MeshRenderer>()->SharedMaterial(); }

  // Must stay above the part, whose initialiser calls it: members are built in the order of their
  // declaration.
  World world;
  std::shared_ptr<Material> shared = Material::SeeThrough({0, 1, 1, 0.5f});
  SceneObject* part = world.Create("Part");
  SceneObject* ghost;
  GhostVisuals* visuals;
};

TEST_F(GhostVisualsTest, ATrailRunsFromThePartToTheGhostWithEachPulseAtAnyFrameRate) {
  visuals->Initialise(*part, *ghost, true);
  const TrailRenderer* trail = ghost->GetBelow<TrailRenderer>();
  // A fine and a coarse step must give the same number of pulses.
  for (const double step : {1.0 / 90, 1.0 / 11}) {
    visuals->EnableVisuals(*part, *ghost);
    EXPECT_NEAR(trail->Owner().Position().x, 0.5f, 1e-4f) << "on the side of the part that faces the ghost";
    int arrivals = 0;
    // Three full rounds would take over 12 s, so stopping at 11.9 s leaves room for the third
    // arrival but not for a fourth pulse.
    for (double time = 0; time < 11.9; time += step) {  // a pulse and its pause take a little over 4 s
      const bool wasShown = trail->IsEnabled();
      world.RunFrame(step);
      // An arrival is the frame in which the trail goes from shown to hidden. The cube's half
      // width is 0.5, so it should then be near 3 - 0.5 = 2.5.
      if (!wasShown || trail->IsEnabled()) continue;
      ++arrivals;
      EXPECT_NEAR(trail->Owner().Position().x, 2.5f, 0.15f);
    }
    EXPECT_EQ(arrivals, 3) << step;
  }
  visuals->EnableVisuals(*part, *ghost);
  visuals->EnableLine();
  visuals->DisableVisuals();
  // These 10 s span more than two rounds, so a pulse still pending after DisableVisuals would
  // show.
  for (int frame = 0; frame < 100; ++frame) {
    world.RunFrame(0.1);
    ASSERT_FALSE(trail->IsEnabled());
  }
}

TEST_F(GhostVisualsTest, PulsesMaterialsOfItsOwnOnlyWhileEnabled) {
  visuals->Initialise(*part, *ghost, false);
  for (int frame = 0; frame < 60; ++frame) world.RunFrame(0.1);  // beyond the curve's end
  EXPECT_EQ(GhostMaterial().MainColor().a, 0.5f);

  visuals->EnableVisuals(*part, *ghost);
  float least = 1, most = 0;
  // The 5 s exceed one pulse with its pause, so both extremes are met.
  for (int frame = 0; frame < 50; ++frame) {
    world.RunFrame(0.1);
    least = std::min(least, GhostMaterial().MainColor().a);
    most = std::max(most, GhostMaterial().MainColor().a);
  }
  EXPECT_NEAR(least, 0.01f, 0.005f);
  EXPECT_NEAR(most, 0.15f, 0.005f);
  EXPECT_EQ(GhostMaterial().GetColor("_EmissionColor").g, 0);
  // The ghost must pulse a copy: a change to the shared material would show on whatever else uses
  // it.
  EXPECT_EQ(shared->MainColor().a, 0.5f);

  visuals->SetAllCollidersActiveState(false);
  EXPECT_FALSE(ghost->Get<Collider>()->IsEnabled());
}

}  // namespace
}  // namespace brindlow
