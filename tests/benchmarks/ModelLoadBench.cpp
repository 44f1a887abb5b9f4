// The whole way of a model from its file into the scene: 20,000 parts of 10 million triangles.
#include <sys/resource.h>

#include "PlantLoad.h"

namespace {

using namespace brindlow;

// Linux gives ru_maxrss in kilobytes. It is the highest value in the life of the process and never
// falls again.
size_t PeakBytes() {
  rusage usage{};
  getrusage(RUSAGE_SELF, &usage);
  return static_cast<size_t>(usage.ru_maxrss) * 1024;
}

}  // namespace

FIGURES(ModelLoad, {"model.load", "times a plain copy", 2}, {"model.slice", "ms", 14}) {
  // Both start at the largest double, so that the first round always replaces them.
  double longest = std::numeric_limits<double>::max(), whole = longest;
  for (int i = 0; i < 3; ++i) {
    // Started before the load is constructed, so that its setup counts as well.
    const engine::Stopwatch watch;
    PlantLoad load;
    longest = std::min(longest, load.Finish());
    whole = std::min(whole, watch.Milliseconds());
  }
  bench::Report("model.load", whole / bench::BestOf(3, bench::ReadAndCopyPlant));
  bench::Report("model.slice", longest);
}

FIGURES(ModelMemory, {"model.memory", "times the file", 3}) {
  // The peak belongs to this one load, because each benchmark runs in a process of its own.
  PlantLoad().Finish();
  bench::Report("model.memory", static_cast<double>(PeakBytes()) / std::filesystem::file_size(bench::kPlant));
}

// In the middle of each stage.
FIGURES(ModelCancel, {"model.cancel", "s", 0.2}) {
  double worst = 0;
  for (const char* stage : {"Loading...", "Building...", "Creating...", "Rendering..."}) {
    // A fresh load for each stage. Asking IsRunning as well ends the loop if a stage goes by
    // between two frames.
    PlantLoad load;
    while (load.IsRunning() && !(load.Message() == stage && load.Progress() >= 0.4f)) load.Frame();
    worst = std::max(worst, load.Cancel());
  }
  bench::Report("model.cancel", worst);
}
