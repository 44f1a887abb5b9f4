/*
 * Ties the comments to the rest of the application at the start and undoes that at the end, keeps
 * their display settings in Preferences, and reads meaning out of the texts in their records.
 * Waking prepares the panel; starting publishes Instance and fills the mode slots of
 * ApplicationManager, through which mode changes reach this object. The rest are mostly static
 * helpers without state of their own. Many of them work on part paths, in which a colon closes
 * each name: they shorten a path for display or lookup, and FindPart turns one into a node.
 */
#include "review/comments/CommentsManager.h"

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/data/Preferences.h"
#include "engine/data/Text.h"
#include "engine/render/Material.h"
#include "inspection/hiding/HideShowManager.h"
#include "layoutmodel/LayoutState.h"
#include "model/tree/AssemblyManager.h"
#include "model/tree/MeshNodeViewModel.h"
#include "review/comments/CommentIndicatorViewModel.h"
#include "review/comments/CommentsViewModel.h"
#include "review/comments/panel/CommentsPanel.h"
#include "shell/ApplicationManager.h"
#include "shell/ExperienceState.h"
#include "shell/TrueOrFalse.h"
#include "web/WebClientManager.h"

using namespace engine;

namespace brindlow {

COMPONENT(CommentsManager, FIELD(commentsVM_).Required(), FIELD(commentsPanel_).Required(),
          FIELD(highlight_).Required(), FIELD(placedCommentsContainer_).Required(),
          FIELD(attachmentTemplate_).Required(), FIELD(stickyNoteTemplate_).Required(),
          FIELD(commentIndicator_).Required())

namespace {

constexpr const char* PLACED_COMMENTS_SCALE = "PlacedCommentsScale";
constexpr const char* PLACED_COMMENTS_VISIBLE = "PlacedCommentsVisible";
constexpr const char* SHOW_ATTACHED_COMMENTS = "ShowAttachedComments";
constexpr const char* SHOW_STICKY_NOTE_COMMENTS = "ShowStickyNoteComments";
constexpr int DEFAULT_PLACED_COMMENTS_VISIBILITY_SETTING = 2;

bool IsShown(const char* key) {
  // Only the word false hides, in upper or lower case and with spaces around it. Other texts, the
  // empty one included, count as shown.
  return !EqualIgnoringCase(Trim(Preferences::Instance().GetText(key)), "false");
}

void SetShown(const char* key, bool isShown) {
  Preferences::Instance().SetText(key, TrueOrFalse(isShown));
}

}  // namespace

void CommentsManager::OnWake() {
  PreparePanelInstance();
  commentsVM_->RegisterUnsavedWork();
}

void CommentsManager::PreparePanelInstance() {
  commentsPanel_->InitialiseInstance();
}

void CommentsManager::OnStart() {
  // CommentIndicatorViewModel does nothing in its updates until this is set.
  Instance = this;
  ApplicationManager& hub = ApplicationManager::Instance();
  hub.OnChangeCommentsPartSelectMode.Set(this, [this](bool isOn) { UpdatePartSelectMode(isOn); });
  hub.OnChangeCommentsPartAttachMode.Set(this, [this](bool isOn) { UpdatePartAttachMode(isOn); });
  hub.OnChangeCommentsStickyNoteMode.Set(this, [this](bool isOn) { UpdateStickyNoteMode(isOn); });
  hub.SetCommentsVM(commentsVM_);
  LayoutState::Instance().ComponentRemoved.Add(this, &CommentsManager::ComponentRemoved);
  LayoutState::Instance().ComponentPlaced.Add(this, &CommentsManager::ComponentPlaced);
  StartRoutine(HighlightComponentWhenReady());
}

// The slots of ApplicationManager that OnStart has set clear themselves.
void CommentsManager::OnDestroy() {
  RemoveHighlight();
  commentMaterials_.reset();
  if (commentsVM_) {
    // The recording ends and the comment is rejected while the view model still exists; its object
    // is destroyed after that. ClearData below then drops what is left of a draft, even if the
    // view model was already gone.
    commentsVM_->StopRecording();
    commentsVM_->RejectComment();
    Owner().World().Destroy(&commentsVM_->Owner());
  }
  ClearData();
  if (commentsPanel_) commentsPanel_->DestroyPanel();
}

CommentsViewModel* CommentsManager::CommentsViewModel() const {
  return commentsVM_;
}

void CommentsManager::DisplayRecordingErrorPanel() {
  commentsPanel_->ShowError("Recording Error", "Recording Error Message");
}

// Settings ------------------------------------------------------------------------------------------------

float CommentsManager::PlacedCommentsScale() {
  // The limits hold whatever was saved: 0.01 is read as 0.005 and 0 as 0.0005, while the stored
  // number stays as it is.
  return std::clamp(Preferences::Instance().GetFloat(PLACED_COMMENTS_SCALE, DEFAULT_PLACED_COMMENTS_SCALE),
                    MINIMUM_PLACED_COMMENTS_SCALE, MAXIMUM_PLACED_COMMENTS_SCALE);
}

void CommentsManager::SetPlacedCommentsScale(float scale) {
  Preferences::Instance().SetFloat(PLACED_COMMENTS_SCALE, scale);
}

// The setting is stored as the enum's number, so renumbering PlacedCommentsVisibility would change
// the meaning of what users have saved.
PlacedCommentsVisibility CommentsManager::PlacedCommentsVisibilitySetting() {
  return static_cast<PlacedCommentsVisibility>(
      Preferences::Instance().GetInt(PLACED_COMMENTS_VISIBLE, DEFAULT_PLACED_COMMENTS_VISIBILITY_SETTING));
}

void CommentsManager::SetPlacedCommentsVisibilitySetting(PlacedCommentsVisibility visibility) {
  Preferences::Instance().SetInt(PLACED_COMMENTS_VISIBLE, static_cast<int>(visibility));
}

bool CommentsManager::ShowAttachedCommentsSetting() {
  return IsShown(SHOW_ATTACHED_COMMENTS);
}

void CommentsManager::SetShowAttachedCommentsSetting(bool isShown) {
  SetShown(SHOW_ATTACHED_COMMENTS, isShown);
}

bool CommentsManager::ShowStickyNoteCommentsSetting() {
  return IsShown(SHOW_STICKY_NOTE_COMMENTS);
}

void CommentsManager::SetShowStickyNoteCommentsSetting(bool isShown) {
  SetShown(SHOW_STICKY_NOTE_COMMENTS, isShown);
}

// Records -------------------------------------------------------------------------------------------------

bool CommentsManager::CheckCurrentUserMatchesCommentAuthor(const std::string& authorEmail) {
  return authorEmail == WebClientManager::Instance()->SignedInUserName();
}

// The comparison is exact, case included. A checklist record and unknown texts give None, for
// which FetchMedia downloads nothing.
CommentType CommentsManager::GetCommentTypeFromText(const std::string& kind) {
  if (kind == COMMENT_IMAGE) return CommentType::Picture;
  if (kind == COMMENT_VIDEO || kind == "Video") return CommentType::Video;
  if (kind == COMMENT_AUDIO || kind == "Voice") return CommentType::Audio;
  if (kind == COMMENT_TEXT || kind == "Text") return CommentType::Text;
  return CommentType::None;
}

bool CommentsManager::IsPlaced(const SessionComment& comment) {
  return comment.PlacementType == COMMENT_ATTACHED_TO_PART || comment.PlacementType == COMMENT_STICKY_NOTE;
}

std::string CommentsManager::PartPathOf(const SessionComment& comment) {
  // A placed comment's id ends in the mesh name, so 0:Frame:Bolt: becomes 0:Frame:. For other
  // comments the id is the part's path already.
  return IsPlaced(comment) ? RemoveLastComponentFromPath(comment.ComponentInstanceId) : comment.ComponentInstanceId;
}

std::string CommentsManager::CreatedDateText(const SessionComment& comment) {
  return DateText(comment.CreatedDate.ToLocal(), "dd MMM yyyy HH:mm:ss");
}

float CommentsManager::CommentUnitScale() {
  const auto& file = ApplicationManager::Instance().CurrentBaseCADFile();
  // The file's own unit counts only while a layout is open; otherwise a unit is a millimetre, so
  // 250 units are 0.25 metres.
  return file && ExperienceState::Instance().IsLayoutOpen() ? file->UnitScale : 0.001f;
}

// Paths ---------------------------------------------------------------------------------------------------

std::string CommentsManager::ExtractLastName(const std::string& path) {
  if (!path.ends_with(':')) return path;
  // All closing colons go, then what follows the last colon left is the name: 0:Frame:Bolt: is cut
  // to 0:Frame:Bolt and gives Bolt. In 0: no other colon is left, so the whole path comes back.
  const std::string trimmed = path.substr(0, path.find_last_not_of(':') + 1);
  const size_t colon = trimmed.rfind(':');
  return colon == std::string::npos ? path : trimmed.substr(colon + 1);
}

std::string CommentsManager::RemoveLastComponentFromPath(const std::string& path) {
  // Also keeps the size() - 2 below from wrapping round for an empty or one-character path.
  if (path.size() < 2) return path;
  // The search starts before the closing colon. In 0:Frame:Bolt: it finds the one at index 7, and
  // the first 8 characters, 0:Frame:, remain.
  const size_t colon = path.rfind(':', path.size() - 2);
  return colon == std::string::npos || colon == 0 ? path : path.substr(0, colon + 1);
}

std::string CommentsManager::PartNameOf(const std::string& path) {
  const MeshNodeViewModel* root = AssemblyManager::Instance().RootNode();
  return root && root->InstanceName() == path ? root->Owner().Name() : ExtractLastName(path);
}

SceneObject* CommentsManager::GetParentByString(const std::string& path, SceneObject* fallback) {
  // The fallback serves an empty path only; without a HideShowManager any other path gives null.
  if (path.empty()) return fallback;
  return HideShowManager::Instance ? HideShowManager::Instance->GetInstanceObject(path) : nullptr;
}

// A part of the main model, else a component of the layout.
MeshNodeViewModel* CommentsManager::FindPart(const std::string& instanceName) {
  MeshNodeViewModel* root = AssemblyManager::Instance().RootNode();
  // An empty name stands for the model as a whole. The root can be null, and an empty name then
  // gives null.
  if (instanceName.empty() || (root && root->InstanceName() == instanceName)) return root;
  const SceneObject* object = GetParentByString(instanceName, nullptr);
  MeshNodeViewModel* part = object ? object->Get<MeshNodeViewModel>() : nullptr;
  return part ? part : ApplicationManager::Instance().GetExternalComponent(instanceName);
}

}  // namespace brindlow
