#pragma once

#include <vector>

#include "engine/math/Types.h"

namespace samples {

using engine::Vec2;

inline constexpr float kPi = 3.14159265f;

// Closed lines in the plane, in metres, in any direction: the area within `outer` less the holes.
using Line = std::vector<Vec2>;
struct Outline {
  Line outer;
  std::vector<Line> holes;
};

Line Circle(float radius, Vec2 centre = Vec2(0), int segments = 0);  // 0: as many as it needs to look round
Line Rectangle(Vec2 corner, Vec2 oppositeCorner, float cornerRadius = 0);
Line RegularPolygon(float acrossFlats, int corners);
Line Arc(Vec2 centre, float radius, float fromDegrees, float toDegrees, int segments = 0);  // open
Line Hull(Line points);
Line Moved(Line line, Vec2 by);
Line RoundCorners(const Line& line, float radius);  // of a closed line; corners that are nearly straight stay

// A spur gear with involute flanks and a pressure angle of 20 degrees. A tooth lies on the x axis.
Line GearTeeth(float module, int teeth);

float Area(const Line& line);  // negative when clockwise

// The lines one after another, the outer one counter-clockwise and the holes clockwise, and the triangles
// of the area, counter-clockwise.
struct Triangulation {
  std::vector<Line> lines;
  std::vector<uint32_t> indices;
};
Triangulation Triangulate(const Outline& outline);

}  // namespace samples
