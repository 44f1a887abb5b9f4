#pragma once

#include "review/comments/BaseCommentsManager.h"

namespace brindlow {

class CommentsPanel;
class ImageCaptureManager;

// The comments manager of the session scene: it also owns the panel and starts the captures.
class CommentsManager : public BaseCommentsManager {
  RECORD(CommentsManager);

 public:
  void InitialiseComments() override;
  void PreparePanelInstance();

  void StartVideoRecording();
  void StartAudioRecording();
  void TakeScreenshot();
  void CancelScreenshot();  // one that has been taken but hasn't arrived
  void DisplayRecordingErrorPanel();

 protected:
  void OnWake() override;
  void OnDestroy() override;

 private:
  engine::Ref<CommentsPanel> commentsPanel_;
  engine::Ref<ImageCaptureManager> imageCapture_;
};

}  // namespace brindlow
