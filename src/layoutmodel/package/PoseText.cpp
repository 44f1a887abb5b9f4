/*
 * Converts positions and rotations to and from comma-separated texts. A rotation is written as
 * three position texts, one for each matrix row, and read back from the second and third columns
 * alone.
 */
#include "layoutmodel/package/PoseText.h"

#include <algorithm>
#include <cmath>

#include "engine/math/IsFinite.h"
#include "engine/math/Math.h"
#include "shell/StringExtensions.h"
#include "shell/VectorExtensions.h"

namespace brindlow::PoseText {

namespace {

engine::Vec3 FiniteOrZero(engine::Vec3 v) {
  return engine::IsFinite(v) ? v : engine::Vec3(0);
}

}  // namespace

std::string FromPosition(engine::Vec3 position) {
  return VectorExtensions::ToFullString(position);
}

// Reading and writing avoid Euler angles, which near a pitch of 90 degrees are off by up to a tenth of a degree.
std::string FromRotation(engine::Quat rotation) {
  // The matrix is computed in double precision. Since glm indexes by column, the transpose is what
  // makes rows[0] the first row.
  const engine::Mat3 rows(glm::transpose(glm::mat3_cast(glm::dquat(engine::Normalized(rotation)))));
  return FromPosition(rows[0]) + ',' + FromPosition(rows[1]) + ',' + FromPosition(rows[2]);
}

engine::Vec3 ToPosition(std::string_view text) {
  return FiniteOrZero(StringExtensions::ToVector3(text));
}

engine::Quat ToRotation(std::string_view text) {
  // Nine numbers have eight commas between them.
  if (std::count(text.begin(), text.end(), ',') != 8) return engine::kNoRotation;
  engine::Mat3 matrix;
  for (int entry = 0; entry < 9; ++entry) {
    const size_t end = std::min(text.find(','), text.size());
    // The text runs row by row but the matrix is indexed column first: entry 5 goes to
    // matrix[2][1], the second row of the third column.
    matrix[entry % 3][entry / 3] = StringExtensions::ToFloat(text.substr(0, end));
    // No comma follows the last number, so `end` is then the text's size, and the limit keeps the
    // removal within the text.
    text.remove_prefix(std::min(end + 1, text.size()));
  }
  const auto axis = [&](int column) { return FiniteOrZero(engine::Normalized(matrix[column])); };
  return engine::LookRotation(axis(2), axis(1));
}

}  // namespace brindlow::PoseText
