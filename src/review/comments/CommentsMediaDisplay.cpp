/*
 * Shows one comment's media and text, for review before it is created or for viewing afterwards.
 * ViewComment chooses the visible parts by type, and the methods for image, audio and video then
 * fill the matching one. A picture arrives through a routine that can be stopped, so that a late
 * one can't appear over newer content. The path of the last video is kept until ClearVideoFile,
 * which decides whether the file may go.
 */
#include "review/comments/CommentsMediaDisplay.h"

#include "engine/core/Tasks.h"
#include "engine/data/Fields.h"
#include "engine/render/Texture.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/UiImage.h"
#include "media/playback/AudioPlaybackViewModel.h"
#include "media/playback/VideoPlaybackViewModel.h"
#include "review/comments/CommentsManager.h"

using namespace engine;

namespace brindlow {

COMPONENT(CommentsMediaDisplay, FIELD(commentImageContainer_).Required(), FIELD(commentImage_).Required(),
          FIELD(audioPlaybackVM_).Required(), FIELD(videoPlaybackVM_).Required(),
          FIELD(commentTextInputContainer_).Required(), FIELD(noCommentTextLabel_).Required(),
          FIELD(commentTextInputField_).Required())

void CommentsMediaDisplay::ViewComment(CommentType type, const std::string& text, bool isReviewingBeforeCreation) {
  // During review the field shows even when empty, so that there is somewhere to type. A stored
  // comment with empty text shows the label instead.
  const bool showsField = isReviewingBeforeCreation || !text.empty();
  commentTextInputContainer_->SetActive(showsField);
  commentTextInputField_->SetText(text);
  commentTextInputField_->SetInteractable(isReviewingBeforeCreation);
  noCommentTextLabel_->SetActive(!showsField);
  videoPlaybackVM_->Owner().SetActive(type == CommentType::Video);
  audioPlaybackVM_->Owner().SetActive(type == CommentType::Audio);
  commentImageContainer_->SetActive(type == CommentType::Picture);
}

void CommentsMediaDisplay::ActivateCommentImage(std::shared_ptr<const Image> image) {
  // Hides the previous picture until ShowImage has the new one ready.
  commentImage_->Owner().SetActive(false);
  commentImageContainer_->SetActive(true);
  // Without this, a slower copy of an earlier picture could finish last and replace the new one.
  showingImage_.Stop();
  showingImage_ = engine::StartRoutine(ShowImage(std::move(image)));  // also while the label is folded
}

// The texture gets a copy of the image, made on a worker: copying a photograph takes longer than a frame.
Routine CommentsMediaDisplay::ShowImage(std::shared_ptr<const Image> image) {
  // The routine keeps its own reference and tests it after the wait, as the image element may be
  // destroyed while the copy is made.
  const Ref<UiImage> target = commentImage_;
  const auto copy = [image] { return *image; };
  Image pixels = co_await StartJob(copy);
  if (!target) co_return;
  const TextureOptions options{.wrap = TextureWrap::Clamp};
  target->SetSprite(Sprite::Of(std::make_shared<Texture>("Comment", std::move(pixels), options)));
  target->Owner().SetActive(true);
}

void CommentsMediaDisplay::ShowAudioPlayback(std::shared_ptr<SoundClip> clip) {
  audioPlaybackVM_->Show(std::move(clip));
}

void CommentsMediaDisplay::ShowVideoPlayback(const std::filesystem::path& file) {
  videoFile_ = file;
  videoPlaybackVM_->Show(file);
}

void CommentsMediaDisplay::ShowTextForEditing() {
  commentTextInputContainer_->SetActive(true);
  noCommentTextLabel_->SetActive(false);
}

void CommentsMediaDisplay::ClearMediaDisplay() {
  // Comes first, or a copy still under way would set a sprite again after the clearing.
  showingImage_.Stop();
  commentImageContainer_->SetActive(false);
  commentImage_->SetSprite(nullptr);
  audioPlaybackVM_->Close();
  videoPlaybackVM_->Close();
}

void CommentsMediaDisplay::ClearVideoFile() {
  // Taking the path out of the field makes a second call do nothing. The stem is the file name
  // without extension, which for a downloaded comment is its id.
  const std::string name = std::exchange(videoFile_, {}).stem();
  if (name.empty() || !videoPlaybackVM_) return;
  if (const CommentsManager* manager = CommentsManager::Instance)
    for (const auto& [id, label] : manager->PlacedComments())
      if (id.ToText() == name) return;
  videoPlaybackVM_->RemoveFile();
}

const std::string& CommentsMediaDisplay::CommentInputFieldText() const {
  return commentTextInputField_->Text();
}

InputField* CommentsMediaDisplay::CommentTextInputField() const {
  return commentTextInputField_;
}

}  // namespace brindlow
