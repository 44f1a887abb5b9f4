// A layout of 2,000 components of 50 models in the production hall, in the whole application.
#include "../support/SampleLayout.h"
#include "engine/core/Tasks.h"
#include "engine/math/Math.h"
#include "LargeLayout.h"
#include "layout/alignment/AlignableObject.h"
#include "layout/alignment/AlignmentManager.h"
#include "layout/editing/arrange/CopyPasteManager.h"
#include "layout/editing/LayoutBehaviour.h"
#include "layout/editing/ProductionLayoutManager.h"
#include "layout/editing/tools/DrawMeshLineManager.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/groups/GroupingManager.h"
#include "MeasuredProgram.h"

namespace {

using namespace brindlow;
using namespace bench::large_layout;
using engine::Vec3;

// Points at 40 places on the plane z = 5, with x between -4 and 4 and y between 0 and 2. Sine and
// cosine run at different speeds, so the ray wanders over the area. The points are the same on
// each call, which lets a first sweep prepare the second.
void SweepRay(engine::Driver& driver) {
  for (int i = 0; i < 40; ++i)
    driver.PointAt(Vec3(4 * std::sin(i * 0.5f), 1 + std::cos(i * 1.5f), 5), engine::Hand::Right);
}

}  // namespace

// Opens, looks at and saves one layout in a single run. Opening and saving report their longest
// frame, as one long frame is what a user notices; the calm part reports a mean.
FIGURES(Layout, {"layout.open", "ms", 14}, {"layout.frame", "ms", 2}, {"layout.save", "ms", 11}) {
  bench::MeasuredProgram program(bench::MeasuredProgram::Eyes::Two);
  program.SignIn();
  bench::large_layout::Store();
  sample_layout::Find(program);

  const engine::Stopwatch opening;
  // Taken beside the stopwatch because the two differ: the stopwatch gives real time, and the
  // engine's clock gives the frames, reckoned at 90 to the second.
  const double openedAt = engine::Clock::Now();
  bench::Report("layout.open", program.LongestFrame([&] {
    sample_layout::Choose(program);
    sample_layout::WaitUntilOpen(program);
  }));
  fmt::print(stderr, "the layout opened in {:.1f} s: {:.0f} frames\n", opening.Milliseconds() / 1000,
             (engine::Clock::Now() - openedAt) * 90);
  const std::vector<ComponentInstance*> components = BaseComponentManager::Instance->GetComponentInstances();
  if (components.size() != kComponents) throw std::runtime_error("components are missing");

  program.Play("wait 2\nwait until idle");
  SweepRay(program.Driver());  // the parts under the ray get their search trees
  // The same sweep again, now with the search trees in place. Its longest frame is dropped, and
  // the meter's mean is reported.
  program.LongestFrame([&] { SweepRay(program.Driver()); });
  bench::Report("layout.frame", program.Driver().Meter().Mean());

  for (ComponentInstance* component : components)  // so that every pose is written anew
    component->Owner().SetLocalPosition(component->Owner().LocalPosition() + Vec3(0.01f, 0, 0));
  program.Play("wait 1\nwait until idle");
  // Waiting for the message keeps the whole of the saving inside the measured stretch.
  bench::Report("layout.save", program.LongestFrame("include layout-cell Manage Save\nwait for \"Saved as *\" 60"));
}

// Groups 100 components, drags them by one member, then copies that member and pastes. The paste
// has to bring the whole group along.
FIGURES(Grab, {"grab.frame", "ms", 5}, {"grab.paste", "ms", 14}) {
  constexpr int kGrouped = 100;
  bench::MeasuredProgram program(bench::MeasuredProgram::Eyes::Two);
  program.SignIn();
  sample_layout::Replace(SaveLayout::SaveToZipBytes(Grid(CacheModels()), false, std::nullopt, nullptr));
  sample_layout::Find(program);
  sample_layout::Choose(program);
  sample_layout::WaitUntilOpen(program);

  // The group is the components nearest to the user.
  std::vector<ComponentInstance*> components = BaseComponentManager::Instance->GetComponentInstances();
  // Near means near the origin, as the length of the position is compared. After the sort the
  // front is the nearest of all, and that one is grabbed.
  std::ranges::sort(components, {}, [](ComponentInstance* one) { return glm::length(one->Owner().Position()); });
  components.resize(kGrouped);
  // Group 0 holds the originals, which leaves 1 for the copies that the last check counts.
  for (const ComponentInstance* member : components)
    GroupingManager::Instance->GroupingComponent(member->InstanceId(), 0);
  ComponentInstance& taken = *components.front();
  // The script finds it by this name, as the names from the grid are shared by 40 components each.
  taken.Owner().SetName("Taken");
  const Vec3 start = taken.Owner().Position();
  program.Play("click \"AddComponentPanel > Minimise\"\ninclude layout-cell Manipulate Grab\npress trigger left");
  program.Play("look at Taken\npoint at Taken\nwait 2\nwait until idle");

  // The two moves add up to (1, 0.2, 0.3), a distance of about 1.06.
  bench::Report("grab.frame", program.LongestFrame("glide 0.5\nhold trigger\nmove hand by 0.5 0.7 0.3\n"
                                                   "move hand by 0.5 -0.5 0\nrelease trigger\nwait 0.5\nglide 0"));
  // Somewhat less than the hand's 1.06, which leaves room for small losses. A grab that missed
  // would leave the distance near 0 and make the figure worthless.
  if (glm::distance(taken.Owner().Position(), start) < 0.9f) throw std::runtime_error("the group has not moved");

  LayoutBehaviour::Instance->CopyPasteMode(true);
  CopyPasteManager::Instance->Copy(taken);
  program.Play("wait 1\nwait until idle");
  const engine::Stopwatch pasting;
  // Pasting goes on over many frames after the press, so the wait for its end belongs to the
  // measured stretch.
  bench::Report("grab.paste", program.LongestFrame([&] {
    program.Play("press grip");
    program.Driver().WaitFor(
        "the paste", [] { return !CopyPasteManager::Instance->IsPasting(); }, 300);
  }));
  fmt::print(stderr, "pasted in {:.1f} s\n", pasting.Milliseconds() / 1000);
  // The copies must form a group of their own with all 100 members.
  if (GroupingManager::Instance->GetGroupedCollectionCount(1) != kGrouped)
    throw std::runtime_error("copies are missing");
}

