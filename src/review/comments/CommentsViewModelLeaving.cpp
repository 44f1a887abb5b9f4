// CommentsViewModel: comments and notes that aren't sent yet when the user leaves.

#include "engine/core/World.h"
#include "review/comments/CommentsViewModel.h"
#include "review/comments/panel/CommentsPanel.h"
#include "review/comments/placed/StickyNoteComment.h"
#include "review/SaveWithSession.h"

using namespace engine;

namespace brindlow {

// Registers two separate entries under this object, one for the comment in the panel and one for
// the sticky notes. Each brings a way to find, to save and to drop its work, so one can be kept
// while the other is dropped.
void CommentsViewModel::RegisterUnsavedWork() {
  const auto findComment = [this](UnsavedWork::WayOut) -> std::optional<UnsavedItem> {
    // No value means that there is nothing to lose. The panel is tested first because
    // HasUnsentComment uses it.
    if (!commentsPanel_ || !HasUnsentComment()) return std::nullopt;
    return UnsavedItem{.name = "Comment", .details = "Not uploaded yet"};
  };
  const auto dropComment = [this] {
    // Only a new comment is rejected. Changes to an existing one need no step here, and a comment
    // on its way is left to its upload.
    if (IsMakingComment() && !isUploading_) commentsPanel_->CommentRejected();
  };
  const auto findNotes = [this](UnsavedWork::WayOut wayOut) -> std::optional<UnsavedItem> {
    const auto notes = UnsentNotes();
    // Notes are not reported when the way out is HandingOver, although the comment is.
    if (notes.empty() || wayOut == UnsavedWork::WayOut::HandingOver) return std::nullopt;
    return UnsavedItem{.name = notes.size() > 1 ? "Sticky notes" : "Sticky note", .details = "Not sent yet"};
  };
  const auto dropNotes = [this] {  // at once: what is left when its part goes comes back
    for (StickyNoteComment* note : UnsentNotes())
      if (!note->IsUploading()) Owner().World().DestroyNow(&note->Owner());
  };
  UnsavedWork& work = UnsavedWork::Instance();
  work.Register(this, {.find = findComment,
                       .save = [this](UnsavedWork::SaveAs) { return SaveWithSession(SendComment()); },
                       .drop = dropComment});
  work.Register(this, {.find = findNotes,
                       .save = [this](UnsavedWork::SaveAs) { return SaveWithSession(SendNotes()); },
                       .drop = dropNotes});
}

// Three cases count: an upload whose result is still open, changed text of a viewed comment, and a
// draft. A draft without content counts only while it is being recorded.
bool CommentsViewModel::HasUnsentComment() const {
  const CommentDraft* draft = commentsManager_->Draft();
  return isUploading_ || commentsPanel_->HasChangedComment() || (draft && (draft->HasContent() || IsCapturing()));
}

bool CommentsViewModel::IsCapturing() const {
  return commentsPanel_->CurrentInterfaceState() == CommentsPanel::InterfaceState::Recording;
}

// With those on their way, which may still be refused.
std::vector<Ref<StickyNoteComment>> CommentsViewModel::UnsentNotes() const {
  std::vector<Ref<StickyNoteComment>> notes;
  for (BasePlacedComment* label : commentsManager_->UnsubmittedComments())
    if (auto* note = dynamic_cast<StickyNoteComment*>(label); note && (note->HasUnsentText() || note->IsUploading()))
      notes.emplace_back(note);
  return notes;
}

// Sends what the panel holds, whether new or edited. A running recording is stopped first, and the
// wait covers both its end and an upload that had already begun.
Task<SaveOutcome> CommentsViewModel::SendComment() {
  if (IsCapturing()) StopRecording();
  while (IsCapturing() || isUploading_) co_await NextFrame();
  // Asked again after the wait: the earlier upload may have gone through, and then there is
  // nothing left to send twice.
  if (!HasUnsentComment()) co_return SaveOutcome{.isSaved = true};
  const bool isEdit = !IsMakingComment();
  // Text that somebody else changed is not overwritten without asking here; the save fails with a
  // reason instead.
  if (isEdit && commentsPanel_->HasNewerText())
    co_return SaveOutcome{.reason = "Another user has changed the comment's text meanwhile."};
  if (isEdit) commentsPanel_->PrepareEdit();
  const std::string error = co_await SubmitComment(commentsPanel_->TakeLabel(), isEdit);
  co_return SaveOutcome{.isSaved = error.empty(), .reason = error};
}

Task<SaveOutcome> CommentsViewModel::SendNotes() {
  // The list is kept for the whole loop, but its notes can be destroyed during any wait. Each
  // reference is therefore tested again after every pause.
  for (const auto notes = UnsentNotes(); const Ref<StickyNoteComment>& note : notes) {
    while (note && note->IsUploading()) co_await NextFrame();
    if (!note || !note->HasUnsentText()) continue;
    note->TakeTypedText();
    const std::string error = co_await SubmitStickyNote(note);
    // The first failure ends the sending, so with three notes and an error on the second, the
    // third is not tried.
    if (!error.empty()) co_return SaveOutcome{.reason = error};
  }
  co_return SaveOutcome{.isSaved = true};
}

}  // namespace brindlow
