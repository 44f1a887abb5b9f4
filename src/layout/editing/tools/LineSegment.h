#pragma once

#include <optional>
#include <span>
#include <vector>

#include "layoutmodel/package/ToolLines.h"

namespace brindlow {

// A run of a drawn line's points, with the line's look.
struct LineSegment {
  static constexpr size_t kMostPoints = 109;  // in one message

  LineType type = LineType::FlatRibbon;
  float width = 0;  // metres
  engine::Color colour;
  bool isFinal = false;
  std::vector<engine::Vec3> points;

  // As it travels in a session: (count, width, packed colour), (type, is final, 0), then the points.
  std::vector<engine::Vec3> Encode() const;
  static std::optional<LineSegment> Decode(std::span<const engine::Vec3> encoded);  // none when it is malformed
  static engine::Color Quantised(engine::Color colour);                             // as the other users receive it

  MeshLine ToRecord(int lineId) const;
  static LineSegment FromRecord(const MeshLine& record);

  bool IsDrawable() const;  // all numbers are finite, and within the size of a site
};

}  // namespace brindlow
