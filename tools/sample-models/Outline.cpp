/*
 * Makes closed lines in the plane and cuts the area between an outer line and its holes into
 * triangles. Triangulate turns the lines to a fixed direction, numbers their points in one shared
 * list, joins the holes to the outer border one at a time and hands the single border that results
 * to EarCutter. Borders hold indices into those points, so a corner can stand in a border twice
 * and still be one point. The sign of Turn, positive for a left turn, decides what is an ear, a
 * crossing or a corner of a hull.
 */
#include "Outline.h"

namespace samples {
namespace {

float Cross(Vec2 a, Vec2 b) {
  return a.x * b.y - a.y * b.x;
}
float Turn(Vec2 a, Vec2 b, Vec2 c) {
  return Cross(b - a, c - b);
}
Vec2 Polar(float radius, float angle) {
  return {radius * std::cos(angle), radius * std::sin(angle)};
}

int SegmentsFor(float radius, float angle) {
  float whole = glm::clamp(24 + radius * 160, 24.0f, 96.0f);
  return std::max(2, static_cast<int>(std::ceil(whole * std::abs(angle) / (2 * kPi))));
}

// Lines that share an end don't count, or no cut could start at a corner of the border it is
// tested against. The <= 0 lets mere touching count, so a cut can't run through a corner in
// between.
bool Crosses(Vec2 a, Vec2 b, Vec2 c, Vec2 d) {
  if (a == c || a == d || b == c || b == d) return false;
  return Turn(a, b, c) * Turn(a, b, d) <= 0 && Turn(c, d, a) * Turn(c, d, b) <= 0;
}

// Cuts triangles off a polygon whose holes have been joined to its border.
class EarCutter {
 public:
  EarCutter(const std::vector<Vec2>& points, std::vector<uint32_t> border)
      : points_(points), left_(std::move(border)) {}

  std::vector<uint32_t> Cut() {
    // misses counts the corners in a row that are no ears. After a full round without one the loop
    // gives up, so a border that can't be cut yields fewer triangles instead of an endless loop.
    size_t i = 0, misses = 0;
    while (left_.size() > 3 && misses <= left_.size()) {
      i %= left_.size();
      if (IsEar(i)) {
        TakeOff(i);
        misses = 0;
      } else {
        i++;
        misses++;
      }
    }
    if (left_.size() == 3) TakeOff(1);
    return std::move(triangles_);
  }

 private:
  uint32_t Before(size_t i) const { return left_[(i + left_.size() - 1) % left_.size()]; }
  uint32_t After(size_t i) const { return left_[(i + 1) % left_.size()]; }

  bool IsEar(size_t i) const {
    Vec2 a = points_[Before(i)], b = points_[left_[i]], c = points_[After(i)];
    if (Turn(a, b, c) <= 0) return false;
    for (uint32_t other : left_) {
      Vec2 p = points_[other];
      // By place, not by index: the ends of a cut are in the border twice, and the twin would
      // block its own ear.
      if (p == a || p == b || p == c) continue;
      if (Turn(a, b, p) >= 0 && Turn(b, c, p) >= 0 && Turn(c, a, p) >= 0) return false;
    }
    return true;
  }

  void TakeOff(size_t i) {
    triangles_.insert(triangles_.end(), {Before(i), left_[i], After(i)});
    left_.erase(left_.begin() + static_cast<ptrdiff_t>(i));
  }

