#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/DateTime.h"
#include "engine/data/Record.h"
#include "engine/render/Image.h"
#include "engine/scene/Template.h"
#include "model/MaterialOverride.h"
#include "review/comments/CommentDraft.h"
#include "review/comments/PlacedCommentsVisibility.h"
#include "web/Arrival.h"
#include "web/records/PlatformRecords.h"

namespace brindlow {

class AudioCaptureManager;
class BasePlacedComment;
class CommentIndicatorViewModel;
class CommentsPanel;
class CommentsViewModel;
class ImageCaptureManager;
class MeshNodeViewModel;
class VideoCaptureManager;

// The comments of a session: their records, which live on the web platform, the one in the making, the labels in the
// model, and the highlighted part. CommentsViewModel leads the user through the steps and calls this.
class CommentsManager : public engine::Component {
  RECORD(CommentsManager);

 public:
  static inline engine::Ref<CommentsManager> Instance;

  // A record's Type.
  static constexpr const char* COMMENT_IMAGE = "ImageFile";
  static constexpr const char* COMMENT_VIDEO = "VideoFile";
  static constexpr const char* COMMENT_AUDIO = "AudioFile";
  static constexpr const char* COMMENT_TEXT = "TextFile";
  static constexpr const char* COMMENT_CHECKLIST = "Checklist";
  // Its PlacementType.
  static constexpr const char* COMMENT_ATTACHED_TO_PART = "AttachedToPart";
  static constexpr const char* COMMENT_SELECTED_PART = "SelectedPart";
  static constexpr const char* COMMENT_UNLINKED = "NotLinked";
  static constexpr const char* COMMENT_STICKY_NOTE = "StickyNote";

  static constexpr float DEFAULT_PLACED_COMMENTS_SCALE = 0.001f;
  static constexpr float MINIMUM_PLACED_COMMENTS_SCALE = 0.0005f;
  static constexpr float MAXIMUM_PLACED_COMMENTS_SCALE = 0.005f;

  using Picture = std::shared_ptr<const engine::Image>;
  using Clip = std::shared_ptr<engine::SoundClip>;
  using Placed = engine::Ref<BasePlacedComment>;

  struct NodeDefinition {
    std::string InstanceName;
    engine::Ref<MeshNodeViewModel> node;
  };
  struct CommentedModel {
    engine::Guid modelId;
    std::string experienceName;
  };

  // Settings and records (CommentsManager.cpp) ----------------------------------------------------------
  static float PlacedCommentsScale();  // clamped on reading only
  static void SetPlacedCommentsScale(float scale);
  static PlacedCommentsVisibility PlacedCommentsVisibilitySetting();
  static void SetPlacedCommentsVisibilitySetting(PlacedCommentsVisibility visibility);
  static bool ShowAttachedCommentsSetting();
  static void SetShowAttachedCommentsSetting(bool isShown);
  static bool ShowStickyNoteCommentsSetting();
  static void SetShowStickyNoteCommentsSetting(bool isShown);

  static bool CheckCurrentUserMatchesCommentAuthor(const std::string& authorEmail);
  // Also knows the names that the platform's other clients write: "Video", "Voice" and "Text".
  static CommentType GetCommentTypeFromText(const std::string& kind);
  static bool IsPlaced(const SessionComment& comment);           // whether it has a label in the model
  static std::string PartPathOf(const SessionComment& comment);  // without the mesh that a label is pinned to
  static std::string CreatedDateText(const SessionComment& comment);
  static float CommentUnitScale();  // metres in a unit of a record's positions
  // Of "0:Frame:Bolt:" these give "Bolt" and "0:Frame:". A path of one segment comes back as it is.
  static std::string ExtractLastName(const std::string& path);
  static std::string RemoveLastComponentFromPath(const std::string& path);
  static std::string PartNameOf(const std::string& path);  // to be shown: the last name, or the model's own for "0:"
  static engine::SceneObject* GetParentByString(const std::string& path, engine::SceneObject* fallback);

  brindlow::CommentsViewModel* CommentsViewModel() const;

  // The listing (CommentsManagerListing.cpp) ----------------------------------------------------------
  void InitialiseComments();  // for each model or experience
  void RefreshComments();     // takes the place of a listing that is still on its way
  bool IsPlaybackReady() const { return isPlaybackReady_; }
  const std::string& LastError() const { return lastError_; }
  // When the comments on show were listed, of which a failed refresh leaves those that there were. None before.
  const std::optional<engine::DateTime>& ListedAt() const { return listedAt_; }
  const SessionComment* FindComment(engine::Guid id) const;  // as last listed
  void ShowAllComments();
  void ShowCommentsForHighlightedComponent();
  void ShowCommentsAgain();  // of the same part as before, or all
  // What the first of the session's comments is about; none without comments.
  engine::Task<std::optional<CommentedModel>> GetCommentedModel();
  void ClearComponentInstanceId(engine::Guid commentId);  // its part is gone

