// A scan of 10 million points, from its file in the cache until all points are shown in a layout.
#include <malloc.h>
#include <unistd.h>

#include <charconv>
#include <fstream>
#include <random>

#include "engine/core/Tasks.h"
#include "MeasuredProgram.h"
#include "scenes/pointclouds/PointCloudReadManager.h"
#include "scenes/pointclouds/PointMesh.h"
#include "shell/Managers.h"
#include "web/cache/FileCacheManager.h"

namespace {

using namespace brindlow;
using Path = std::filesystem::path;

// The distinct lines are written 100 times over. The first number must be a multiple of the
// second, or the file would hold fewer points than its first line says.
constexpr size_t kPoints = 10'000'000, kDistinctPoints = 100'000;

void WriteScan(const Path& path) {
  std::mt19937 random(1);
  std::uniform_real_distribution<float> metres(-30, 30);
  std::string lines;
  for (size_t i = 0; i < kDistinctPoints; ++i)
    lines += fmt::format("{:.4f} {:.4f} {:.4f} {} {} {} {}\n", metres(random), metres(random), metres(random) / 6 + 5,
                         static_cast<int>(random() % 4096) - 2048, random() % 256, random() % 256, random() % 256);
  std::ofstream file(path, std::ios::binary);
  file << kPoints << '\n';
  for (size_t i = 0; i < kPoints / kDistinctPoints; ++i) file << lines;
}

// The floor: one thread reads the file and parses its numbers, and keeps none.
void ReadAndParse(const Path& path) {
  std::ifstream file(path, std::ios::binary);
  std::vector<char> buffer(1 << 20);
  size_t carried = 0;
  // Each read goes behind the bytes carried over from the last one. The final, shorter read sets
  // the stream's fail state but still has a count, so it is parsed before the loop ends.
  while (file.read(buffer.data() + carried, static_cast<std::streamsize>(buffer.size() - carried)).gcount() > 0) {
    const std::string_view text(buffer.data(), carried + file.gcount());
    // Parsing stops after the last whole line. Of "1 2\n3 4" the bytes "3 4" are kept for the next
    // round, so no number is cut in two.
    const char* end = text.data() + text.rfind('\n') + 1;
    float number = 0;
    // from_chars does not skip leading blanks, so the step of one relies on a single separator
    // after each number, as WriteScan writes them.
    for (const char* at = text.data(); at < end; bench::Use(number)) at = std::from_chars(at, end, number).ptr + 1;
    carried = std::copy(end, text.data() + text.size(), buffer.data()) - buffer.data();
  }
}

double ResidentBytes() {
  // Freed memory goes back to the system first, or it would still count as resident.
  malloc_trim(0);
  double pages = 0;
  // The second field holds the resident pages; the first is read and overwritten.
  std::ifstream("/proc/self/statm") >> pages >> pages;
  return pages * static_cast<double>(sysconf(_SC_PAGESIZE));
}

}  // namespace

FIGURES(Scan, {"scan.read", "times a plain parse", 1.5}, {"scan.slice", "ms", 14},
        {"scan.bytes", "bytes a point", 20}) {
  bench::MeasuredProgram program;
  program.SignIn();
  program.Play("include open-layout \"Safety review\"\nexpect log \"Obtained waypoints\"\nwait until idle\nwait 2");
  program.Play("clock real");

  const auto scan = std::make_shared<CADFile>();
  scan->Name = "large.pts";
  PointCloudReadManager& reads = *PointCloudReadManager::Instance;
  reads.SetFile(scan, 1);
  WriteScan(reads.PTSPath());
  scan->FileSize = static_cast<int64_t>(std::filesystem::file_size(reads.PTSPath()));
  // This also brings the file into the system's page cache before the real read is timed.
  const double floor = bench::BestOf(2, [&] { ReadAndParse(reads.PTSPath()); });

  const double before = ResidentBytes();
  const engine::Stopwatch watch;
  engine::Ref<engine::SceneObject> anchor;
  const double longest = program.LongestFrame([&] {
    // The read is started on the main thread, so the anchor is empty until then and the condition
    // below tests it first.
    engine::OnMainThread([&] { anchor = reads.StartRead(true); });
    program.Driver().WaitFor("the points", [&] {
      return anchor && reads.LoadingState() == LoadState::Waiting && engine::Renderer::Get()->PendingUploadBytes() == 0;
    });
  });
  const double taken = watch.Milliseconds();

  size_t shown = 0;
  for (const PointMesh* mesh : anchor->GetAllBelow<PointMesh>()) shown += mesh->Renderer().Mesh()->Points().size();
  // A scan that is only partly shown would give figures that are too good.
  if (shown != kPoints) throw std::runtime_error(fmt::format("{} points are shown", shown));
  // A ratio to the plain parse depends less on the machine than a time would.
  bench::Report("scan.read", taken / floor);
  bench::Report("scan.slice", longest);
  bench::Report("scan.bytes", (ResidentBytes() - before) / kPoints);
}
