/*
 * Tells the test runtime which inputs a kind of controller has, and what a simulated controller
 * reports for one of them. Of picks the profile with its path and its test for inputs, which is
 * asked with the hand's path cut off. ValueOf takes the whole path and looks at its end alone. An
 * input is thus accepted by one table and given its value by another, and a new one needs an entry
 * in both.
 */
#include "ControllerProfile.h"

#include <set>

namespace testruntime {
namespace {

using Inputs = std::set<std::string>;

// Looks in the inputs of both hands first, then in those of the given one. "/input/x/click" is
// found for hand 0 but not for hand 1.
bool HasTouchInput(const std::string& input, int hand) {
  static const Inputs kBoth = {"/input/grip/pose",        "/input/aim/pose",        "/input/trigger/value",
                               "/input/trigger/touch",    "/input/squeeze/value",   "/input/thumbstick",
                               "/input/thumbstick/x",     "/input/thumbstick/y",    "/input/thumbstick/click",
                               "/input/thumbstick/touch", "/input/thumbrest/touch", "/output/haptic"};
  static const Inputs kLeft = {"/input/x/click", "/input/x/touch", "/input/y/click", "/input/y/touch",
                               "/input/menu/click"};
  static const Inputs kRight = {"/input/a/click", "/input/a/touch", "/input/b/click", "/input/b/touch",
                                "/input/system/click"};
  return kBoth.contains(input) || (hand ? kRight : kLeft).contains(input);
}

// The two wands are alike, so the hand does not matter.
bool HasWandInput(const std::string& input, int) {
  static const Inputs kInputs = {"/input/grip/pose",      "/input/aim/pose",      "/input/trigger/value",
                                 "/input/trigger/click",  "/input/squeeze/click", "/input/trackpad",
                                 "/input/trackpad/x",     "/input/trackpad/y",    "/input/trackpad/click",
                                 "/input/trackpad/touch", "/input/menu/click",    "/input/system/click",
                                 "/output/haptic"};
  return kInputs.contains(input);
}

bool HasSimpleInput(const std::string& input, int) {
  static const Inputs kInputs = {"/input/grip/pose", "/input/aim/pose", "/input/select/click", "/input/menu/click",
                                 "/output/haptic"};
  return kInputs.contains(input);
}

bool HasHandInput(const std::string& input, int) {
  static const Inputs kInputs = {"/input/grip/pose", "/input/aim/pose", "/input/select/value", "/input/squeeze/value"};
  return kInputs.contains(input);
}

}  // namespace

// The kind's number is the index into the table, so its rows must stand in the order of the
// enumerators.
const ControllerProfile& ControllerProfile::Of(ControllerKind kind) {
  static const ControllerProfile kProfiles[] = {{"/interaction_profiles/oculus/touch_controller", HasTouchInput},
                                                {"/interaction_profiles/htc/vive_controller", HasWandInput},
                                                {"/interaction_profiles/khr/simple_controller", HasSimpleInput},
                                                {"/interaction_profiles/microsoft/hand_interaction", HasHandInput}};
  return kProfiles[static_cast<int>(kind)];
}

// Compares endings and takes the first line that fits. An input that no line fits reads as 0.
std::array<float, 2> ValueOf(const std::string& input, const Controller& controller) {
  const auto is = [&](auto... ends) { return (input.ends_with(ends) || ...); };
  const auto flag = [](bool value) { return std::array<float, 2>{value ? 1.0f : 0.0f, 0}; };
  if (is("trigger/value", "select/value")) return {controller.trigger, 0};
  if (is("squeeze/value")) return {controller.squeeze, 0};
  // A controller has just one trigger value, so a click is derived from it: 0.6 is pressed,
  // exactly 0.5 is not.
  if (is("select/click")) return flag(controller.trigger > 0.5f);
  if (is("squeeze/click")) return flag(controller.squeeze > 0.5f);
  if (is("/thumbstick", "/trackpad")) return {controller.thumbstickX, controller.thumbstickY};
  if (is("thumbstick/click", "trackpad/click")) return flag(controller.thumbstickClick);
  if (is("thumbstick/touch", "trackpad/touch")) return flag(controller.thumbstickTouch);
  if (is("x/click", "a/click")) return flag(controller.lowerButton);
  // The menu button shares a field with Y and B, so on the left touch controller Y and menu go
  // down together.
  if (is("y/click", "b/click", "menu/click")) return flag(controller.upperButton);
  return {0, 0};
}

}  // namespace testruntime
