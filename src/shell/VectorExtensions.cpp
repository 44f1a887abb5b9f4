/*
 * Turns vectors and Euler angles into text, and compares vectors with a tolerance. Numbers go
 * through DecimalText with 7 significant digits, in the shortest form for data and with fixed
 * decimals for display.
 */
#include "shell/VectorExtensions.h"

#include <fmt/format.h>

#include "shell/DecimalText.h"

namespace brindlow::VectorExtensions {

using engine::Mat3;
using engine::Vec3;

namespace {

std::string FullText(float value) {
  return DecimalText(value, 7).Shortest(6);
}

// Turned about z first, then x, then y.
Mat3 RotationMatrix(Vec3 degrees) {
  const Vec3 radians = glm::radians(degrees);
  const Vec3 s = glm::sin(radians), c = glm::cos(radians);
  // Mat3 takes its numbers column by column, so each group of three here is a column, not a row.
  const Mat3 aboutX(1, 0, 0, 0, c.x, s.x, 0, -s.x, c.x);
  const Mat3 aboutY(c.y, 0, -s.y, 0, 1, 0, s.y, 0, c.y);
  const Mat3 aboutZ(c.z, s.z, 0, -s.z, c.z, 0, 0, 0, 1);
  return aboutY * aboutX * aboutZ;
}

}  // namespace

std::string ToFullString(Vec3 vector) {
  return fmt::format("{},{},{}", FullText(vector.x), FullText(vector.y), FullText(vector.z));
}

std::string ToMatrix(Vec3 angles) {
  const Mat3 matrix = RotationMatrix(angles);
  std::string text;
  // The matrix is indexed by column first, so the indices are swapped to write rows. A turn of 90
  // degrees about z gives 0,-1,0, then 1,0,0, then 0,0,1, apart from rounding.
  for (int row = 0; row < 3; ++row)
    for (int column = 0; column < 3; ++column) text += (text.empty() ? "" : ",") + FullText(matrix[column][row]);
  return text;
}

std::string ToDisplayString(Vec3 vector, int decimalPlaces) {
  const auto text = [&](float value) { return DecimalText(value, 7).Fixed(decimalPlaces); };
  return fmt::format("X: {}, Y: {}, Z: {}", text(vector.x), text(vector.y), text(vector.z));
}

Vec3 Abs(Vec3 vector) {
  return glm::abs(vector);
}

bool IsCloseTo(Vec3 a, Vec3 b) {
  const Vec3 difference = glm::abs(a - b);
  // The three differences share one tolerance: 0.003 on each axis adds up to 0.009 and is close,
  // 0.004 on each makes 0.012 and is not.
  return difference.x + difference.y + difference.z < 0.01f;
}

}  // namespace brindlow::VectorExtensions
