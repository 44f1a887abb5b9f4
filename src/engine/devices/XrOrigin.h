#pragma once

#include <optional>

#include "engine/core/Component.h"
#include "engine/data/Record.h"
#include "engine/math/Types.h"

namespace engine {

// Marks the object that stands for the tracking space: its origin on the floor. Headset pictures are
// taken from here. The last one that is on counts; without one the tracking space is the world.
class XrOrigin : public Component {
  RECORD(XrOrigin);

 public:
  static Pose ToWorld(const Pose& tracked);
  static Vec3 ToTracking(Vec3 point);

  // Whatever takes the person elsewhere at once ends here. They then stand at `feet`, upright along the up axis of
  // `facing`, and look the way it faces; without it, upright in the world and looking as before.
  static void PlaceUser(Vec3 feet, std::optional<Quat> facing = {});
  // To where they were last placed, carried along by all they have flown or slid since: for a new tracking space.
  static void PlaceUserAgain();
  // The tracking has found its space elsewhere in the real room: there, seen from the old one. The marked object goes
  // along, so that nobody sees anything move.
  static void FollowTracking(const Pose& moved);
  // Lifts them, or lowers them as far as the floor that they were placed on. Returns by how much.
  static float LiftUser(float metres);

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  Pose placed_;  // in the tracking space
  float floor_ = 0;
};

}  // namespace engine
