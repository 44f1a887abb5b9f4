// BaseCommentsManager: records and their media on the way to the web platform and back.

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/sound/SoundClip.h"
#include "media/capture/MediaCaptureManager.h"
#include "review/comments/BaseCommentsManager.h"
#include "review/comments/CommentsViewModel.h"
#include "review/comments/ICommentsSession.h"
#include "review/comments/panel/CommentsPanel.h"
#include "review/comments/placed/StickyNoteComment.h"
#include "shell/ApplicationManager.h"
#include "shell/DataFolders.h"
#include "shell/SessionState.h"
#include "shell/VectorExtensions.h"
#include "web/ExperienceLoading.h"
#include "web/WebClientManager.h"

using namespace engine;

namespace brindlow {

using VectorExtensions::ToFullString;

namespace {

// One "?" for each character outside ASCII.
Bytes AsciiBytes(const std::string& utf8) {
  Bytes bytes;
  // Each byte is read as unsigned, so the comparisons also hold where char is signed. A character
  // outside ASCII gives its "?" at the lead byte and its continuation bytes are dropped: the two
  // bytes C3 A9 become one "?".
  for (const uint8_t byte : utf8) {
    const bool continuesCharacter = (byte & 0xC0) == 0x80;
    if (!continuesCharacter) bytes.push_back(byte < 0x80 ? byte : '?');
  }
  return bytes;
}

void RemoveFile(const std::filesystem::path& file) {
  // The overload with an error code doesn't throw, so a file that is absent or locked is passed
  // over without a report.
  std::error_code ignored;
  std::filesystem::remove(file, ignored);
}

}  // namespace

// Records -------------------------------------------------------------------------------------------------

CommentData BaseCommentsManager::CreateComment(const std::string& kind) const {
  // The poses come from the last CaptureUserAndPointer, which has to run first. Positions are
  // divided by the unit scale, while angles go as they are.
  const float unit = CommentUnitScale();
  CommentData comment;
  comment.type = kind;
  comment.fileExtension = FileExtension(kind);
  if (const auto& file = ApplicationManager::Instance().CurrentBaseCADFile()) comment.modelId = file->Id;
  if (ExperienceData::Experience) comment.experienceName = ExperienceData::Experience->Name;
  comment.sessionName = SessionState::Instance().SessionName();
  comment.userPosition = ToFullString(userPosition_ / unit);
  comment.userRotation = ToFullString(userRotation_);
  // An unsent label takes precedence over the captured part. Its position is relative to the node
  // it is pinned to, not to the model root as in the other branch.
  if (const BasePlacedComment* label = AttachmentInProgress()) {
    comment.componentInstance = label->ComponentInstance;
    comment.modelPosition = ToFullString(label->GetAttachmentPointLocalPosition() / unit);
    comment.PlacementType = COMMENT_ATTACHED_TO_PART;
  } else {
    comment.componentInstance = componentName_;
    comment.modelPosition = ToFullString(modelPosition_ / unit);
    comment.PlacementType = componentName_.empty() ? COMMENT_UNLINKED : COMMENT_SELECTED_PART;
  }
  return comment;
}

// Turns a new record into the replacement of an old one: id, author and place come from the old,
// while type, text, extension and media stay new. With no old record given or being viewed, the
// new one goes back unchanged.
CommentData BaseCommentsManager::SetEditedCommentData(CommentData comment, const SessionComment* old) {
  if (!old && CommentsPanel::Instance) old = CommentsPanel::Instance->CurrentViewingComment();
  if (!old) return comment;
  comment.commentId = old->Id;
  comment.author = old->Author;
  comment.componentInstance = old->ComponentInstanceId;
  comment.modelPosition = old->ModelPosition;
  comment.userPosition = old->UserPosition;
  comment.userRotation = old->UserRotation;
  comment.PlacementType = old->PlacementType;
  comment.displayOffset = old->DisplayOffset;
  return comment;
}

CommentData BaseCommentsManager::PrepareComment(const std::string& kind, std::string text,
                                                const BasePlacedComment* placed, bool overwrite) const {
  CommentData comment = CreateComment(kind);
  comment.text = std::move(text);
  // The cast gives null both for a label of another type and for no label at all, so those keep
  // what CreateComment filled in.
  if (dynamic_cast<const StickyNoteComment*>(placed)) {  // it was given its own pose when it was placed
    comment.PlacementType = COMMENT_STICKY_NOTE;
    comment.componentInstance = placed->ComponentInstance;
    if (placed->ModelPosition) comment.modelPosition = ToFullString(*placed->ModelPosition);
    if (placed->UserPosition) comment.userPosition = ToFullString(*placed->UserPosition);
    if (placed->UserRotation) comment.userRotation = ToFullString(*placed->UserRotation);
  }
  // Comes after the note's own pose, so that the old place wins, and before the display offset, so
  // that a label dragged since then sends its present offset. Without a linked comment, the one
  // being viewed in the panel is used.
  if (overwrite) comment = SetEditedCommentData(std::move(comment), placed ? placed->LinkedComment() : nullptr);
  if (placed && placed->DisplayOffset) comment.displayOffset = ToFullString(*placed->DisplayOffset);
  return comment;
}

// Uploads -------------------------------------------------------------------------------------------------

Task<std::string> BaseCommentsManager::AttachScreenshot(std::string text, Placed placed, bool overwrite) {
  CommentData comment = PrepareComment(COMMENT_IMAGE, std::move(text), placed, overwrite);
  // The job holds its own reference to the picture, so ClearData may drop screenshot_ while it is
  // being encoded. No picture gives empty data.
  const auto encode = [image = screenshot_] { return image ? image->EncodePng() : Bytes(); };
  comment.data = co_await StartJob(encode);
  co_return co_await SendComment(std::move(comment), overwrite);
}

Task<std::string> BaseCommentsManager::AttachText(std::string text, Placed placed, bool overwrite) {
  CommentData comment = PrepareComment(COMMENT_TEXT, std::move(text), placed, overwrite);
  // Read from the record, since text has been moved from. Only this copy loses the characters
  // outside ASCII; comment.text keeps them.
  comment.data = AsciiBytes(comment.text);
  co_return co_await SendComment(std::move(comment), overwrite);
}

Task<std::string> BaseCommentsManager::AttachAudio(std::string text, Placed placed, bool overwrite) {
  CommentData comment = PrepareComment(COMMENT_AUDIO, std::move(text), placed, overwrite);
  comment.data = mediaData_;
  // Recorded bytes are sent as they are, and the clip is encoded only when there are none. The job
  // shares the sound data rather than the clip, so audioClip_ may be replaced meanwhile.
  if (comment.data.empty() && audioClip_) {
    const auto encode = [sound = audioClip_->SharedData()] { return sound->EncodeWav(); };
    comment.data = co_await StartJob(encode);
  }
  co_return co_await SendComment(std::move(comment), overwrite);
}

Task<std::string> BaseCommentsManager::AttachVideo(std::string text, Placed placed, bool overwrite) {
  std::error_code ignored;
  // As in the other uploads, the returned string is an error message, and an empty one means
  // success.
  if (!std::filesystem::exists(videoDataFilePath_, ignored)) co_return "File missing: " + videoDataFilePath_.string();
  CommentData comment = PrepareComment(COMMENT_VIDEO, std::move(text), placed, overwrite);
  co_return co_await SendCommentFile(std::move(comment), videoDataFilePath_, overwrite);
}

Task<std::string> BaseCommentsManager::SendComment(CommentData comment, bool overwrite) {
  return SendCommentFile(std::move(comment), {}, overwrite);
}

Task<std::string> BaseCommentsManager::SendCommentFile(CommentData comment, std::filesystem::path file,
                                                       bool overwrite) {
  // The comment and the path are parameters by value because the coroutine's frame has to keep
  // them across this wait. The path is not moved, as it is needed afterwards to remove the file.
  const Reply<Guid> reply =
      co_await WebClientManager::Instance()->UploadCommentAsync(std::move(comment), file, overwrite);
  if (!reply.Error.empty()) co_return reply.Error;
  if (!reply || reply.Result->IsEmpty()) co_return "Failed to upload comment";
  // Removed only after an id has come back, so that a failed upload leaves the recording for
  // another try.
  if (!file.empty()) RemoveFile(file);
  latestCommentUploadGuid_ = *reply.Result;
  commentsVM_->NotifyCommentUploadCompleted(latestCommentUploadGuid_);
  NotifySessionOfCommentsChange(true);
  co_return "";
}

Task<std::string> BaseCommentsManager::UpdateCommentDisplayOffset(Guid id, std::optional<Vec3> offset) {
  const std::string error = co_await WebClientManager::Instance()->UpdateCommentAsync(id, offset, "");
  if (!error.empty()) co_return error;
  latestCommentUploadGuid_ = id;
  // False, since the set of comments is the same; only a label has moved.
  NotifySessionOfCommentsChange(false);
  co_return "";
}

Task<std::string> BaseCommentsManager::DeleteComment(Guid id) {
  const std::string error = co_await WebClientManager::Instance()->DeleteCommentAsync(id);
  if (error.empty()) NotifySessionOfCommentsChange(true);
  co_return error;
}

void BaseCommentsManager::NotifySessionOfCommentsChange(bool hasListingChanged) {
  // A listing under way may hold the records from before the change, so it is restarted before the
  // session hears of it.
  RestartRunningListing();
  if (ICommentsSession::Instance) ICommentsSession::Instance->NotifyCommentsChanged(hasListingChanged);
}

// The capture ---------------------------------------------------------------------------------------------

void BaseCommentsManager::SetAudioData(const Bytes& wav, Clip clip) {
  mediaData_ = wav;
  audioClip_ = std::move(clip);
}

void BaseCommentsManager::SetImageData(Picture image) {
  screenshot_ = std::move(image);
  commentsVM_->ReviewScreenshot(screenshot_);
}

void BaseCommentsManager::ClearData() {
  screenshot_ = nullptr;
  mediaData_.clear();
  // The field is emptied before the object is destroyed, so CurrentVideoCaptureManager can't hand
  // out one that is on its way out.
  if (VideoCaptureManager* video = std::exchange(currentVideoCaptureManager_, nullptr))
    Owner().World().Destroy(&video->Owner());
  if (AudioCaptureManager* audio = std::exchange(currentAudioCaptureManager_, nullptr))
    Owner().World().Destroy(&audio->Owner());
}

VideoCaptureManager* BaseCommentsManager::CurrentVideoCaptureManager() const {
  return currentVideoCaptureManager_;
}

AudioCaptureManager* BaseCommentsManager::CurrentAudioCaptureManager() const {
  return currentAudioCaptureManager_;
}

// Downloads -----------------------------------------------------------------------------------------------

std::string BaseCommentsManager::FileExtension(const std::string& kind) {
  if (kind == COMMENT_IMAGE) return "png";
  if (kind == COMMENT_TEXT) return "txt";
  if (kind == COMMENT_AUDIO) return "wav";
  return kind == COMMENT_VIDEO ? "mp4" : "";
}

std::filesystem::path BaseCommentsManager::CommentFile(Guid id, const std::string& kind) {
  // Download writes to this path and the two readers below open it, so they have to agree on id
  // and kind. A kind without an extension gives a name that ends in a dot.
  return PersistentDataFolder() / (id.ToText() + "." + FileExtension(kind));
}

Task<bool> BaseCommentsManager::Download(Guid id, std::string kind) {
  co_return co_await WebClientManager::Instance()->DownloadCommentAsync(id, CommentFile(id, kind), nullptr);
}

Task<BaseCommentsManager::Picture> BaseCommentsManager::DownloadToTexture(Guid id) {
  // Needs a finished Download of this id. The file is removed whether or not it could be decoded,
  // so another call needs a fresh download; without a picture the result is null.
  const auto read = [file = CommentFile(id, COMMENT_IMAGE)]() -> Picture {
    Image image = Image::Load(file);
    RemoveFile(file);
    return image.IsEmpty() ? nullptr : std::make_shared<const Image>(std::move(image));
  };
  co_return co_await StartJob(read);
}

Task<BaseCommentsManager::Clip> BaseCommentsManager::DownloadToAudio(Guid id, std::string kind) {
  const auto read = [file = CommentFile(id, kind)] {
    std::string fault;
    SoundData sound = SoundData::Load(file, &fault);
    if (sound.IsEmpty()) Log::Warning("Failed to download audio clip: {}", fault);
    RemoveFile(file);
    return sound;
  };
  // The job only loads the sound and removes the file; the SoundClip is made after the wait,
  // outside the job.
  SoundData sound = co_await StartJob(read);
  co_return sound.IsEmpty() ? nullptr : std::make_shared<SoundClip>(std::move(sound));
}

}  // namespace brindlow
