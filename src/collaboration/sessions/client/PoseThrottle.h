#pragma once

#include <optional>

#include "engine/math/Math.h"

namespace brindlow {

// Paces the presenter's poses of model and pointers: one every sixth frame, and only when it has changed.
class PoseThrottle {
 public:
  static constexpr int UPDATE_FRAMES = 6;

  struct Pose {
    engine::Vec3 position{0}, angles{0};
    float size = 0;  // the model's scale, or a pointer's length
  };

  // Call it once a frame. True the first time.
  bool IsDue() {
    if (--updateFrame_ > 0) return false;
    updateFrame_ = UPDATE_FRAMES;
    return true;
  }

  // True when the pose differs from the last one accepted, and so is to be sent.
  bool Accept(const Pose& pose) {
    if (lastSent_ && engine::AreEqual(pose.position, lastSent_->position) &&
        engine::AreEqual(pose.angles, lastSent_->angles) && pose.size == lastSent_->size)
      return false;
    lastSent_ = pose;
    return true;
  }

  void Reset() { *this = {}; }  // the server may hold another pose by now

 private:
  int updateFrame_ = 1;
  std::optional<Pose> lastSent_;
};

}  // namespace brindlow