  // The comment in the making (CommentsManagerDraft.cpp) ----------------------------------------------------
  const CommentDraft* Draft() const { return draft_ ? &*draft_ : nullptr; }
  CommentDraft* Draft() { return draft_ ? &*draft_ : nullptr; }
  // About the selected part or the waiting label, with its author where the user stands now.
  void BeginDraft(CommentType kind);
  void CaptureUserAndPointer();  // takes the author's place again, at the capture
  void ClearData();              // drops it, with its capture and its label

  void StartVideoRecording();
  void StartAudioRecording();
  void TakeScreenshot();
  void CancelScreenshot();  // one that has been taken but hasn't arrived
  void SetVideoDataFilePath(std::filesystem::path file);
  void SetAudioData(const engine::Bytes& wav, Clip clip);  // without bytes the clip is encoded at the upload
  void SetImageData(Picture image);                        // and opens the review page
  void SetEditImageData(Picture image);
  std::filesystem::path VideoDataFilePath() const { return draft_ ? draft_->video : std::filesystem::path(); }
  Clip AudioClip() const { return draft_ ? draft_->clip : nullptr; }
  VideoCaptureManager* CurrentVideoCaptureManager() const;
  AudioCaptureManager* CurrentAudioCaptureManager() const;

  // Uploads and downloads (CommentsManagerTransfers.cpp) ----------------------------------------------
  // These give an error text, empty on success. After a failure the capture is still there.
  engine::Task<std::string> AttachScreenshot(std::string text, Placed placed, bool overwrite);
  engine::Task<std::string> AttachText(std::string text, Placed placed, bool overwrite);
  engine::Task<std::string> AttachAudio(std::string text, Placed placed, bool overwrite);
  engine::Task<std::string> AttachVideo(std::string text, Placed placed, bool overwrite);
  engine::Task<std::string> UpdateCommentDisplayOffset(engine::Guid id, std::optional<engine::Vec3> offset);
  engine::Task<std::string> DeleteComment(engine::Guid id);
  engine::Guid LatestCommentUploadGuid() const { return latestCommentUploadGuid_; }
  CommentData CreateComment(const std::string& kind) const;  // with the place of the comment in the making
  // Keeps author, part and pose of the old record; without one, of the comment that the panel shows.
  static CommentData SetEditedCommentData(CommentData comment, const SessionComment* old);

  static std::string FileExtension(const std::string& kind);
  static std::filesystem::path CommentFile(engine::Guid id, const std::string& kind);
  static engine::Task<Arrival> Download(engine::Guid id, std::string kind);  // to its CommentFile
  // These read the downloaded file and delete it. None when it can't be read.
  static engine::Task<Picture> DownloadToTexture(engine::Guid id);
  static engine::Task<Clip> DownloadToAudio(engine::Guid id, std::string kind);

  // Modes and labels (CommentsManagerPlacement.cpp) ---------------------------------------------------
  void UpdatePartSelectMode(bool isOn);
  void UpdatePartAttachMode(bool isOn);
  void UpdateStickyNoteMode(bool isOn);
  void NullifyMeshNodeActions();
  void IgnoreSelections(bool isIgnoring) { isIgnoringSelections_ = isIgnoring; }
  void ComponentSelect(MeshNodeViewModel* node);
  void ComponentAttach(MeshNodeViewModel* node);
  void PlaceStickyNoteOnComponent(MeshNodeViewModel* node);
  void ComponentGazeEnter(MeshNodeViewModel* node);
  void ComponentGazeExit();

  BasePlacedComment* CurrentCommentAttachment() const;  // the label of the comment being made or viewed
  bool HasWaitingLabel() const { return waitingLabel_; }
  void SetCurrentCommentInReview(engine::Guid id);
  void OnAttachmentCommentUploadComplete(engine::Guid id);
  engine::Task<> LinkPlacedComment(engine::Guid id, Placed placed);
  // Of a note whose part is gone before it was sent: it can still be sent, from where it was.
  void RestoreNote(CommentPlace place, std::string text, engine::Vec3 point);
  const std::map<engine::Guid, Placed>& PlacedComments() const { return placedComments_; }
  BasePlacedComment* FindPlacedComment(engine::Guid id) const;
  const std::vector<Placed>& UnsubmittedComments() const { return unsubmittedComments_; }
  std::vector<BasePlacedComment*> GetAllCommentsInWorld() const;
  void AddUnsubmittedComment(BasePlacedComment& placed);
  void RemoveUnsubmittedComment(const BasePlacedComment& placed);
  void RemovePlacedComment(engine::Guid id) { placedComments_.erase(id); }

