// CommentsManager: records and their media on the way to the web platform and back.

#include "engine/core/Log.h"
#include "engine/sound/SoundClip.h"
#include "review/comments/CommentsManager.h"
#include "review/comments/CommentsViewModel.h"
#include "review/comments/ICommentsSession.h"
#include "review/comments/panel/CommentsPanel.h"
#include "review/comments/placed/StickyNoteComment.h"
#include "shell/DataFolders.h"
#include "shell/SessionState.h"
#include "shell/VectorExtensions.h"
#include "web/WebClientManager.h"

using namespace engine;

namespace brindlow {

using VectorExtensions::ToFullString;

namespace {

// One "?" for each character outside ASCII.
Bytes AsciiBytes(const std::string& utf8) {
  Bytes bytes;
  for (const uint8_t byte : utf8) {
    // Continuation bytes in UTF-8 have the form 10xxxxxx. They are skipped, so a longer character
    // leaves one mark, made from its lead byte: "é" is C3 A9, where C3 becomes "?" and A9 (A9 & C0
    // = 80) adds nothing.
    const bool continuesCharacter = (byte & 0xC0) == 0x80;
    if (!continuesCharacter) bytes.push_back(byte < 0x80 ? byte : '?');
  }
  return bytes;
}

// The error code keeps a missing or locked file from throwing. Callers carry on whether or not the
// file went.
void RemoveFile(const std::filesystem::path& file) {
  std::error_code ignored;
  std::filesystem::remove(file, ignored);
}

CommentData RecordOf(const std::string& kind, const CommentPlace& place) {
  // A position or rotation that the place lacks is written as the zero vector, so these fields
  // always hold a full vector text.
  const auto textOf = [](const std::optional<Vec3>& value) { return ToFullString(value.value_or(Vec3(0))); };
  CommentData comment;
  comment.type = kind;
  comment.fileExtension = CommentsManager::FileExtension(kind);
  comment.sessionName = SessionState::Instance().SessionName();
  comment.modelId = place.ModelId;
  comment.experienceName = place.ExperienceName;
  comment.componentInstance = place.ComponentInstance;
  comment.PlacementType = place.PlacementType;
  comment.modelPosition = textOf(place.ModelPosition);
  comment.userPosition = textOf(place.UserPosition);
  comment.userRotation = textOf(place.UserRotation);
  // Unlike the positions, a missing offset leaves the field at its default, so "no offset" stays
  // distinct from an offset of zero.
  if (place.DisplayOffset) comment.displayOffset = ToFullString(*place.DisplayOffset);
  return comment;
}

}  // namespace

// Records -------------------------------------------------------------------------------------------------

CommentData CommentsManager::CreateComment(const std::string& kind) const {
  // While a draft exists its stored place counts, not the spot the pointer has moved to since.
  return RecordOf(kind, draft_ ? draft_->place : PlaceAtPointer());
}

// Carries the identity, author and place of the stored comment over to the new record, so an edit
// changes only the rest: kind, extension, session name, text and media. Without `old` it takes the
// comment viewed in the panel. With neither, the record comes back unchanged and gets no id here.
CommentData CommentsManager::SetEditedCommentData(CommentData comment, const SessionComment* old) {
  if (!old && CommentsPanel::Instance) old = CommentsPanel::Instance->CurrentViewingComment();
  if (!old) return comment;
  comment.commentId = old->Id;
  comment.modelId = old->ModelId;
  comment.experienceName = old->ExperienceName;
  comment.author = old->Author;
  comment.componentInstance = old->ComponentInstanceId;
  comment.modelPosition = old->ModelPosition;
  comment.userPosition = old->UserPosition;
  comment.userRotation = old->UserRotation;
  comment.PlacementType = old->PlacementType;
  comment.displayOffset = old->DisplayOffset;
  return comment;
}

// Later steps override earlier ones. The place comes from the note itself or from CreateComment,
// an edit then puts the stored place over it, and the label's own offset goes last. For a label
// stored at offset A and since moved to B, the edit writes A and the last step B.
CommentData CommentsManager::PrepareComment(const std::string& kind, std::string text, const BasePlacedComment* placed,
                                            bool overwrite) const {
  // The cast gives null for a null `placed` and for other kinds of label, and both then take the
  // place from CreateComment.
  const auto* note = dynamic_cast<const StickyNoteComment*>(placed);
  CommentData comment = note ? RecordOf(kind, *note) : CreateComment(kind);
  comment.text = std::move(text);
  if (overwrite) comment = SetEditedCommentData(std::move(comment), placed ? placed->LinkedComment() : nullptr);
  if (placed && placed->DisplayOffset) comment.displayOffset = ToFullString(*placed->DisplayOffset);
  return comment;
}

// Uploads -------------------------------------------------------------------------------------------------

Task<std::string> CommentsManager::AttachScreenshot(std::string text, Placed placed, bool overwrite) {
  CommentData comment = PrepareComment(COMMENT_IMAGE, std::move(text), placed, overwrite);
  // The job holds its own reference to the picture, so it doesn't reach into draft_ while it
  // encodes. Without a picture it sends empty data.
  const auto encode = [image = draft_->picture] { return image ? image->EncodePng() : Bytes(); };
  comment.data = co_await StartJob(encode);
  co_return co_await SendComment(std::move(comment), overwrite);
}

Task<std::string> CommentsManager::AttachText(std::string text, Placed placed, bool overwrite) {
  CommentData comment = PrepareComment(COMMENT_TEXT, std::move(text), placed, overwrite);
  // Only the data is reduced to ASCII. The text field of the record keeps all its characters.
  comment.data = AsciiBytes(comment.text);
  co_return co_await SendComment(std::move(comment), overwrite);
}

Task<std::string> CommentsManager::AttachAudio(std::string text, Placed placed, bool overwrite) {
  CommentData comment = PrepareComment(COMMENT_AUDIO, std::move(text), placed, overwrite);
  comment.data = draft_->wav;
  // Sound that is already in WAV form is sent as it is. Otherwise the clip is encoded in a job,
  // which shares the clip's data and doesn't need the draft.
  if (comment.data.empty() && draft_->clip) {
    const auto encode = [sound = draft_->clip->SharedData()] { return sound->EncodeWav(); };
    comment.data = co_await StartJob(encode);
  }
  co_return co_await SendComment(std::move(comment), overwrite);
}

// A video travels as a file and not in the record's data. The check comes before any record is
// built, and a path that can't be examined counts as missing too.
Task<std::string> CommentsManager::AttachVideo(std::string text, Placed placed, bool overwrite) {
  const std::filesystem::path file = draft_->video;
  if (std::error_code ignored; !std::filesystem::exists(file, ignored)) co_return "File missing: " + file.string();
  CommentData comment = PrepareComment(COMMENT_VIDEO, std::move(text), placed, overwrite);
  co_return co_await SendCommentFile(std::move(comment), file, overwrite);
}

// The empty path means that the media is in comment.data, and that there is no file to delete
// after the upload.
Task<std::string> CommentsManager::SendComment(CommentData comment, bool overwrite) {
  return SendCommentFile(std::move(comment), {}, overwrite);
}

// The last step of each Attach method. The result is the reason for a failure, or an empty string
// on success.
Task<std::string> CommentsManager::SendCommentFile(CommentData comment, std::filesystem::path file, bool overwrite) {
  const Reply<Guid> reply =
      co_await WebClientManager::Instance()->UploadCommentAsync(std::move(comment), file, overwrite);
  if (!reply.Error.empty()) co_return reply.Error;
  // A reply without an error may still lack a usable id, which counts as a failure as well.
  if (!reply || reply.Result->IsEmpty()) co_return "Failed to upload comment";
  // Deleted only now that the platform has the comment: after a failure the returns above keep the
  // recording for another try.
  if (!file.empty()) RemoveFile(file);
  latestCommentUploadGuid_ = *reply.Result;
  commentsVM_->NotifyCommentUploadCompleted(latestCommentUploadGuid_);
  NotifySessionOfCommentsChange(true);
  co_return "";
}

// Moves a label without touching the rest of the comment, so the session hears that the listing
// hasn't changed.
Task<std::string> CommentsManager::UpdateCommentDisplayOffset(Guid id, std::optional<Vec3> offset) {
  const std::string error = co_await WebClientManager::Instance()->UpdateCommentAsync(id, offset, "");
  if (!error.empty()) co_return error;
  latestCommentUploadGuid_ = id;
  NotifySessionOfCommentsChange(false);
  co_return "";
}

Task<std::string> CommentsManager::DeleteComment(Guid id) {
  const std::string error = co_await WebClientManager::Instance()->DeleteCommentAsync(id);
  if (error.empty()) NotifySessionOfCommentsChange(true);
  co_return error;
}

// The running listing is restarted even when there is no session to notify.
void CommentsManager::NotifySessionOfCommentsChange(bool hasListingChanged) {
  RestartRunningListing();
  if (ICommentsSession::Instance) ICommentsSession::Instance->NotifyCommentsChanged(hasListingChanged);
}

// Downloads -----------------------------------------------------------------------------------------------

std::string CommentsManager::FileExtension(const std::string& kind) {
  if (kind == COMMENT_IMAGE) return "png";
  if (kind == COMMENT_TEXT) return "txt";
  if (kind == COMMENT_AUDIO) return "wav";
  return kind == COMMENT_VIDEO ? "mp4" : "";
}

// The name is the id's text plus the extension, so the same comment always maps to the same file.
// CommentsMediaDisplay::ClearVideoFile depends on this when it compares a file's stem with the ids
// of labels.
std::filesystem::path CommentsManager::CommentFile(Guid id, const std::string& kind) {
  return PersistentDataFolder() / (id.ToText() + "." + FileExtension(kind));
}

// Leaves the file at CommentFile, where DownloadToTexture and DownloadToAudio look for it. Await
// this first.
Task<Arrival> CommentsManager::Download(Guid id, std::string kind) {
  co_return co_await WebClientManager::Instance()->DownloadCommentAsync(id, CommentFile(id, kind), nullptr);
}

// Fetches nothing itself: it reads the file that Download has left and deletes it, readable or
// not. A second call therefore needs a new Download. The result is null if the image is empty.
Task<CommentsManager::Picture> CommentsManager::DownloadToTexture(Guid id) {
  const auto read = [file = CommentFile(id, COMMENT_IMAGE)]() -> Picture {
    Image image = Image::Load(file);
    RemoveFile(file);
    return image.IsEmpty() ? nullptr : std::make_shared<const Image>(std::move(image));
  };
  co_return co_await StartJob(read);
}

Task<CommentsManager::Clip> CommentsManager::DownloadToAudio(Guid id, std::string kind) {
  const auto read = [file = CommentFile(id, kind)] {
    std::string fault;
    SoundData sound = SoundData::Load(file, &fault);
    // The reason is logged here because the caller gets only null.
    if (sound.IsEmpty()) Log::Warning("Failed to download audio clip: {}", fault);
    RemoveFile(file);
    return sound;
  };
  SoundData sound = co_await StartJob(read);
  // The job returns plain sound data, and the clip is made from it after the wait, outside the
  // job.
  co_return sound.IsEmpty() ? nullptr : std::make_shared<SoundClip>(std::move(sound));
}

}  // namespace brindlow
