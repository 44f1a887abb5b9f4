#pragma once

#include <string>
#include <vector>

#include "engine/data/Record.h"
#include "engine/math/Types.h"

namespace brindlow {

// The cross-section of a drawn line. Sessions carry the number, files the name.
enum class LineType { FlatRibbon, Triangle, Square, Circle };
ENUM_NAMES(LineType, FlatRibbon, Triangle, Square, Circle)

// One segment of a drawn line.
struct MeshLine {
  RECORD(MeshLine);
  int InstanceId = 0;  // the same for all segments of a line
  std::string LineTypeString;
  float Width = 0;  // metres
  std::string ColourString;
  bool EndSegment = false;
  std::vector<std::string> PositionStrings;

  std::vector<engine::Vec3> LinePositions() const;
  brindlow::LineType LineType() const;  // FlatRibbon for an unknown name
  engine::Color LineColour() const;
};

// The lines drawn in a layout, as its package stores them.
struct ToolLines {
  RECORD(ToolLines);
  std::vector<MeshLine> Lines;
};

}  // namespace brindlow
