#pragma once

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"
#include "engine/math/Types.h"

namespace engine {

class XrDevice;

// Keeps its owner's local pose that of the person's head or hand, from the frame's first moment on.
class PoseFollower : public Component {
  RECORD(PoseFollower);

 public:
  enum class Part { Head, LeftHand, RightHand, LeftPointer, RightPointer };
  Part Followed() const { return part_; }
  void SetFollowed(Part part) { part_ = part; }

  static void MoveAll(const XrDevice& device);

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  Part part_ = Part::Head;
};
ENUM_NAMES(PoseFollower::Part, Head, LeftHand, RightHand, LeftPointer, RightPointer)

// Marks the object that stands for the tracking space: its origin on the floor. Headset pictures are
// taken from here. The last one that is on counts; without one the tracking space is the world.
class XrOrigin : public Component {
  RECORD(XrOrigin);

 public:
  static Pose ToWorld(const Pose& tracked);
  static Vec3 ToTracking(Vec3 point);

 protected:
  void OnEnable() override;
  void OnDisable() override;
};

}  // namespace engine
