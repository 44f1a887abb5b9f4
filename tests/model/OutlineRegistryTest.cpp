/*
 * Checks who keeps an outline switched on: scoped holders, the registry in ActiveOutlineEffects,
 * or both at once. Thing is a minimal outlinable component whose outline can be asked for its
 * state.
 */
#include <gtest/gtest.h>

#include "engine/core/World.h"
#include "model/outline/ActiveOutlineEffects.h"
#include "model/outline/ScopedOutline.h"

namespace brindlow {
namespace {

using namespace engine;

class Thing : public Component, public IOutlinable {
 public:
  std::string Name() const override { return Owner().Name(); }
  // Runs at every query, so the tests rely on getting back the outline that is already there.
  OutlineExt* Outline() override { return OutlineExt::AddSwitchedOff(Owner()); }
  bool IsDrawnOutlined() { return Outline()->IsEnabled(); }
};

class OutlineRegistryTest : public testing::Test {
 protected:
  World world;
  Thing* pump = world.Create("Pump")->Add<Thing>();
  Thing* valve = world.Create("Valve")->Add<Thing>();
};

TEST_F(OutlineRegistryTest, AScopedOutlineEndsWithItsLastHolder) {
  ScopedOutline hovered(pump, Color{1, 0, 0});
  {
    const ScopedOutline grabbed(pump, Color{0, 1, 0});
    // The second holder does not recolour an outline that is already shown.
    EXPECT_EQ(pump->Outline()->OutlineColor(), (Color{1, 0, 0}));
  }
  // The new holder exists before the old one is let go, so the outline has no moment without a
  // holder.
  hovered = ScopedOutline(pump);
  EXPECT_TRUE(pump->IsDrawnOutlined());
  hovered = ScopedOutline(valve);
  EXPECT_FALSE(pump->IsDrawnOutlined());
  EXPECT_TRUE(valve->IsDrawnOutlined());

  ActiveOutlineEffects::Add(valve, true);
  hovered = ScopedOutline(pump);
  EXPECT_TRUE(valve->IsDrawnOutlined()) << "the user's own outline stays";
  // The holder outlives its object here, and Reset must cope with that.
  world.DestroyNow(&pump->Owner());
  hovered.Reset();
}

TEST_F(OutlineRegistryTest, AChangeOfTheManipulationStateSwitchesOutlinesOffForAMoment) {
  Thing* gone = world.Create("Gone")->Add<Thing>();
  for (Thing* thing : {pump, valve, gone}) ActiveOutlineEffects::Add(thing, false);
  Event<bool> stateChanged;
  ActiveOutlineEffects::MonitorManipulationChanges(true, stateChanged);
  stateChanged(true);
  // The outline is off for now but stays registered, which is how it can come back later.
  EXPECT_FALSE(pump->IsDrawnOutlined());
  EXPECT_TRUE(ActiveOutlineEffects::Contains(pump));

  // One leaves the registry and one is destroyed during the pause; its end must switch on neither.
  ActiveOutlineEffects::Remove(valve, false);
  world.DestroyNow(&gone->Owner());
  for (int frame = 0; frame < 3; ++frame) world.RunFrame(0.05);
  EXPECT_TRUE(pump->IsDrawnOutlined());
  EXPECT_FALSE(valve->IsDrawnOutlined());

  // No longer listening, so the next signal must leave the outline alone.
  ActiveOutlineEffects::MonitorManipulationChanges(false, stateChanged);
  stateChanged(false);
  EXPECT_TRUE(pump->IsDrawnOutlined());
}

}  // namespace
}  // namespace brindlow
