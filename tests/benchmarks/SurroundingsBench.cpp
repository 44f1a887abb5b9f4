// Room transition and the minimap on the 20,000-part plant.
#include "engine/core/Tasks.h"
#include "engine/core/World.h"
#include "MeasuredProgram.h"
#include "model/tree/AssemblyManager.h"
#include "model/tree/MeshNodeViewModel.h"
#include "scenes/minimap/MinimapManager.h"
#include "scenes/minimap/MinimapPanel.h"
#include "scenes/transition/QuadTreeItem.h"
#include "scenes/transition/QuadTreeManager.h"
#include "scenes/transition/TransitionInterfaceManager.h"
#include "scenes/transition/TransitionManager.h"
#include "shell/ApplicationManager.h"
#include "shell/SceneObjectExtensions.h"

using namespace brindlow;
using namespace engine;

namespace {

// Without its cells, so that making them can be measured apart from loading.
SceneObject& OpenPlant(bench::MeasuredProgram& program) {
  // Transition mode goes off before the model opens, and the plant is only handed back once
  // loading and the move below have settled.
  program.SignIn();
  ApplicationManager::Instance().SetTransitionMode(false);
  program.OpenModel("Process plant");
  program.Play("wait until idle\nwait 3");
  SceneObject& plant = AssemblyManager::Instance().RootNode()->Owner();
  const Vec3 centre = TransformExtensions::RendererBounds(&plant).Centre();
  // Only x and z are shifted, so the plant keeps its height. With a centre of (10, 3, -4), it
  // moves by (-10, 0, 4).
  plant.SetPosition(plant.Position() - Vec3(centre.x, 0, centre.z));  // around the person
  program.Play("wait until idle\nwait 1");
  return plant;
}

// The cells hear of their parts over several frames.
void WaitUntilMostPartsAreOff(Driver& driver, const SceneObject& plant) {
  // The list is gathered once and only the count is repeated, so parts added later wouldn't be
  // counted. At least 15,000 must be off.
  const auto items = plant.GetAllBelow<QuadTreeItem>();
  driver.WaitFor("room transition to switch the far parts off",
                 [&] { return std::ranges::count_if(items, &QuadTreeItem::RendererDisabled) >= 15'000; });
}

}  // namespace

FIGURES(Rooms, {"rooms.build", "ms", 14}, {"rooms.walk", "ms", 5}) {
  bench::MeasuredProgram program;
  Driver& driver = program.Driver();
  SceneObject& plant = OpenPlant(program);
  TransitionInterfaceManager::Instance->SetToggleIsOnState(true);

  // The figure covers making the cells and also the frames afterwards in which the parts are
  // switched off.
  bench::Report("rooms.build", program.LongestFrame([&] {
    OnMainThread(
        [&] { TransitionManager::Instance->Initialise(plant.GetBelow<MeshNodeViewModel>()->RendererBounds(), plant); });
    driver.RunFrames(1);
    driver.WaitFor(
        "the cells", [&] { return !plant.Get<QuadTreeManager>()->IsBuilding(); }, 60);
    WaitUntilMostPartsAreOff(driver, plant);
  }));

  bench::Report("rooms.walk", program.LongestFrame([&] {
    // Each position comes from the step number rather than from the last position, so rounding
    // errors don't add up. The last step, 899, is at about (53.9, 0, 27).
    for (int step = 0; step < 900; ++step) driver.StandAt(Vec3(0.06f, 0, 0.03f) * static_cast<float>(step));
  }));
  // Outside the measurement: the walk only counts if room transition still keeps the far parts off
  // where it ended.
  WaitUntilMostPartsAreOff(driver, plant);
}

// With every part drawn, and all of the plant on the map.
FIGURES(Minimap, {"minimap.refresh", "ms", 5}) {
  // The plant is opened as for the rooms, but no cells are made here, so nothing is switched off
  // by them.
  bench::MeasuredProgram program;
  const SceneObject& plant = OpenPlant(program);
  MinimapManager& minimap = *MinimapManager::Instance;
  minimap.SetMinimapAvailability(true);
  minimap.SetLayoutsSceneryRootSize(*plant.GetBelow<MeshNodeViewModel>());
  minimap.MinimapPanel()->ShowPanel();
  // The panel is shown and in view before the measurement, which then holds only the refresh and
  // the three pans.
  program.Play("look at MinimapPanel\nwait until idle\nwait 1");
  bench::Report("minimap.refresh",
                program.LongestFrame("click MapControls/Pan/Refresh\nclick PanLeft\nclick PanUp\nclick PanRight"));
}
