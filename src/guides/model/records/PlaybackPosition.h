#pragma once

#include "guides/model/package/GuideXML.h"

namespace brindlow::Data {

// Where the head is put on a step during auto playback; Euler angles in degrees.
class PlaybackPosition {
 public:
  PlaybackPosition(engine::Guid stepId, engine::Vec3 position, engine::Vec3 rotation)
      : stepId_(stepId), position_(position), rotation_(rotation) {}
  explicit PlaybackPosition(const GuideXML::PlaybackPosition& read)
      : PlaybackPosition(read.StepId, read.Position.Value, read.Rotation.Value) {}

  engine::Guid StepId() const { return stepId_; }
  engine::Vec3 Position() const { return position_; }
  engine::Vec3 Rotation() const { return rotation_; }
  void UpdatePlaybackPosition(engine::Vec3 position, engine::Vec3 rotation) {
    position_ = position, rotation_ = rotation;
  }

 private:
  engine::Guid stepId_;
  engine::Vec3 position_, rotation_;
};

}  // namespace brindlow::Data
