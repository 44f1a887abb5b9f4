/*
 * Holds what comment managers share: the hooks into the application, the stored display settings,
 * and helpers that read comment records and part paths. At the start it registers its mode
 * handlers and the view model with ApplicationManager; at the end it stops any recording before
 * the view model is destroyed. Paths are names separated by colons, often with one at the end, and
 * FindPart turns such a path into a node of the main model or a component of the layout.
 */
#include "review/comments/BaseCommentsManager.h"

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/data/Preferences.h"
#include "engine/data/Text.h"
#include "engine/render/Material.h"
#include "inspection/hiding/HideShowManager.h"
#include "model/tree/AssemblyManager.h"
#include "model/tree/MeshNodeViewModel.h"
#include "review/comments/CommentIndicatorViewModel.h"
#include "review/comments/CommentsViewModel.h"
#include "shell/ApplicationManager.h"
#include "shell/ExperienceState.h"
#include "shell/TrueOrFalse.h"
#include "web/WebClientManager.h"

using namespace engine;

namespace brindlow {

FIELDS(BaseCommentsManager, FIELD(commentsVM_).Required(), FIELD(highlight_).Required(),
       FIELD(placedCommentsContainer_).Required(), FIELD(attachmentTemplate_).Required(),
       FIELD(stickyNoteTemplate_).Required(), FIELD(commentIndicator_).Required())

namespace {

constexpr const char* PLACED_COMMENTS_SCALE = "PlacedCommentsScale";
constexpr const char* PLACED_COMMENTS_VISIBLE = "PlacedCommentsVisible";
constexpr const char* SHOW_ATTACHED_COMMENTS = "ShowAttachedComments";
constexpr const char* SHOW_STICKY_NOTE_COMMENTS = "ShowStickyNoteComments";
constexpr int DEFAULT_PLACED_COMMENTS_VISIBILITY_SETTING = 2;

// Anything but "false" counts as shown, whatever its case and the blanks around it.
bool IsShown(const char* key) {
  return !EqualIgnoringCase(Trim(Preferences::Instance().GetText(key)), "false");
}

void SetShown(const char* key, bool isShown) {
  Preferences::Instance().SetText(key, TrueOrFalse(isShown));
}

}  // namespace

void BaseCommentsManager::OnStart() {
  Instance = this;
  ApplicationManager& hub = ApplicationManager::Instance();
  hub.OnChangeCommentsPartSelectMode.Set(this, [this](bool isOn) { UpdatePartSelectMode(isOn); });
  hub.OnChangeCommentsPartAttachMode.Set(this, [this](bool isOn) { UpdatePartAttachMode(isOn); });
  hub.OnChangeCommentsStickyNoteMode.Set(this, [this](bool isOn) { UpdateStickyNoteMode(isOn); });
  hub.SetCommentsVM(commentsVM_);
  // Run as a routine, so the start doesn't wait for it.
  StartRoutine(HighlightComponentWhenReady());
}

// The slots of ApplicationManager that OnStart has set clear themselves.
void BaseCommentsManager::OnDestroy() {
  RemoveHighlight();
  commentMaterials_.reset();
  // The recording is stopped and the comment rejected while the view model still exists; its
  // object is destroyed after that.
  if (commentsVM_) {
    commentsVM_->StopRecording();
    commentsVM_->RejectComment();
    Owner().World().Destroy(&commentsVM_->Owner());
  }
  ClearData();
}

CommentsViewModel* BaseCommentsManager::CommentsViewModel() const {
  return commentsVM_;
}

// Settings ------------------------------------------------------------------------------------------------

float BaseCommentsManager::PlacedCommentsScale() {
  // Clamped on reading, not on writing, so a stored value outside the limits is still brought into
  // range.
  return std::clamp(Preferences::Instance().GetFloat(PLACED_COMMENTS_SCALE, DEFAULT_PLACED_COMMENTS_SCALE),
                    MINIMUM_PLACED_COMMENTS_SCALE, MAXIMUM_PLACED_COMMENTS_SCALE);
}

void BaseCommentsManager::SetPlacedCommentsScale(float scale) {
  Preferences::Instance().SetFloat(PLACED_COMMENTS_SCALE, scale);
}

PlacedCommentsVisibility BaseCommentsManager::PlacedCommentsVisibilitySetting() {
  return static_cast<PlacedCommentsVisibility>(
      Preferences::Instance().GetInt(PLACED_COMMENTS_VISIBLE, DEFAULT_PLACED_COMMENTS_VISIBILITY_SETTING));
}

void BaseCommentsManager::SetPlacedCommentsVisibilitySetting(PlacedCommentsVisibility visibility) {
  Preferences::Instance().SetInt(PLACED_COMMENTS_VISIBLE, static_cast<int>(visibility));
}

bool BaseCommentsManager::ShowAttachedCommentsSetting() {
  return IsShown(SHOW_ATTACHED_COMMENTS);
}

void BaseCommentsManager::SetShowAttachedCommentsSetting(bool isShown) {
  SetShown(SHOW_ATTACHED_COMMENTS, isShown);
}

bool BaseCommentsManager::ShowStickyNoteCommentsSetting() {
  return IsShown(SHOW_STICKY_NOTE_COMMENTS);
}

void BaseCommentsManager::SetShowStickyNoteCommentsSetting(bool isShown) {
  SetShown(SHOW_STICKY_NOTE_COMMENTS, isShown);
}

// Records -------------------------------------------------------------------------------------------------

bool BaseCommentsManager::CheckCurrentUserMatchesCommentAuthor(const std::string& authorEmail) {
  // An exact comparison: a difference in case makes it another user.
  return authorEmail == WebClientManager::Instance()->SignedInUserName();
}

CommentType BaseCommentsManager::GetCommentTypeFromText(const std::string& kind) {
  if (kind == COMMENT_IMAGE) return CommentType::Picture;
  // Two spellings are accepted for video, audio and text. The comparison heeds case, and an
  // unknown kind gives None.
  if (kind == COMMENT_VIDEO || kind == "Video") return CommentType::Video;
  if (kind == COMMENT_AUDIO || kind == "Voice") return CommentType::Audio;
  if (kind == COMMENT_TEXT || kind == "Text") return CommentType::Text;
  return CommentType::None;
}

// True for both ways of placing, on a part or as a sticky note.
bool BaseCommentsManager::IsPlaced(const SessionComment& comment) {
  return comment.PlacementType == COMMENT_ATTACHED_TO_PART || comment.PlacementType == COMMENT_STICKY_NOTE;
}

// The id of a placed comment has one more name at its end than the part's path: "a:b:c:" gives
// "a:b:". Other comments carry the part's path itself.
std::string BaseCommentsManager::PartPathOf(const SessionComment& comment) {
  return IsPlaced(comment) ? RemoveLastComponentFromPath(comment.ComponentInstanceId) : comment.ComponentInstanceId;
}

std::string BaseCommentsManager::CreatedDateText(const SessionComment& comment) {
  return DateText(comment.CreatedDate.ToLocal(), "dd MMM yyyy HH:mm:ss");
}

float BaseCommentsManager::CommentUnitScale() {
  // The file's own unit counts only while a layout is open; otherwise 0.001 is used, even if a
  // file is present.
  const auto& file = ApplicationManager::Instance().CurrentBaseCADFile();
  return file && ExperienceState::Instance().IsLayoutOpen() ? file->UnitScale : 0.001f;
}

// Paths ---------------------------------------------------------------------------------------------------

std::string BaseCommentsManager::ExtractLastName(const std::string& path) {
  // A path without a colon at its end is returned as it is. "a:b:" is trimmed to "a:b" and gives
  // "b"; "b:" has no further colon and comes back unchanged.
  if (!path.ends_with(':')) return path;
  const std::string trimmed = path.substr(0, path.find_last_not_of(':') + 1);
  const size_t colon = trimmed.rfind(':');
  return colon == std::string::npos ? path : trimmed.substr(colon + 1);
}

std::string BaseCommentsManager::RemoveLastComponentFromPath(const std::string& path) {
  if (path.size() < 2) return path;
  // The search starts before the last character, to skip a closing colon: in "a:b:" it finds the
  // one at 1 and leaves "a:". A path with one name, such as "a:", is kept whole, so the result
  // isn't empty unless the path was.
  const size_t colon = path.rfind(':', path.size() - 2);
  return colon == std::string::npos || colon == 0 ? path : path.substr(0, colon + 1);
}

SceneObject* BaseCommentsManager::GetParentByString(const std::string& path, SceneObject* fallback) {
  if (path.empty()) return fallback;
  // The fallback stands in for an empty path alone; a path that isn't found doesn't lead to it.
  return HideShowManager::Instance ? HideShowManager::Instance->GetInstanceObject(path) : nullptr;
}

// A part of the main model, else a component of the layout.
MeshNodeViewModel* BaseCommentsManager::FindPart(const std::string& instanceName) {
  MeshNodeViewModel* root = AssemblyManager::Instance().RootNode();
  // An empty name means the root, which is null while no model is there.
  if (instanceName.empty() || (root && root->InstanceName() == instanceName)) return root;
  // The null fallback keeps a failed search apart from a find, so the layout's components are
  // tried next. That also happens when the object exists but has no mesh node.
  const SceneObject* object = GetParentByString(instanceName, nullptr);
  MeshNodeViewModel* part = object ? object->Get<MeshNodeViewModel>() : nullptr;
  return part ? part : ApplicationManager::Instance().GetExternalComponent(instanceName);
}

}  // namespace brindlow
