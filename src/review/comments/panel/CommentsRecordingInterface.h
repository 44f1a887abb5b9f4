#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "review/comments/CommentType.h"

namespace engine {
class UiImage;
class UiText;
}  // namespace engine

namespace brindlow {

class CommentsPanel;

// The page that shows while sound or video is recorded.
class CommentsRecordingInterface : public engine::Component {
  RECORD(CommentsRecordingInterface);

 public:
  void Initialise(CommentsPanel& panel);
  void DisplayProgress(CommentType type);
  void SetProgress(float fraction);
  void OnStopRecordingButtonPressed();

 private:
  engine::Ref<engine::UiImage> recordingBar_, commentTypeIndicatorImage_;
  engine::Ref<engine::UiText> recordingHintText_;
  engine::Ref<CommentsPanel> commentsPanel_;
};

}  // namespace brindlow
