#pragma once

#include <array>
#include <string>

#include "TestRuntime.h"

namespace testruntime {

// One kind of controller as OpenXR describes it: its interaction profile, and which inputs it has.
struct ControllerProfile {
  static const ControllerProfile& Of(ControllerKind kind);

  const char* path;
  bool (*hasInput)(const std::string& input, int hand);  // "/input/trigger/value"; 0 left, 1 right
};

// What the controller reports for an input, named with any path before it. Buttons are 0 or 1.
std::array<float, 2> ValueOf(const std::string& input, const Controller& controller);

}  // namespace testruntime
