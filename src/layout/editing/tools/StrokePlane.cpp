#include "layout/editing/tools/StrokePlane.h"

#include <algorithm>

namespace brindlow {

namespace {

constexpr double kFloorMarking = 0.5;  // metres; a hall's floor may lie somewhat above its lowest point
// Variance across the stroke, as a part of the whole, below which it counts as straight. An arm's sweep has less.
constexpr double kStraight = 0.1;

// The direction in which the symmetric, positive matrix is least: in a high power of its inverse this outgrows all
// else.
glm::dvec3 LeastAxis(const glm::dmat3& matrix) {
  constexpr int kSquarings = 12;
  glm::dmat3 power = glm::inverse(matrix);
  for (int i = 0; i < kSquarings; ++i) {
    power /= power[0][0] + power[1][1] + power[2][2];
    power = power * power;
  }
  int longest = 0;
  for (int i = 1; i < 3; ++i)
    if (power[i][i] > power[longest][longest]) longest = i;
  return glm::normalize(power[longest]);
}

}  // namespace

void StrokePlane::Add(engine::Vec3 point) {
  if (count_++ == 0) first_ = point;
  const glm::dvec3 offset = glm::dvec3(point) - first_;  // small numbers keep their precision
  sum_ += offset;
  products_ += glm::outerProduct(offset, offset);
}

engine::Vec3 StrokePlane::Normal() const {
  const double count = std::max(count_, 1);
  const glm::dvec3 mean = sum_ / count;
  glm::dmat3 spread = products_ / count - glm::outerProduct(mean, mean);
  const double size = spread[0][0] + spread[1][1] + spread[2][2] + 1e-9;

  // How much the normal is kept away from each axis. No two are equal, so that every stroke has one answer.
  const bool isOnFloor = first_.y + mean.y < kFloorMarking;
  const glm::dvec3 aversion = isOnFloor ? glm::dvec3(1, 0, 0.9) : glm::dvec3(0.01, 1, 0);
  for (int i = 0; i < 3; ++i) spread[i][i] += size * (kStraight * aversion[i] + 1e-6);
  return engine::Vec3(LeastAxis(spread));
}

}  // namespace brindlow
