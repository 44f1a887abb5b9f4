#pragma once

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"

namespace engine {

class SceneObject;
class XrDevice;

// Keeps its owner's local pose that of the person's head or hand, from the frame's first moment on.
class PoseFollower : public Component {
  RECORD(PoseFollower);

 public:
  enum class Part { Head, LeftHand, RightHand, LeftPointer, RightPointer };
  Part Followed() const { return part_; }
  void SetFollowed(Part part) { part_ = part; }

  static void MoveAll(const XrDevice& device);
  static const SceneObject* ObjectOf(Part part);  // none without a rig

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  Part part_ = Part::Head;
};
ENUM_NAMES(PoseFollower::Part, Head, LeftHand, RightHand, LeftPointer, RightPointer)

}  // namespace engine
