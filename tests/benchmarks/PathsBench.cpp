// An hour's recording at the shortest interval, with 20 components on the move, in the whole application.
#include "engine/core/ClockControl.h"
#include "LargeLayout.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "MeasuredProgram.h"
#include "pathanalysis/display/PathDisplayManager.h"

namespace {

using namespace brindlow;

constexpr int kMoved = 20;
// kInterval has to match the interval that the script sets and expects on the page, or the loop
// below would step past samples or between them.
constexpr double kInterval = 0.25, kMinute = 60, kHour = 3600, kFrame = 1.0 / 90;

// Each on a spiral of its own through the hall.
void Move(const std::vector<ComponentInstance*>& components, double seconds) {
  for (size_t i = 0; i < components.size(); ++i) {
    // The place depends on the time alone. The radius grows from 3 to 9 over the hour, so it is 6
    // at 1800 seconds, and neighbours are one radian apart.
    const double angle = seconds * 0.1 + i, radius = 3 + 6 * seconds / kHour;
    components[i]->Owner().SetPosition({radius * std::cos(angle), 0.8 + 0.1 * i, radius * std::sin(angle)});
  }
}

double MeanFrameOfAMinute(engine::Driver& driver) {
  driver.Meter().Reset();
  driver.Wait(kMinute);
  return driver.Meter().Mean();
}

}  // namespace

FIGURES(Paths, {"path.record", "ms", 0.2}, {"path.show", "ms", 14}) {
  bench::MeasuredProgram program;
  engine::Driver& driver = program.Driver();
  program.SignIn();
  Layout layout = bench::large_layout::Grid(bench::large_layout::CacheModels());
  // Only twenty components are left before the layout is saved over the sample, so the program
  // opens just those.
  layout.Components.resize(kMoved);
  sample_layout::Replace(SaveLayout::SaveToZipBytes(layout, false, std::nullopt, nullptr));
  sample_layout::Find(program);
  sample_layout::Choose(program);
  sample_layout::WaitUntilOpen(program);
  program.Play(
      "include open-paths\nclick \"Record new path\"\nslide Interval to 0\nexpect \"Sample every 0.25 seconds\"");
  const std::vector<ComponentInstance*> components = BaseComponentManager::Instance->GetComponentInstances();
  // The components stand where the last minute will find them, so the idle mean is taken with
  // nearly the same view as the recording mean that it is subtracted from.
  Move(components, kHour - kMinute);
  const double idle = MeanFrameOfAMinute(driver);

  // Up to the last minute, only the frames that take samples are run.
  program.Play("click \"Start now\"");
  for (ComponentInstance* component : components) component->SetTracking(true);
  // These are 3540 / 0.25 = 14,160 passes. The components are moved before the frame runs, so that
  // its sample finds them in their new places.
  for (double seconds = 0; seconds < kHour - kMinute; seconds += kInterval) {
    Move(components, seconds);
    // The clock skips 0.25 - 1/90 seconds, and the frame itself adds the missing 1/90.
    engine::ClockControl::NextFrame(kInterval - kFrame);
    driver.RunFrames(1);
  }
  bench::Report("path.record", MeanFrameOfAMinute(driver) - idle);

  const auto waitForMarkers = [&] {
    driver.WaitFor(
        "the markers", [] { return !PathDisplayManager::Instance->IsBuilding(); }, 600);
  };
  // The waits for the markers are inside the measured function, so that the frames that build them
  // count towards the longest one.
  bench::Report("path.show", program.LongestFrame([&] {
    program.Play("click \"MonitorPage > Complete\"\nexpect count PathRow 21");
    waitForMarkers();
    program.Play(
        "click PlayPause\nwait 2\nslide Scrub to 0.9\nslide Scrub to 0.2\nclick PageBack\nclick \"PathQuestion > No\"");
    waitForMarkers();
  }));
}
