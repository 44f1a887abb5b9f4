#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class UiImage;
}  // namespace engine

namespace brindlow {

// The mark on a comparison's time bar where one recording ends.
class PathAnalysisPlaybackDurationIndicator : public engine::Component {
  RECORD(PathAnalysisPlaybackDurationIndicator);

 public:
  void SetIndicatorColor(const engine::Color& colour);
  void PositionIndicator(double pathDurationRatio);  // a fraction of the parent's width

 private:
  engine::Ref<engine::UiImage> indicatorImage_;
};

}  // namespace brindlow
