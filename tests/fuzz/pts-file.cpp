/*
 * Reads the input as a point file and checks the reader's own counts: no block may report a fault,
 * and the points in all blocks must equal the good lines and not exceed the lines announced.
 */
#include <cstdlib>
#include <sstream>

#include "engine/core/Log.h"
#include "scenes/pointclouds/PtsFile.h"

// The first two bytes choose the options; small batches put their borders everywhere.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  using namespace brindlow;
  if (size < 2) return 0;
  engine::Log::SetConsole(false);
  // A first byte of 6 gives readOneInX 2 and accepts the decimal comma.
  const PtsFile::Options options{
      .readOneInX = data[0] & 3u, .acceptsDecimalComma = (data[0] & 4) != 0, .batchBytes = data[1]};
  std::istringstream file(std::string(data + 2, data + size));
  PtsFile::Progress progress;
  int64_t points = 0;
  for (const engine::MeshData& block :
       PtsFile::Read(file, options, progress).value_or(std::vector<engine::MeshData>())) {
    if (!block.fault.empty()) std::abort();
    points += std::ssize(block.points);
  }
  if (points != progress.goodLinesRead || points > progress.linesToRead) std::abort();
  return 0;
}
