/*
 * Shows how far a video has got, as a filled bar and as elapsed time beside the full length.
 * UpdateDuration keeps the length that UpdateProgress multiplies, so it has to come first.
 */
#include "pathanalysis/ui/PathAnalysisVideoRecordingBlockingPanel.h"

#include "engine/data/Fields.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "shell/DisplayText.h"

namespace brindlow {

COMPONENT(PathAnalysisVideoRecordingBlockingPanel, FIELD(progressbar_).Required(), FIELD(elapsedTimeText_).Required(),
          FIELD(videoDurationText_).Required())

void PathAnalysisVideoRecordingBlockingPanel::UpdateDuration(double seconds) {
  pathVideoDuration_ = seconds;
  videoDurationText_->SetText(VantorHelpers::GetTimeDisplayString(seconds));
}

void PathAnalysisVideoRecordingBlockingPanel::UpdateProgress(float progress) {
  progressbar_->SetFillAmount(progress);
  // With 80 seconds stored, a progress of 0.5 shows the time for 40.
  elapsedTimeText_->SetText(VantorHelpers::GetTimeDisplayString(pathVideoDuration_ * progress));
}

}  // namespace brindlow