// Measures dragging with snapping on, in a grid where the dragged component has neighbours around
// it.
FIGURES(Align, {"align.drag", "ms", 5}) {
  bench::MeasuredProgram program(bench::MeasuredProgram::Eyes::Two);
  program.SignIn();
  sample_layout::Replace(SaveLayout::SaveToZipBytes(Grid(CacheModels()), false, std::nullopt, nullptr));
  sample_layout::Find(program);
  sample_layout::Choose(program);
  sample_layout::WaitUntilOpen(program);

  // The component nearest to the user is dragged along its neighbours, and let go where it snaps.
  ComponentInstance& taken =
      *std::ranges::min(BaseComponentManager::Instance->GetComponentInstances(), {},
                        [](ComponentInstance* one) { return glm::length(one->Owner().Position()); });
  taken.Owner().SetName("Taken");
  program.Play(
      "click \"AddComponentPanel > Minimise\"\nclick Align/Slot/Exclusive\ninclude layout-cell Align SnapGrab\n"
      "include close-menu\nlook at Taken\npoint at Taken\nwait 2\nwait until idle");
  // This object being active is what tells the loop below that a snap is on offer.
  const engine::SceneObject& indicator = *AlignmentManager::Instance->Owner().FindChild("SnapIndicator");
  bench::Report("align.drag", program.LongestFrame([&] {
    // Four forward and four back, one spacing of the grid, so the hand ends where it began before
    // the search for a snap starts.
    program.Play("glide 0.5\nhold trigger\nmove hand by 0 0 4\nmove hand by 0 0 -4\nglide 0");
    // Creeps sideways by 0.05 until the indicator shows, for at most 200 steps, or 10 in all. The
    // trigger is still held and is released where the loop stops.
    for (int step = 0; step < 200 && !indicator.IsActive(); ++step) program.Play("move hand by 0.05 0 0");
    program.Play("release trigger\nwait 0.5");
  }));
  // If the loop ran out without a snap, the component was let go unaligned, and this stops the
  // benchmark.
  if (!taken.Owner().GetBelow<AlignableObject>()->CurrentlyAligned()) throw std::runtime_error("it has not snapped");
}

FIGURES(Draw, {"draw.frame", "ms", 5}) {
  constexpr size_t kPoints = 5000;
  bench::MeasuredProgram program(bench::MeasuredProgram::Eyes::Two);
  program.SignIn();
  sample_layout::Replace(SaveLayout::SaveToZipBytes(Grid(CacheModels()), false, std::nullopt, nullptr));
  sample_layout::Find(program);
  sample_layout::Choose(program);
  sample_layout::WaitUntilOpen(program);
  program.Play(
      "click \"AddComponentPanel > Minimise\"\ninclude layout-cell Manipulate DrawingMode\npress trigger left\n"
      "click \"ToolPanel > Pen\"\nclick \"ToolPanel > Circle\"\nclick \"ToolPanel > Minimise\"\n"
      "point at 0 1.5 10\nwait 2\nwait until idle");

  // Reckoned from the number of stored lines, so it grows in steps of kMostPoints. No lines at all
  // count as 0.
  const auto storedPoints = [] {
    const auto lines = DrawMeshLineManager::Instance->SaveToolLinesToLayout();
    return lines ? lines->Lines.size() * LineSegment::kMostPoints : 0;
  };
  bench::Report("draw.frame", program.LongestFrame([&] {
    program.Play("glide 0.5\nhold trigger");
    // One long line with the trigger held throughout: the hand swings right and left by 1 and
    // rises 0.005 each time, so that no stroke runs over the last one.
    for (int stroke = 0; storedPoints() < kPoints; ++stroke) {
      // Ends the loop if drawing never started, since the count would then stay at 0 for good.
      if (stroke == kPoints) throw std::runtime_error("the line does not grow");
      program.Driver().MoveHandBy(Vec3(stroke % 2 == 0 ? 1 : -1, 0.005f, 0));
    }
    // The release is measured too, so the work of finishing a long line counts in the figure.
    program.Play("release trigger\nwait until idle\nwait 0.5\nglide 0");
  }));
}
