#pragma once

#include <filesystem>
#include <memory>

#include "engine/core/Routine.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "review/comments/CommentType.h"

namespace engine {
class Image;
class InputField;
class SoundClip;
class UiImage;
}  // namespace engine

namespace brindlow {

class AudioPlaybackViewModel;
class VideoPlaybackViewModel;

// A comment's picture, sound or video with its text: on the panel's review page and on labels.
class CommentsMediaDisplay : public engine::Component {
  RECORD(CommentsMediaDisplay);

 public:
  // Chooses which parts show. The text can be typed only before the comment is created.
  void ViewComment(CommentType type, const std::string& text, bool isReviewingBeforeCreation);
  void ActivateCommentImage(std::shared_ptr<const engine::Image> image);  // it shows a moment later
  void ShowAudioPlayback(std::shared_ptr<engine::SoundClip> clip);
  void ShowVideoPlayback(const std::filesystem::path& file);
  void ShowTextForEditing();
  void ClearMediaDisplay();
  void ClearVideoFile();  // deletes it, unless a label may show it

  const std::string& CommentInputFieldText() const;
  engine::InputField* CommentTextInputField() const;
  engine::SceneObject* CommentTextInputContainer() const { return commentTextInputContainer_; }

 private:
  engine::Routine ShowImage(std::shared_ptr<const engine::Image> image);

  engine::Ref<engine::SceneObject> commentImageContainer_, commentTextInputContainer_, noCommentTextLabel_;
  engine::Ref<engine::UiImage> commentImage_;
  engine::Ref<AudioPlaybackViewModel> audioPlaybackVM_;
  engine::Ref<VideoPlaybackViewModel> videoPlaybackVM_;
  engine::Ref<engine::InputField> commentTextInputField_;
  std::filesystem::path videoFile_;
  engine::RoutineHandle showingImage_;
};

}  // namespace brindlow
