/*
 * Holds a box as two corners and does the arithmetic for moving, joining and cutting boxes, with
 * names for axes and edges. Nothing here puts swapped corners in order.
 */
#pragma once

#include "engine/math/Types.h"

namespace engine {

// A flat box, in canvas units: x right, y up.
struct Rect {
  Vec2 min{0};
  Vec2 max{0};

  static Rect At(Vec2 corner, Vec2 size) { return {corner, corner + size}; }
  Vec2 Size() const { return max - min; }
  float Width() const { return max.x - min.x; }
  float Height() const { return max.y - min.y; }
  Vec2 Centre() const { return (min + max) * 0.5f; }
  bool Contains(Vec2 p) const { return p.x >= min.x && p.y >= min.y && p.x <= max.x && p.y <= max.y; }
  // Boxes that only touch at an edge overlap too.
  bool Overlaps(const Rect& o) const {
    return min.x <= o.max.x && max.x >= o.min.x && min.y <= o.max.y && max.y >= o.min.y;
  }
  Rect Inset(float by) const { return {min + by, max - by}; }
  Rect Moved(Vec2 by) const { return {min + by, max + by}; }
  void Grow(const Rect& o) {
    min = glm::min(min, o.min);
    max = glm::max(max, o.max);
  }
  Rect Common(const Rect& o) const {  // of no size when they don't meet
    // For 0..2 and 5..6 along an axis this gives 5..5, never a negative size.
    const Vec2 corner = glm::max(min, o.min);
    return {corner, glm::max(corner, glm::min(max, o.max))};
  }
  friend bool operator==(const Rect&, const Rect&) = default;
};

// The order matters: cast to int, an axis is the index into a Vec2.
enum class Axis : uint8_t { Horizontal, Vertical };
enum class Edge : uint8_t { Left, Right, Top, Bottom };

}  // namespace engine
