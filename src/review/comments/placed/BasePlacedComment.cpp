/*
 * Keeps a label in the model in step with the comment record behind it, from before the upload
 * until deletion. Initialise enters the label with the manager as unsubmitted; SetLinkedComment
 * later ties it to a record, and from then on the visibility settings, deletion and offset uploads
 * apply. The label's offset is held in three stages: live in the annotation handler, accepted in
 * DisplayOffset, and stored as text in linkedComment_. Accepting copies the first to the second
 * and a confirmed upload writes the third, so rejecting and reverting know where to return.
 */
#include "review/comments/placed/BasePlacedComment.h"

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "review/comments/CommentsManager.h"
#include "review/comments/CommentsViewModel.h"
#include "review/comments/panel/CommentsPanel.h"
#include "review/comments/placed/PlacedCommentPopUpHandler.h"
#include "shell/SessionState.h"
#include "shell/StringExtensions.h"
#include "shell/VectorExtensions.h"
#include "ui/feedback/ButtonBehaviour.h"
#include "ui/messages/ErrorPanelViewModel.h"
#include "ui/messages/ProgressPanelViewModel.h"

using namespace engine;

namespace brindlow {

FIELDS(BasePlacedComment, FIELD(draggableAnnotationHandler_).Required(),
       FIELD(acceptAndRejectButtonContainer_).Required(), FIELD(acceptButton_).Required(),
       FIELD(attachmentNode_).Required(), FIELD(canvas_).Required(), FIELD(attachedCommentContainer_).Required(),
       FIELD(popUpHandler_).Required(), FIELD(progressPanel_), FIELD(errorPanel_), METHOD(OnDeleteButtonPressed))

void BasePlacedComment::Initialise() {
  if (std::exchange(hasInitialised_, true)) return;
  baseCommentsManager_ = CommentsManager::Instance;
  SetCanvasScale(CommentsManager::PlacedCommentsScale());
  draggableAnnotationHandler_->DraggableAnnotationUpdated.Add(this, &BasePlacedComment::UpdatePopUpHandlerPosition);
  draggableAnnotationHandler_->OnAnnotationRepositioned.Add(this, &BasePlacedComment::OnAnnotationRepositioned);
  baseCommentsManager_->AddUnsubmittedComment(*this);
  // Before a record is linked this ends in FullyVisible whatever the user's setting is, which lets
  // the next call show the canvas.
  ApplyVisibilitySettings();
  SetCanvasActive(true);
  isCurrentlyHost_ = SessionState::Instance().IsPresenter();
  SessionState::Instance().PresenterChanged.Add(this, &BasePlacedComment::PresenterChanged);
}

// The attachment point is destroyed by the annotation handler.
void BasePlacedComment::OnDestroy() {
  // Null until Initialise has run; such a label was not entered with the manager, so there is
  // nothing to take out.
  if (!baseCommentsManager_) return;
  baseCommentsManager_->RemoveUnsubmittedComment(*this);
  if (!linkedComment_) return;
  // Another label may be registered for the same record by now, and its entry must outlive this
  // one.
  const BasePlacedComment* registered = baseCommentsManager_->FindPlacedComment(linkedComment_->Id);
  if (!registered || registered == this) baseCommentsManager_->RemovePlacedComment(linkedComment_->Id);
}

// The record ----------------------------------------------------------------------------------------------

void BasePlacedComment::SetLinkedComment(const SessionComment& comment, const std::string& instanceName) {
  Initialise();
  // An empty name destroys the label before the record is linked.
  if (instanceName.empty()) return Owner().World().Destroy(&Owner());
  linkedComment_ = comment;
  ApplyVisibilitySettings();
  SetCanvasActive(true);
}

// Empty text leaves the earlier value in place, so a record without a display offset does not
// reset one that is already held. ComponentPathExtension is overwritten even by an empty id.
void BasePlacedComment::SetInitialValues(const SessionComment& comment) {
  const auto take = [](std::optional<Vec3>& value, const std::string& text) {
    if (!text.empty()) value = StringExtensions::ToVector3(text);
  };
  take(UserPosition, comment.UserPosition);
  take(UserRotation, comment.UserRotation);
  take(ModelPosition, comment.ModelPosition);
  take(DisplayOffset, comment.DisplayOffset);
  ComponentPathExtension = comment.ComponentInstanceId;
}

void BasePlacedComment::UpdateCommentDetails(const SessionComment& comment) {
  // Must be measured before SetInitialValues overwrites DisplayOffset. With a live and an accepted
  // offset of (0,1,0) the difference is zero, and a listing that says (0,2,0) moves the label by
  // (0,1,0). With a live offset of (0,3,0) the difference is (0,2,0), and the label stays. The
  // limit applies to the squared length, so a shift below 0.00001 counts as none.
  const Vec3 moved = draggableAnnotationHandler_->Offset() - DisplayOffset.value_or(Vec3(0));
  linkedComment_ = comment;
  SetInitialValues(comment);
  if (glm::dot(moved, moved) < 1e-10f) MoveLabelTo(DisplayOffset.value_or(Vec3(0)));
}

bool BasePlacedComment::MayDelete() const {
  return isCurrentlyHost_ ||
         (linkedComment_ && CommentsManager::CheckCurrentUserMatchesCommentAuthor(linkedComment_->AuthorEmail));
}

void BasePlacedComment::DeleteLinkedComment() {
  if (!linkedComment_) return Log::Error("DeleteLinkedComment requested, but _linkedComment is null, returning");
  // The manager runs it, because a routine of this label would stop when the label is hidden.
  if (!deletion_.IsRunning()) deletion_ = baseCommentsManager_->StartRoutine(Delete(this, linkedComment_->Id));
}

// Takes a copy of the id and a Ref to the label, because the label may be gone when the request
// returns. An empty error means success, and the listing is then refreshed even without the label.
// After a failure the label stays and shows the error.
Routine BasePlacedComment::Delete(Ref<BasePlacedComment> label, Guid id) {
  const std::string error = co_await CommentsManager::Instance->DeleteComment(id);
  if (error.empty()) {
    if (CommentsPanel::Instance) CommentsPanel::Instance->RefreshCommentsListing(false);
    if (label) World::Get().Destroy(&label->Owner());
  } else if (label) {
    label->ShowError("Delete Error", error);
  }
}

void BasePlacedComment::ShowError(const std::string& title, const std::string& message) {
  if (!errorPanel_) return Log::Error("No linked Error Panel");
  errorPanel_->ShowError(title, message);
}

// Visibility ----------------------------------------------------------------------------------------------

void BasePlacedComment::ApplyVisibilitySettings() {
  currentVisibilitySetting_ = CommentsManager::PlacedCommentsVisibilitySetting();
  SetCommentVisibility(currentVisibilitySetting_, IsKindShown());
}

void BasePlacedComment::SetCommentVisibility(PlacedCommentsVisibility visibility, bool isKindShown) {
  using enum PlacedCommentsVisibility;
  if (!linkedComment_) {
    visibility = FullyVisible;
    isKindShown = true;
  }
  // Returns before the setting is recorded; the next call for a shown kind records it.
  if (!isKindShown) return SetAttachmentNodeActive(false);
  currentVisibilitySetting_ = visibility;
  if (visibility != NotVisible && visibility != VisibleOnHover && visibility != FullyVisible)
    return Log::Warning("PlacedCommentVisibility Setting: {} not currently handled in SetCommentVisibility.",
                        static_cast<int>(visibility));
  popUpHandler_->Owner().SetActive(visibility == VisibleOnHover);  // else its collider would only be in the way
  SetAttachmentNodeActive(visibility != NotVisible);
  // For VisibleOnHover this closes the canvas and the attached container, leaving the hover target
  // switched on above.
  if (visibility != NotVisible) DisplayCanvas(visibility == FullyVisible);
}

// A request to show is granted only if the setting or an open pop-up allows it. DisplayCanvas
// makes no such check and switches the attached container as well.
void BasePlacedComment::SetCanvasActive(bool isActive) {
  canvas_->SetActive(isActive &&
                     (currentVisibilitySetting_ == PlacedCommentsVisibility::FullyVisible || popUpHandler_->IsOpen()));
}

void BasePlacedComment::DisplayCanvas(bool isShown) {
  canvas_->SetActive(isShown);
  attachedCommentContainer_->SetActive(isShown);
}

// The owner goes off together with the node, which is why work that must outlast hiding, such as
// Delete, runs on another component.
void BasePlacedComment::SetAttachmentNodeActive(bool isActive) {
  attachmentNode_->SetActive(isActive);
  Owner().SetActive(isActive);
}

// Place ---------------------------------------------------------------------------------------------------

void BasePlacedComment::SetAttachmentPointParent(SceneObject& node) {
  draggableAnnotationHandler_->AnnotationLineStart()->SetParent(&node);
}

void BasePlacedComment::SetAttachmentPointLocalPosition(Vec3 position) {
  draggableAnnotationHandler_->AnnotationLineStart()->SetLocalPosition(position);
}

Vec3 BasePlacedComment::GetAttachmentPointPosition() const {
  const SceneObject* point = draggableAnnotationHandler_->AnnotationLineStart();
  return point ? point->Position() : attachmentNode_->Position();
}

Vec3 BasePlacedComment::GetAttachmentPointLocalPosition() const {
  const SceneObject* point = draggableAnnotationHandler_->AnnotationLineStart();
  return point ? point->LocalPosition() : Vec3(0);
}

void BasePlacedComment::SetAttachmentDisplayOffsetPosition(Vec3 movement) {
  draggableAnnotationHandler_->MoveOffset(movement, false);
}

// The handler takes a movement rather than a target, so the present offset is subtracted: from
// (0,0.5,0) to (0,2,0) it passes (0,1.5,0).
void BasePlacedComment::MoveLabelTo(Vec3 offset) {
  SetAttachmentDisplayOffsetPosition(offset - draggableAnnotationHandler_->Offset());
}

// The hover target is active only under VisibleOnHover, so other labels skip the work. The
// position is written only when it differs.
void BasePlacedComment::UpdatePopUpHandlerPosition() {
  SceneObject& hoverTarget = popUpHandler_->Owner();
  if (!hoverTarget.IsActive()) return;
  if (const Vec3 point = GetAttachmentPointPosition(); hoverTarget.Position() != point) hoverTarget.SetPosition(point);
}

// While the annotation handler is active it moves the label itself.
void BasePlacedComment::OnLateUpdate() {
  if (draggableAnnotationHandler_->Owner().IsActiveInHierarchy()) return;
  draggableAnnotationHandler_->UpdateAttachmentNodePosition();
  UpdatePopUpHandlerPosition();
}

// Moving the label ----------------------------------------------------------------------------------------

void BasePlacedComment::OnAnnotationRepositioned() {
  // Further moves stop here while the buttons show, so the accept button's state is left alone
  // until the user has decided.
  if (acceptAndRejectButtonContainer_->IsActive()) return;
  acceptAndRejectButtonContainer_->SetActive(true);
  acceptButton_->SetInteractable(true);
}

// Changes only the local value; sending it is a separate step, UpdateCommentDisplayOffset.
void BasePlacedComment::OnAcceptDraggableRepositionButtonPressed() {
  DisplayOffset = draggableAnnotationHandler_->Offset();
  acceptAndRejectButtonContainer_->SetActive(false);
}

void BasePlacedComment::OnRejectDraggableRepositionButtonPressed() {
  MoveLabelTo(DisplayOffset.value_or(Vec3(0)));
  acceptAndRejectButtonContainer_->SetActive(false);
}

void BasePlacedComment::UpdateCommentDisplayOffset() {
  if (linkedComment_ && DisplayOffset)  // a new comment's offset is sent with its upload
    baseCommentsManager_->CommentsViewModel()->UpdateCommentDisplayOffset(linkedComment_->Id, *DisplayOffset);
}

// Brings the local record up to the uploaded offset, so that a later RevertDisplayOffset returns
// here and not to an older place.
void BasePlacedComment::ConfirmDisplayOffset(Vec3 offset) {
  if (linkedComment_) linkedComment_->DisplayOffset = VectorExtensions::ToFullString(offset);
}

// Accepting has already overwritten DisplayOffset, so it is first restored from the record; the
// reject step then moves the label and hides the buttons. With (0,1,0) in the record and (0,3,0)
// accepted, the label moves by (0,-2,0).
void BasePlacedComment::RevertDisplayOffset() {
  if (linkedComment_) DisplayOffset = StringExtensions::ToVector3(linkedComment_->DisplayOffset);
  OnRejectDraggableRepositionButtonPressed();
}

}  // namespace brindlow
