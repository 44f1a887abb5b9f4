#pragma once

#include <string>
#include <string_view>

#include "engine/math/Types.h"

// The pose texts of layout records: "1.5,0,-2.25", and the nine entries of a rotation matrix, row by row.
namespace brindlow::PoseText {

std::string FromPosition(engine::Vec3 position);
std::string FromRotation(engine::Quat rotation);
// Texts of another shape, and numbers that are not finite, give zero and no rotation.
engine::Vec3 ToPosition(std::string_view text);
engine::Quat ToRotation(std::string_view text);

}  // namespace brindlow::PoseText
