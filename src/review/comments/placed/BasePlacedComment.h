#pragma once

#include <optional>
#include <string>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "review/comments/CommentPlace.h"
#include "review/comments/PlacedCommentsVisibility.h"
#include "ui/space/DraggableAnnotationHandler.h"
#include "web/records/PlatformRecords.h"

namespace brindlow {

class CommentsManager;
class ButtonBehaviour;
class ErrorPanelViewModel;
class PlacedCommentPopUpHandler;
class ProgressPanelViewModel;

// A comment that shows in the model: a label on a line from a point that is pinned to a part.
class BasePlacedComment : public engine::Component, public CommentPlace {
  RECORD(BasePlacedComment);

 public:
  engine::Guid UploadedId;  // set when the upload ends, before the record has been fetched

  virtual void Initialise();  // once
  virtual void SetLinkedComment(const SessionComment& comment, const std::string& instanceName);
  virtual void PresenterChanged(bool isNowHost) { isCurrentlyHost_ = isNowHost; }
  virtual void UpdateCommentText(const std::string& text) = 0;
  // From a new listing. A label that the user has moved, but not accepted, stays where it is.
  virtual void UpdateCommentDetails(const SessionComment& comment);
  void SetInitialValues(const SessionComment& comment);
  const SessionComment* LinkedComment() const { return linkedComment_ ? &*linkedComment_ : nullptr; }
  std::string LinkedCommentAuthorEmail() const { return linkedComment_ ? linkedComment_->AuthorEmail : ""; }
  bool IsCurrentlyHost() const { return isCurrentlyHost_; }
  brindlow::DraggableAnnotationHandler* DraggableAnnotationHandler() const { return draggableAnnotationHandler_; }

  // Visibility ----------------------------------------------------------------------------------------------
  virtual bool IsKindShown() const = 0;  // by the user's settings
  PlacedCommentsVisibility CurrentVisibilitySetting() const { return currentVisibilitySetting_; }
  // One that isn't sent yet is always fully visible.
  void SetCommentVisibility(PlacedCommentsVisibility visibility, bool isKindShown);
  void SetCanvasScale(float scale) { canvas_->SetLocalScale(engine::Vec3(scale)); }
  void SetCanvasActive(bool isActive);  // it shows only while fully visible
  void DisplayCanvas(bool isShown);
  void SetAttachmentNodeActive(bool isActive);

  // Place ---------------------------------------------------------------------------------------------------
  void SetAttachmentPointParent(engine::SceneObject& node);
  void SetAttachmentPointLocalPosition(engine::Vec3 position);
  engine::Vec3 GetAttachmentPointPosition() const;
  engine::Vec3 GetAttachmentPointLocalPosition() const;
  void SetAttachmentDisplayOffsetPosition(engine::Vec3 movement);
  void UpdatePopUpHandlerPosition();

  void OnAnnotationRepositioned();
  void OnAcceptDraggableRepositionButtonPressed();
  void OnRejectDraggableRepositionButtonPressed();
  void UpdateCommentDisplayOffset();  // uploads it; then one of the next two is called
  void ConfirmDisplayOffset(engine::Vec3 offset);
  void RevertDisplayOffset();

  void DeleteLinkedComment();
  void OnDeleteButtonPressed() { DeleteLinkedComment(); }
  void ShowError(const std::string& title, const std::string& message);

 protected:
  void OnStart() override { Initialise(); }
  void OnLateUpdate() override;
  void OnDestroy() override;
  bool HasInitialised() const { return hasInitialised_; }
  bool MayDelete() const;  // the presenter and the author

  engine::Ref<brindlow::DraggableAnnotationHandler> draggableAnnotationHandler_;
  engine::Ref<engine::SceneObject> acceptAndRejectButtonContainer_;
  engine::Ref<ButtonBehaviour> acceptButton_;
  engine::Ref<ProgressPanelViewModel> progressPanel_;
  engine::Ref<CommentsManager> baseCommentsManager_;

 private:
  static engine::Routine Delete(engine::Ref<BasePlacedComment> label, engine::Guid id);
  void ApplyVisibilitySettings();
  void MoveLabelTo(engine::Vec3 offset);

  engine::Ref<engine::SceneObject> attachmentNode_, canvas_, attachedCommentContainer_;
  engine::Ref<PlacedCommentPopUpHandler> popUpHandler_;
  engine::Ref<ErrorPanelViewModel> errorPanel_;

  std::optional<SessionComment> linkedComment_;
  PlacedCommentsVisibility currentVisibilitySetting_ = PlacedCommentsVisibility::FullyVisible;
  engine::RoutineHandle deletion_;
  bool hasInitialised_ = false;
  bool isCurrentlyHost_ = false;
};

}  // namespace brindlow
