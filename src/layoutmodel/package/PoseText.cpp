#include "layoutmodel/package/PoseText.h"

#include <cmath>

#include "engine/math/Math.h"
#include "shell/StringExtensions.h"
#include "shell/VectorExtensions.h"

namespace brindlow::PoseText {

namespace {

engine::Vec3 FiniteOrZero(engine::Vec3 v) {
  return std::isfinite(v.x) && std::isfinite(v.y) && std::isfinite(v.z) ? v : engine::Vec3(0);
}

}  // namespace

std::string FromPosition(engine::Vec3 position) {
  return VectorExtensions::ToFullString(position);
}

std::string FromRotation(engine::Quat rotation) {
  return VectorExtensions::ToMatrix(engine::ToAngles(rotation));
}

engine::Vec3 ToPosition(std::string_view text) {
  return FiniteOrZero(StringExtensions::ToVector3(text));
}

engine::Quat ToRotation(std::string_view text) {
  return engine::FromAngles(FiniteOrZero(StringExtensions::ToEuler(text)));
}

}  // namespace brindlow::PoseText
