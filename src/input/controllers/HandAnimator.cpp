/*
 * Turns a pose name into a bend for each finger and moves the joints there over several frames.
 * SetBool picks the pose and starts the movement; OnUpdate rests once each finger has arrived.
 */
#include "input/controllers/HandAnimator.h"

#include "engine/core/Clock.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"

namespace brindlow {

COMPONENT(HandAnimator, FIELD(fingers_).Required())

namespace {
constexpr float kSpeed = 500;  // degrees a second
constexpr std::string_view kPoses[] = {"Open", "Point", "Grab"};
constexpr float kRelaxed = 14, kClosed = 68, kThumbClosed = 34, kStretched = 3;
}  // namespace

void HandAnimator::SetBool(std::string_view pose, bool isOn) {
  const auto known = std::ranges::find(kPoses, pose);
  if (known == std::end(kPoses)) return;
  if (isOn)
    pose_ = *known;
  else if (pose_ == pose)
    pose_ = {};
  isMoving_ = true;
}

float HandAnimator::WantedBend(size_t finger) const {
  if (pose_ != "Grab" && pose_ != "Point") return kRelaxed;
  if (finger == 0) return kThumbClosed;
  // For "Point" the thumb bends 34 degrees, the index finger 3 and the others 68.
  return pose_ == "Point" && finger == 1 ? kStretched : kClosed;
}

void HandAnimator::OnEnable() {
  bends_.resize(fingers_.size());
  // Enabling takes the pose at once, without movement.
  for (size_t i = 0; i < fingers_.size(); ++i) bends_[i] = WantedBend(i);
  Bend();
}

void HandAnimator::OnUpdate() {
  if (!isMoving_) return;
  isMoving_ = false;
  for (size_t i = 0; i < fingers_.size(); ++i) {
    const float wanted = WantedBend(i);
    // From 14 to 68 degrees takes about 0.11 seconds.
    bends_[i] = engine::MoveTowards(bends_[i], wanted, kSpeed * engine::Clock::Step());
    isMoving_ |= bends_[i] != wanted;
  }
  Bend();
}

void HandAnimator::Bend() {
  for (size_t i = 0; i < fingers_.size(); ++i) {
    engine::SceneObject* joint = fingers_[i];
    while (joint) {
      // Each joint gets the full angle relative to its parent, so the bends add up along the
      // finger.
      joint->SetLocalRotation(engine::AngleAxis(bends_[i], engine::kRight));
      joint = joint->ChildCount() ? joint->Child(0) : nullptr;
    }
  }
}

}  // namespace brindlow
