#pragma once

#include <functional>

#include "engine/net/Transport.h"
#include "layout/editing/menu/ICommentsToggles.h"
#include "protocol/CommentsPermissions.h"
#include "review/comments/CommentsManager.h"
#include "ui/panels/BasePanelBehaviour.h"

namespace engine {
class Button;
class UiImage;
class UiText;
}  // namespace engine

namespace brindlow {

class CommentsListingInterface;
class CommentsRecordingInterface;
class CommentsReviewInterface;
class CommentsSettingsPanel;
class ErrorPanelViewModel;
class InteractionMenuToggle;
class ProgressPanelViewModel;
class QuestionDialogViewModel;

// The floating panel of a session's comments: a tab to list and view them, and one to make them. It shows the comment
// in the making, which CommentsManager holds.
class CommentsPanel : public BasePanelBehaviour, public ICommentsToggles {
  RECORD(CommentsPanel);

 public:
  enum class InterfaceState {
    SelectRecordType,
    StartRecording,
    Recording,
    ReviewBeforeSubmission,
    CommentListing,
    ViewingComment,
    None
  };
  using Picture = CommentsManager::Picture;
  using Clip = CommentsManager::Clip;

  static inline engine::Ref<CommentsPanel> Instance;

  void InitialiseInstance();
  void Initialise(CommentsViewModel& viewModel);  // once
  void SetPanelIsShowing(bool isShowing) override;
  void DestroyPanel() override;
  CommentsViewModel* CommentsVM() const;  // none before Initialise
  ProgressPanelViewModel* ProgressPanel() const;
  ErrorPanelViewModel* ErrorPanel() const;
  void ShowError(const std::string& title, const std::string& message);  // opens the panel if it is put away

  // Pages ---------------------------------------------------------------------------------------------------
  InterfaceState CurrentInterfaceState() const { return currentInterfaceState_; }
  void SetInterfaceState(InterfaceState state);
  bool HasIncompleteComment() const;  // one in the making, or changes to the viewed one
  void ReturnToCommentsListing();
  void ReturnToSelectRecordType() { SetInterfaceState(InterfaceState::SelectRecordType); }
  void DisplayRecordingInProgressInterface() { SetInterfaceState(InterfaceState::Recording); }
  void SetInterfaceStateForCommentCreation(CommentType type);
  void OnReviewPageTabButtonPressed();
  void OnRecordPageTabButtonPressed();
  void OnSettingsButtonPressed();

  // Listing and viewing -------------------------------------------------------------------------------------
  void DisplayCommentsListing(std::vector<SessionComment> comments, const std::string& title);
  void RefreshCommentsListing(bool force);  // for the user, who waits for it; else in the background
  // The list is fetched again when its page is next opened.
  void SetShouldRefreshCommentsListing(bool isOutOfDate) { shouldRefreshCommentsListing_ = isOutOfDate; }
  bool IsListingOnShow() const { return IsShowing() && currentInterfaceState_ == InterfaceState::CommentListing; }
  void ListingPanelCommentSelected(const SessionComment& comment);
  void RequestComment(SessionComment comment);
  void DisplayTextComment(const SessionComment& comment);
  void DisplayPictureComment(const SessionComment& comment, Picture image);
  void DisplayAudioComment(const SessionComment& comment, Clip clip);
  void DisplayVideoComment(const SessionComment& comment, const std::filesystem::path& file);
  void StopViewingComment();
  void ClearPlaybackFiles();
  const SessionComment* CurrentViewingComment() const;
  bool EditingExistingComment() const;
  bool HasChangedComment() const;                         // the viewed one, and the change isn't sent
  void PrepareEdit();                                     // for its upload
  bool HasNewerText() const;                              // another user has changed the viewed one meanwhile
  void ReplaceNewerText(std::function<void()> onYes);     // asks first if there is one
  void LeaveViewedComment(std::function<void()> onLeft);  // asks first if it is changed

