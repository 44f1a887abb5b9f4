// The PTS text format of laser scans: a line with the number of points, then "X Y Z [intensity] [R G B]" for each,
// separated by blanks or tabs.
// Any thread.
#pragma once

#include <atomic>
#include <cstdint>
#include <istream>
#include <limits>
#include <optional>
#include <stop_token>
#include <string_view>
#include <vector>

#include "engine/render/Mesh.h"

namespace brindlow::PtsFile {

struct Options {
  int64_t linesToRead = std::numeric_limits<int32_t>::max();  // the header's count limits them too
  uint32_t readOneInX = 1;                                    // 0: the first line alone
  bool zIsUp = false;                                         // off swaps the file's Y and Z
  bool acceptsDecimalComma = false;                           // "1.5" is always understood
  size_t batchBytes = 4 << 20;                                // read at a time; a longer line is skipped as invalid
};

// Written by the read and watched by any thread.
struct Progress {
  std::atomic<int64_t> totalPoints = 0, linesToRead = 0, goodLinesRead = 0;
};

// The first run of digits on the line; -1 without one that fits, or if the line is already a point.
int32_t ParseHeader(std::string_view line);

// The blocks of the points, in the file's order; none when the header is invalid. Invalid lines are logged and skipped.
// A cancelled read gives what it has so far. Parses on all cores.
std::optional<std::vector<engine::MeshData>> Read(std::istream& file, const Options& options, Progress& progress,
                                                  std::stop_token cancel = {});

}  // namespace brindlow::PtsFile
