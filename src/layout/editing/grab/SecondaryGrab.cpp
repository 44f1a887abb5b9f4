/*
 * Resets the tracking point to its parent's pose and hangs the holder on it unturned and without a
 * parent, so hold_ can follow the hand.
 */
#include "layout/editing/grab/SecondaryGrab.h"

#include "layout/editing/grab/GrabBehaviour.h"

namespace brindlow {

void SecondaryGrab::PlaceHolder(const engine::Bounds& around) {
  hand_.TrackingPoint()->SetLocalPose(engine::Vec3(0), engine::kNoRotation);
  holder_->SetPose(around.Centre(), engine::kNoRotation);
  holder_->SetParent(nullptr);
}

void SecondaryGrab::OnCarrying() {
  hold_.Take(*holder_, *hand_.TrackingPoint());
  if (Recorder().HasMoved()) hold_.Begin();
}

}  // namespace brindlow
