// Helpers for the sources of this folder only: OpenXR's types are used nowhere else.
#pragma once

#include <cstring>
#include <string>
#include <vector>

#include <openxr/openxr.h>

#include "engine/math/Types.h"

namespace engine::openxr {

// OpenXR is right-handed with -z forward: mirrored at the xy plane it is ours.
inline Vec3 ToEngine(const XrVector3f& v) {
  return {v.x, v.y, -v.z};
}
inline Quat ToEngine(const XrQuaternionf& q) {
  return {q.w, -q.x, -q.y, q.z};
}
inline Pose ToEngine(const XrPosef& pose) {
  return {ToEngine(pose.position), ToEngine(pose.orientation)};
}
inline constexpr XrPosef kOrigin{{0, 0, 0, 1}, {0, 0, 0}};

// Copies a name into one of the fixed fields of OpenXR's records, cut to fit.
template <size_t N>
void SetText(char (&field)[N], const std::string& text) {
  size_t length = std::min(text.size(), N - 1);
  std::memcpy(field, text.data(), length);
  field[length] = 0;
}

// OpenXR's lists are asked for twice: how many there are, then the items.
template <class T, class Call>
std::vector<T> List(const T& item, Call&& call) {
  uint32_t count = 0;
  if (XR_FAILED(call(0, &count, nullptr))) return {};
  std::vector<T> items(count, item);
  if (XR_FAILED(call(count, &count, items.data()))) return {};
  items.resize(count);
  return items;
}

template <class Function>
Function FindFunction(XrInstance instance, const char* name) {
  PFN_xrVoidFunction function = nullptr;
  if (XR_FAILED(xrGetInstanceProcAddr(instance, name, &function))) return nullptr;
  return reinterpret_cast<Function>(function);
}

}  // namespace engine::openxr
