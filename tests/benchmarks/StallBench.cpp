// Whole tours against a platform that takes two seconds over every answer: no frame may wait for it.
#include "../support/Tour.h"
#include "Bench.h"
#include "DroppedDrawing.h"

namespace {

// Of all the tour's programs, from their first picture to their end.
double LongestFrameOf(const std::string& name, const std::filesystem::path& log) {
  Tour tour(std::filesystem::absolute(SOURCE_FOLDER "/assets/tours") / (name + ".script"), {"--script-measured"});
  tour.LogTo(log);
  tour.Platform().SetSwitch("delay", "2000");
  if (!tour.Run() || tour.LongestFrames().empty())
    throw std::runtime_error("the tour \"" + name + "\" failed: see " + log.string());
  double longest = 0;
  for (const Tour::LongestFrame& frame : tour.LongestFrames()) {
    if (std::getenv("BENCH_PHASES")) fmt::print(stderr, "{}\n{}", frame.program, frame.phases);
    longest = std::max(longest, frame.milliseconds);
  }
  return longest;
}

}  // namespace

FIGURES(Stall, {"app.stall", "ms", 30}) {
  bench::DropDrawing();
  const std::filesystem::path log = std::filesystem::absolute(BINARY_FOLDER) / "logs/app.stall.txt";
  std::filesystem::remove(log);
  double longest = 0;
  for (const char* name : {"browser", "layouts", "guide", "review"}) {
    longest = std::max(longest, LongestFrameOf(name, log));
  }
  bench::Report("app.stall", longest);
}
