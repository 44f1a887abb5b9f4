#include "engine/devices/InputAction.h"

namespace engine {

void InputAction::SetEnabled(bool enabled) {
  if (enabled == enabled_) return;
  enabled_ = enabled;
  // Enabling takes effect with the next Feed, so that new listeners get their events in the frame's usual order.
  if (!enabled) Apply(Vec4(0));
}

bool InputAction::IsHeld(Vec4 value) const {
  switch (kind_) {
    case Kind::Button:
    case Kind::Axis:
      return value.x >= (isHeld_ ? kReleasePoint : kPressPoint);
    case Kind::Stick:
      return value.x != 0 || value.y != 0;
    default:
      return false;
  }
}

float InputAction::Value() const {
  switch (kind_) {
    case Kind::Button:
    case Kind::Axis:
      return value_.x;
    case Kind::Stick:
      return glm::length(Vec2(value_));
    default:
      return 0;
  }
}

Quat InputAction::Rotation() const {
  if (kind_ != Kind::Rotation || value_ == Vec4(0)) return kNoRotation;
  return {value_.w, value_.x, value_.y, value_.z};
}

int InputAction::TrackingFlags() const {
  return kind_ == Kind::Tracking ? static_cast<int>(value_.x) : 0;
}

void InputAction::Feed(Vec4 value) {
  if (enabled_) Apply(value);
}

void InputAction::Apply(Vec4 value) {
  bool wasHeld = isHeld_;
  bool changed = value != value_;
  value_ = value;
  bool isHeld = isHeld_ = IsHeld(value_);
  if (isHeld && !wasHeld) Started(*this);
  // A handler of Started may have disabled the action.
  if (isHeld && isHeld_ && (!wasHeld || (kind_ == Kind::Stick && changed))) Performed(*this);
  if (wasHeld && !isHeld) Cancelled(*this);
}

}  // namespace engine
