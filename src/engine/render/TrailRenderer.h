#pragma once

#include <deque>

#include "engine/render/LineRenderer.h"

namespace engine {

// The ribbon that its owner leaves behind when it moves. The line's start is the owner's place.
class TrailRenderer : public LineRenderer {
  RECORD(TrailRenderer);
  void SetFadeTime(float seconds) { fadeTime_ = seconds; }  // game time that a point stays
  void SetMinimumPointDistance(float metres) { minimumPointDistance_ = metres; }
  void Clear();

 protected:
  void OnEnable() override;
  void OnLateUpdate() override;

 private:
  struct Mark {
    Vec3 position;
    double time;
  };
  std::deque<Mark> marks_;  // the oldest first
  float fadeTime_ = 1;
  float minimumPointDistance_ = 0.01f;
};

}  // namespace engine
