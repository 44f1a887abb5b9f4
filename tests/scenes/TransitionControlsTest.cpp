/*
 * Works the transition controls on a large model and judges them by the number of parts whose
 * renderers the cells have switched off. The counts are compared with each other, not with fixed
 * numbers, so the model may change as long as some parts lie out of reach from its middle.
 */
#include "../support/WholeProgramTest.h"
#include "engine/core/World.h"
#include "engine/ui/Slider.h"
#include "scenes/transition/QuadTreeItem.h"
#include "scenes/transition/QuadTreeManager.h"
#include "scenes/transition/TransitionInterfaceManager.h"

using namespace brindlow;
using namespace engine;

namespace {

using TransitionControlsTest = WholeProgramTest;

TEST_F(TransitionControlsTest, TheMenuDecidesHowMuchOfTheHallIsDrawn) {
  program.OpenModel("Production hall");
  const auto& grid = *World::Get().Find<QuadTreeManager>();
  const auto partsOff = [&] {
    driver.WaitUntilIdle();  // so many contacts are found over several frames
    driver.RunFrames(30);
    return std::ranges::count_if(grid.Owner().GetAllBelow<QuadTreeItem>(), &QuadTreeItem::RendererDisabled);
  };
  driver.Wait(3);
  EXPECT_EQ(partsOff(), 0) << "it stands beyond the outer radius, and must be seen until the user has come to it";
  const Vec3 middle = grid.Owner().Position();
  driver.StandAt({middle.x, 0, middle.z});
  driver.WaitFor(
      "the cells", [&] { return !grid.IsBuilding(); }, 60);
  // The search includes inactive objects, so the slider is found even while its menu is closed.
  Slider& outer = *World::Get().FindObject("OuterRadius", Reach::InactiveToo)->Get<Slider>();
  TransitionInterfaceManager& controls = *TransitionInterfaceManager::Instance;

  const auto atFirst = partsOff();
  EXPECT_GT(atFirst, 0);
  outer.SetValue(30);
  const auto drawnIn = partsOff();
  EXPECT_GT(drawnIn, atFirst) << "the outer radius takes the inner one along";
  controls.OnTransitionModeChangedOverride(false);
  EXPECT_EQ(partsOff(), 0);
  controls.OnTransitionModeChangedOverride(true);
  EXPECT_EQ(partsOff(), drawnIn);

  // A call with 20 after one with 50 leaves the maximum at 500. The reset brings back 200 and also
  // the first radii, as the unchanged count of parts shows.
  controls.SetInnerOuterLimits(50);
  controls.SetInnerOuterLimits(20);
  EXPECT_EQ(outer.Maximum(), 500);
  controls.ResetInnerOuterLimits();
  EXPECT_EQ(outer.Maximum(), 200);
  EXPECT_EQ(partsOff(), atFirst);
}

}  // namespace