  // Making a comment ----------------------------------------------------------------------------------------
  void OnCommentTextButtonPressed() { StartCommentCreation(CommentType::Text); }
  void OnCommentPictureButtonPressed() { StartCommentCreation(CommentType::Picture); }
  void OnCommentVideoButtonPressed() { StartCommentCreation(CommentType::Video); }
  void OnCommentAudioButtonPressed() { StartCommentCreation(CommentType::Audio); }
  void StartCommentCreation(CommentType type);
  void SetRecordingProgress(float fraction);
  void StopRecordingRequested();
  void ReviewPictureCommentSubmission(Picture image);
  void ReviewTextCommentSubmission();
  void ReviewAudioCommentSubmission(Clip clip);
  void ReviewVideoCommentSubmission(const std::filesystem::path& file);
  const std::string& CommentInputFieldText() const;
  void CommentAccepted();
  void CommentEditAccepted();
  BasePlacedComment* TakeLabel();  // of the comment that is uploaded now, where it has been dragged to
  void CommentMoveAccepted() { shouldRefreshCommentsListing_ = true; }
  void CommentRejected();
  void OnCancelRecordingCreationButtonPressed() { CancelRecordingCreation(); }
  void CancelRecordingCreation();
  void PresentLeavingRecordingQuestion(std::function<void()> onYes);
  void SetAudioCommentAvailable(bool isAvailable);

  // The modes -----------------------------------------------------------------------------------------
  void ClearMenuToggles() { SwitchOffTogglesBut(nullptr); }
  bool PartAttachToggleOn() const;
  bool StickyNoteToggleOn() const;
  bool PartCommentsToggleOn() const;
  void OnPartSelectToggleValueChanged(bool isOn);
  void OnPartAttachToggleValueChanged(bool isOn);
  void OnStickyNoteToggleValueChanged(bool isOn);
  void OnPartCommentsToggleValueChanged(bool isOn);
  void EstablishActionGroupLinking(const std::string& key) override;
  void DisbandActionGroupLinking(const std::string& key);

  // The session ---------------------------------------------------------------------------------------------
  static bool CanWriteComments();
  void NotifyCommentsChanged();
  void NotifyCommentsChanged(engine::ClientId client, bool hasListingChanged);

 private:
  CommentsManager& Manager() const;
  void OpenIfAway();
  void Ask(const std::string& question, std::function<void()> onYes);
  void CloseQuestion();  // whether to discard what is sent or discarded now
  void ShowPages();
  std::vector<engine::Ref<InteractionMenuToggle>> Toggles() const;
  void BeginMode(const InteractionMenuToggle* toggle);
  void SwitchOffTogglesBut(const InteractionMenuToggle* kept);
  void OnMenuModeChanged(InteractionMenuMode mode);
  void OnPresenterStateChanged(bool isPresenter);
  void OnCommentsPermissionsChanged(CommentsPermissions permissions);
  void SetCommentsBlockingPanel(bool mayWrite);
  void SaveCurrentSession();

  engine::Ref<engine::UiImage> reviewPageTabImage_, recordPageTabImage_;
  engine::Ref<engine::Button> reviewPageTabButton_, videoCommentRecordButton_;
  engine::Ref<CommentsListingInterface> commentsListingPage_;
  engine::Ref<engine::SceneObject> selectRecordTypePage_, startRecordingPage_, passiveUserRecordBlockingPanel_;
  engine::Ref<CommentsRecordingInterface> recordingInProgressPage_;
  engine::Ref<CommentsReviewInterface> reviewCommentPage_;
  engine::Ref<InteractionMenuToggle> partSelectToggle_, partAttachToggle_, stickyNoteToggle_, partCommentsToggle_;
  engine::Ref<engine::UiImage> startRecordingCommentTypeIndicatorImage_, audioButtonIconImage_;
  engine::Ref<engine::UiText> startRecordingHintText_;
  engine::Ref<CommentsSettingsPanel> commentsSettingsPanel_;
  engine::Ref<QuestionDialogViewModel> questionDialog_;
  engine::Ref<ProgressPanelViewModel> progressPanel_;
  engine::Ref<ErrorPanelViewModel> errorPanel_;
  std::shared_ptr<engine::Sprite> audioCommentAvailableSprite_, audioCommentUnavailableSprite_;

  engine::Ref<CommentsViewModel> commentsVM_;
  InterfaceState currentInterfaceState_ = InterfaceState::None;
  bool shouldRefreshCommentsListing_ = true;  // there is none yet, or it could not be refreshed
  bool inReviewTab_ = true;
  bool isHost_ = true;
  bool mustSaveSession_ = false;  // a comment was stored while this user didn't present
};

}  // namespace brindlow