  const std::vector<Vec2>& points_;
  std::vector<uint32_t> left_;
  std::vector<uint32_t> triangles_;
};

// Joins a hole to the border by the shortest cut that crosses no line.
void JoinHole(const std::vector<Vec2>& points, std::vector<uint32_t>& border, const std::vector<uint32_t>& hole,
              const std::vector<std::vector<uint32_t>>& others) {
  struct Cut {
    float length;
    size_t from, to;
  };
  std::vector<Cut> cuts;
  for (size_t i = 0; i < border.size(); i++) {
    // The ends of earlier cuts are there twice, and a cut from the wrong one would fold the border over itself.
    if (std::ranges::count(border, border[i]) > 1) continue;
    for (size_t j = 0; j < hole.size(); j++) {
      cuts.push_back({glm::distance(points[border[i]], points[hole[j]]), i, j});
    }
  }
  // Holes joined earlier are part of the border by now, so the border, this hole and the waiting
  // ones cover all lines.
  auto isFree = [&](const Cut& cut) {
    auto crosses = [&](const std::vector<uint32_t>& line) {
      for (size_t i = 0; i < line.size(); i++) {
        Vec2 a = points[line[i]], b = points[line[(i + 1) % line.size()]];
        if (Crosses(points[border[cut.from]], points[hole[cut.to]], a, b)) return true;
      }
      return false;
    };
    return !crosses(border) && !crosses(hole) && std::none_of(others.begin(), others.end(), crosses);
  };
  std::sort(cuts.begin(), cuts.end(), [](auto& a, auto& b) { return a.length < b.length; });
  auto best = std::find_if(cuts.begin(), cuts.end(), isFree);
  if (best == cuts.end()) throw std::logic_error("A hole lies outside its outline");

  // Goes up to the cut, once round the hole back to where it began, and on from the same border
  // corner. Border 0 1 2 3 and hole 4 5 6 7, cut from 1 to 6, give 0 1 6 7 4 5 6 1 2 3.
  std::vector<uint32_t> joined(border.begin(), border.begin() + static_cast<ptrdiff_t>(best->from) + 1);
  for (size_t j = 0; j <= hole.size(); j++) joined.push_back(hole[(best->to + j) % hole.size()]);
  joined.insert(joined.end(), border.begin() + static_cast<ptrdiff_t>(best->from), border.end());
  border = std::move(joined);
}

}  // namespace

Line Arc(Vec2 centre, float radius, float fromDegrees, float toDegrees, int segments) {
  float from = glm::radians(fromDegrees), to = glm::radians(toDegrees);
  if (segments == 0) segments = SegmentsFor(radius, to - from);
  Line line;
  for (int i = 0; i <= segments; i++) {
    line.push_back(centre + Polar(radius, from + (to - from) * static_cast<float>(i) / static_cast<float>(segments)));
  }
  return line;
}

Line Circle(float radius, Vec2 centre, int segments) {
  Line line = Arc(centre, radius, 0, 360, segments);
  line.pop_back();
  return line;
}

Line RegularPolygon(float acrossFlats, int corners) {
  return Circle(acrossFlats / 2 / std::cos(kPi / static_cast<float>(corners)), Vec2(0), corners);
}

Line Rectangle(Vec2 a, Vec2 b, float cornerRadius) {
  Line line{{a.x, a.y}, {b.x, a.y}, {b.x, b.y}, {a.x, b.y}};
  return cornerRadius > 0 ? RoundCorners(line, cornerRadius) : line;
}

Line RoundCorners(const Line& line, float radius) {
  Line round;
  for (size_t i = 0; i < line.size(); i++) {
    Vec2 corner = line[i];
    Vec2 in = line[(i + line.size() - 1) % line.size()] - corner, out = line[(i + 1) % line.size()] - corner;
    Vec2 inward = glm::normalize(in), outward = glm::normalize(out);
    float half = std::acos(glm::clamp(glm::dot(inward, outward), -1.0f, 1.0f)) / 2;
    // An angle of nearly 180 degrees, a turn of less than 10, has no usable bisector: inward and
    // outward almost cancel out.
    if (half > glm::radians(85.0f)) {
      round.push_back(corner);
      continue;
    }
    // How far from the corner the arc starts; at a right angle this is the radius itself. The
    // limit of 0.49 keeps the arcs at both ends of an edge apart, and fitting is the smaller
    // radius that then results.
    float run = std::min({radius / std::tan(half), glm::length(in) * 0.49f, glm::length(out) * 0.49f});
    float fitting = run * std::tan(half);
    Vec2 centre = corner + glm::normalize(inward + outward) * (fitting / std::sin(half));
    Vec2 from = corner + inward * run - centre, to = corner + outward * run - centre;
    float sweep = std::atan2(Cross(from, to), glm::dot(from, to));
    int steps = std::max(3, SegmentsFor(fitting, sweep));
    for (int step = 0; step <= steps; step++) {
      float angle = sweep * static_cast<float>(step) / static_cast<float>(steps);
      round.push_back(centre + Vec2(from.x * std::cos(angle) - from.y * std::sin(angle),
                                    from.x * std::sin(angle) + from.y * std::cos(angle)));
    }
  }
  return round;
}

Line Hull(Line points) {
  std::sort(points.begin(), points.end(), [](Vec2 a, Vec2 b) { return a.x < b.x || (a.x == b.x && a.y < b.y); });
  // Walks the sorted points and drops those that don't turn left. The last point goes because the
  // walk back starts with it; together the two walks run counter-clockwise.
  auto half = [](auto begin, auto end) {
    Line line;
    for (auto point = begin; point != end; ++point) {
      while (line.size() > 1 && Turn(line[line.size() - 2], line.back(), *point) <= 1e-12f) line.pop_back();
      line.push_back(*point);
    }
    line.pop_back();
    return line;
  };
  Line hull = half(points.begin(), points.end());
  Line upper = half(points.rbegin(), points.rend());
  hull.insert(hull.end(), upper.begin(), upper.end());
  return hull;
}

Line Moved(Line line, Vec2 by) {
  for (Vec2& point : line) point += by;
  return line;
}

Line GearTeeth(float module, int teeth) {
  constexpr int kFlankSteps = 6;
  const float pressure = glm::radians(20.0f);
  auto involute = [](float angle) { return std::tan(angle) - angle; };
  float pitch = module * static_cast<float>(teeth) / 2;
  float base = pitch * std::cos(pressure), tip = pitch + module, root = pitch - 1.25f * module;
  // At the pitch circle a tooth fills half its share, so half a tooth is pi / (2 * teeth); towards
  // the base circle the involute makes it wider.
  float halfAtBase = kPi / (2 * static_cast<float>(teeth)) + involute(pressure);
  // An involute doesn't exist inside its base circle. With 20 teeth of module 1 the base is 9.40
  // and the root 8.75, so the flank starts at 9.40.
  float start = std::max(base, root + 0.2f * module);

  Line flank;  // from the root up, as radius and angle from the middle of the tooth
  for (int i = 0; i <= kFlankSteps; i++) {
    float radius = start + (tip - start) * static_cast<float>(i) / kFlankSteps;
    flank.push_back({radius, halfAtBase - involute(std::acos(std::min(1.0f, base / radius)))});
  }
  float gap = kPi / static_cast<float>(teeth) - flank[0].y;
  flank.insert(flank.begin(), {root, flank[0].y + gap * 0.4f});  // a wide root instead of a sharp corner

  Line line;
  for (int tooth = 0; tooth < teeth; tooth++) {
    float middle = 2 * kPi * static_cast<float>(tooth) / static_cast<float>(teeth);
    // Up one flank and down the other, which keeps the whole line counter-clockwise.
    for (auto point = flank.begin(); point != flank.end(); ++point) line.push_back(Polar(point->x, middle - point->y));
    for (auto point = flank.rbegin(); point != flank.rend(); ++point)
      line.push_back(Polar(point->x, middle + point->y));
  }
  return line;
}

float Area(const Line& line) {
  float twice = 0;
  for (size_t i = 0; i < line.size(); i++) twice += Cross(line[i], line[(i + 1) % line.size()]);
  return twice / 2;
}

Triangulation Triangulate(const Outline& outline) {
  Triangulation result;
  auto add = [&](Line line, bool isCounterClockwise) {
    // With the outer line counter-clockwise and the holes clockwise the area is on the left of
    // them all, so the joined border is one counter-clockwise polygon.
    if (Area(line) > 0 != isCounterClockwise) std::reverse(line.begin(), line.end());
    result.lines.push_back(std::move(line));
  };
  add(outline.outer, true);
  for (const Line& hole : outline.holes) add(hole, false);

  std::vector<Vec2> points;
  std::vector<std::vector<uint32_t>> borders;
  for (const Line& line : result.lines) {
    borders.emplace_back();
    for (Vec2 point : line) {
      borders.back().push_back(static_cast<uint32_t>(points.size()));
      points.push_back(point);
    }
  }
  std::vector<uint32_t> border = std::move(borders[0]);
  borders.erase(borders.begin());
  while (!borders.empty()) {
    std::vector<uint32_t> hole = std::move(borders.back());
    borders.pop_back();
    JoinHole(points, border, hole, borders);
  }
  result.indices = EarCutter(points, std::move(border)).Cut();
  return result;
}

}  // namespace samples
