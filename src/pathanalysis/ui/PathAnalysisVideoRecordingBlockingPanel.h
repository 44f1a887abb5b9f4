#pragma once

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"

namespace engine {
class UiImage;
class UiText;
}  // namespace engine

namespace brindlow {

// Covers the panel while a video of the playback is recorded, and shows the progress.
class PathAnalysisVideoRecordingBlockingPanel : public engine::Component {
  RECORD(PathAnalysisVideoRecordingBlockingPanel);

 public:
  void UpdateDuration(double seconds);
  void UpdateProgress(float progress);

 private:
  engine::Ref<engine::UiImage> progressbar_;
  engine::Ref<engine::UiText> elapsedTimeText_, videoDurationText_;
  double pathVideoDuration_ = 0;
};

}  // namespace brindlow
