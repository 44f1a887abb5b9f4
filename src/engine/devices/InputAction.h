#pragma once

#include <string>

#include "engine/core/Event.h"
#include "engine/core/Object.h"
#include "engine/math/Types.h"

namespace engine {

// One input that listeners follow: a button, an analog input, a thumbstick or a part of a pose.
//
// A press raises Started and then Performed, both with the input down; its end raises Cancelled with the input up. An
// analog input is pressed from kPressPoint until it falls below kReleasePoint. A thumbstick raises Started when it
// leaves its rest, Performed at each change and Cancelled, at (0, 0), when it is back. A disabled action rests; one
// that is disabled while held is cancelled.
class InputAction : public Object {
 public:
  enum class Kind { Button, Axis, Stick, Position, Rotation, Tracking };
  static constexpr float kPressPoint = 0.9f, kReleasePoint = 0.75f;

  InputAction(std::string name, Kind kind) : name_(std::move(name)), kind_(kind) {}

  Event<InputAction&> Started;
  Event<InputAction&> Performed;
  Event<InputAction&> Cancelled;

  const std::string& Name() const { return name_; }
  Kind GetKind() const { return kind_; }
  bool IsEnabled() const { return enabled_; }
  void SetEnabled(bool enabled);

  bool IsPressed() const { return isHeld_; }  // of a thumbstick: it is off its rest
  float Value() const;                        // of a button 0 or 1, of a thumbstick its deflection
  Vec2 Stick() const { return kind_ == Kind::Stick ? Vec2(value_) : Vec2(0); }
  Vec3 Position() const { return kind_ == Kind::Position ? Vec3(value_) : Vec3(0); }
  Quat Rotation() const;
  int TrackingFlags() const;  // 1: the position is valid, 2: the rotation is valid

  // Called once a frame by the owner of the action with what the device reports.
  void Feed(Vec4 value);

 private:
  bool IsHeld(Vec4 value) const;
  void Apply(Vec4 value);

  std::string name_;
  Kind kind_;
  Vec4 value_{0};  // rotations as x, y, z, w
  bool enabled_ = true;
  bool isHeld_ = false;
};

}  // namespace engine
