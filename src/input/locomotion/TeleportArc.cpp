/*
 * Samples a ballistic curve from the pointer's pose at even time steps, from the launch down to a
 * fixed depth below it.
 */
#include "input/locomotion/TeleportArc.h"

#include "engine/data/Fields.h"

namespace brindlow {

using engine::Vec3;

COMPONENT(TeleportArc, FIELD(origin_).Required(), FIELD(velocity_), FIELD(acceleration_), FIELD(drop_),
          FIELD(sampleCount_))

std::span<const Vec3> TeleportArc::SamplePoints() {
  assert(sampleCount_ >= 2 && acceleration_ > 0);
  const Vec3 start = origin_->Position(), launch = origin_->Forward() * velocity_;
  // The later root of launch.y * t - acceleration * t * t / 2 = -drop. With the defaults, a level
  // pointer gives about 2.47 seconds.
  const float flightTime = (launch.y + std::sqrt(launch.y * launch.y + 2 * acceleration_ * drop_)) / acceleration_;
  points_.clear();
  for (int i = 0; i < sampleCount_; ++i) {
    const float time = flightTime * static_cast<float>(i) / static_cast<float>(sampleCount_ - 1);
    points_.push_back(start + launch * time - engine::kUp * (acceleration_ * time * time / 2));
  }
  return points_;
}

}  // namespace brindlow