  // Highlights (CommentsManagerHighlights.cpp) --------------------------------------------------------
  bool IsHighlighted() const { return highlightedComponent_.has_value(); }
  // Selects the part; the selected one again, or an empty name, ends the selection. True when the picture changed.
  bool SetHighlight(const std::string& instanceName);
  void RemoveHighlight();
  void ToggleHighlight(NodeDefinition part);
  void ClearHighlightToggle();                            // also for those who follow this user
  void RestoreHighlight();                                // the user's own selection, else the presenter's
  void FollowSelection(const std::string& instanceName);  // the presenter's; a part of the user's own choice stays
  void HideHighlight() { selectionMaterials_.reset(); }
  void ShowHighlight();
  void SetCommentHighlight(const std::string& instanceName);  // the part of the viewed comment; empty for none
  void LateUserJoinSetHighlight();

  void PreparePanelInstance();

  // No caller yet.
  void DisplayRecordingErrorPanel();

 protected:
  void OnWake() override;
  void OnStart() override;
  void OnDestroy() override;

 private:
  static MeshNodeViewModel* FindPart(const std::string& instanceName);

  engine::Routine GetCommentsForModel();
  engine::Task<> UpdatePlacedComments(engine::TimeSlice* slice);
  void IndexComment(SessionComment& comment);
  void ComponentRemoved(int instanceId);
  void ComponentPlaced(int instanceId);
  void RestartRunningListing();

  CommentData PrepareComment(const std::string& kind, std::string text, const BasePlacedComment* placed,
                             bool overwrite) const;
  engine::Task<std::string> SendComment(CommentData comment, bool overwrite);
  engine::Task<std::string> SendCommentFile(CommentData comment, std::filesystem::path file, bool overwrite);
  void NotifySessionOfCommentsChange(bool hasListingChanged);

  void InstallMeshNodeActions(void (CommentsManager::*select)(MeshNodeViewModel*));
  CommentPlace PlaceAtPointer() const;
  void DiscardWaitingLabel();
  BasePlacedComment& MakeLabel(engine::Template& kind);
  void PinAtPointer(MeshNodeViewModel& node, BasePlacedComment& placed);
  void SetUpPlacedComment(MeshNodeViewModel& node, BasePlacedComment& placed);
  void RestorePlacedComment(const SessionComment& comment, MeshNodeViewModel& part);
  void Link(BasePlacedComment& label, const SessionComment& comment, const std::string& part);
  engine::Routine PlaceNoteAgain(CommentPlace place, std::string text, engine::Vec3 point);
  void PinNotesAgain();  // those that hang on nothing, if their part is there again

  std::unique_ptr<MaterialOverride> DrawHighlight(MeshNodeViewModel* part) const;
  engine::Routine HighlightComponentWhenReady();

  engine::Ref<brindlow::CommentsViewModel> commentsVM_;
  engine::Ref<CommentsPanel> commentsPanel_;
  std::shared_ptr<engine::Material> highlight_;
  engine::Ref<engine::SceneObject> placedCommentsContainer_;
  std::shared_ptr<engine::Template> attachmentTemplate_, stickyNoteTemplate_;
  engine::Ref<CommentIndicatorViewModel> commentIndicator_;

  std::vector<SessionComment> sessionComments_;
  std::map<uint64_t, std::vector<SessionComment>> comments_;  // by the key of their part
  std::optional<NodeDefinition> listedPart_;                  // none: the comments on all parts are listed
  std::set<int> missingComponents_;                           // that comments are about: an undo may bring them back
  std::map<engine::Guid, Placed> placedComments_;
  std::vector<Placed> unsubmittedComments_;
  engine::RoutineHandle listing_;
  engine::Guid listedModel_;
  std::optional<engine::DateTime> listedAt_;
  bool isPlaybackReady_ = false;
  std::string lastError_;

  std::optional<CommentDraft> draft_;
  engine::Ref<VideoCaptureManager> currentVideoCaptureManager_;
  engine::Ref<AudioCaptureManager> currentAudioCaptureManager_;
  engine::Ref<ImageCaptureManager> imageCapture_;
  engine::Guid latestCommentUploadGuid_;

  Placed waitingLabel_;           // attached to a part, before the comment's kind is chosen
  engine::Guid commentInReview_;  // empty for none
  bool isIgnoringSelections_ = false;

  std::optional<NodeDefinition> highlightedComponent_;
  engine::Ref<MeshNodeViewModel> commentHighlightedComponent_;
  std::unique_ptr<MaterialOverride> selectionMaterials_, commentMaterials_;
  std::string selectedComponentName_;  // by this user
  std::string followedComponentName_;  // by the presenter, while another user presents
  bool lateUserJoinHighlightApplied_ = false;
};

using BaseCommentsManager = CommentsManager;

}  // namespace brindlow
