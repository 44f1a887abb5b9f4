// CommentsManager: the highlight of the selected part, and that of the part whose comment is being viewed.

#include "engine/core/Log.h"
#include "model/tree/MeshNodeViewModel.h"
#include "review/comments/CommentsManager.h"
#include "review/comments/ICommentsSession.h"
#include "shell/ApplicationManager.h"
#include "shell/SessionState.h"

using namespace engine;

namespace brindlow {

std::unique_ptr<MaterialOverride> CommentsManager::DrawHighlight(MeshNodeViewModel* part) const {
  if (!part) {
    Log::Warning("[Comments] SetHighlight - no node or entity defined!");
    return nullptr;
  }
  // One override object gathers all the renderers found below the part, so the caller can end the
  // whole highlight by letting go of it.
  auto materials = std::make_unique<MaterialOverride>(MaterialOverride::Stage::Look, highlight_);
  for (Renderable* renderer : part->Owner().GetAllBelow<Renderable>()) materials->Apply(*renderer);
  return materials;
}

// Works as a toggle: naming the highlighted part again, or an empty name, turns the highlight off
// and returns whether there was one. Otherwise true means that the new part was drawn. Starting
// from nothing, "12:Frame:" twice selects and then clears, with true both times.
bool CommentsManager::SetHighlight(const std::string& instanceName) {
  const bool wasHighlighted = IsHighlighted();
  const bool isSameAgain = wasHighlighted && highlightedComponent_->InstanceName == instanceName;
  const std::string name = instanceName;  // it may be the one that is removed now
  RemoveHighlight();
  if (name.empty() || isSameAgain) return wasHighlighted;
  MeshNodeViewModel* part = FindPart(name);
  if (!part) return false;
  highlightedComponent_ = {name, part};
  // The part counts as selected but isn't drawn while a comment's part has the highlight, so false
  // here doesn't mean that nothing was selected.
  if (commentHighlightedComponent_) return false;
  ShowHighlight();
  return true;
}

void CommentsManager::ShowHighlight() {
  if (highlightedComponent_) selectionMaterials_ = DrawHighlight(highlightedComponent_->node);
}

void CommentsManager::RemoveHighlight() {
  HideHighlight();
  highlightedComponent_.reset();
}

void CommentsManager::ToggleHighlight(NodeDefinition part) {
  const bool isAnother = highlightedComponent_ && highlightedComponent_->node.Key() != part.node.Key();
  RemoveHighlight();
  if (!isAnother) return;
  highlightedComponent_ = std::move(part);
  ShowHighlight();
}

void CommentsManager::ClearHighlightToggle() {
  if (!IsHighlighted() && selectedComponentName_.empty()) return;
  RemoveHighlight();
  // Must be empty before RestoreHighlight, which would otherwise bring this user's part back
  // instead of the presenter's.
  selectedComponentName_.clear();
  if (ICommentsSession::Instance) ICommentsSession::Instance->SelectComponent("");
  RestoreHighlight();
}

void CommentsManager::RestoreHighlight() {
  RemoveHighlight();  // setting the same part again would toggle it off
  // The user's own selection wins over the presenter's. Someone who isn't a follower and has
  // selected nothing gets the empty name, which highlights nothing.
  const bool isOwn = !selectedComponentName_.empty() || !SessionState::Instance().IsFollower();
  SetHighlight(isOwn ? selectedComponentName_ : followedComponentName_);
}

void CommentsManager::FollowSelection(const std::string& instanceName) {
  // Remembered even when the user's own selection hides it, so that it can show once that one is
  // cleared.
  followedComponentName_ = instanceName;
  RestoreHighlight();
}

void CommentsManager::SetCommentHighlight(const std::string& instanceName) {
  if (commentHighlightedComponent_ && commentHighlightedComponent_->InstanceName() == instanceName) return;
  commentMaterials_.reset();
  if (instanceName.empty()) {
    // Set to null before RestoreHighlight, because SetHighlight doesn't draw the selection while a
    // comment's part is set.
    if (std::exchange(commentHighlightedComponent_, nullptr)) RestoreHighlight();
    return;
  }
  RemoveHighlight();
  commentHighlightedComponent_ = FindPart(instanceName);
  if (commentHighlightedComponent_) commentMaterials_ = DrawHighlight(commentHighlightedComponent_);
}

// Nothing announces the presenter's selection to a late joiner; in a layout it comes only after the layout has loaded.
Routine CommentsManager::HighlightComponentWhenReady() {
  constexpr float kSecondsBetweenTries = 0.25f;
  // The flag stays false after a try that couldn't highlight anything, so the loop waits and asks
  // again.
  while (!lateUserJoinHighlightApplied_) {
    co_await Seconds(kSecondsBetweenTries);
    if (ApplicationManager::Instance().IsEverythingLoaded()) LateUserJoinSetHighlight();
  }
}

void CommentsManager::LateUserJoinSetHighlight() {
  if (lateUserJoinHighlightApplied_ || !ICommentsSession::Instance || !SessionState::Instance().IsFollower()) return;
  const std::string selected = ICommentsSession::Instance->SelectedComponent();
  // A part that is selected already would be toggled off.
  if (selected.empty() || IsHighlighted()) return;
  FollowSelection(selected);
  // FindPart may not know the presenter's part yet; reading the outcome rather than assuming it
  // leaves the next try open.
  lateUserJoinHighlightApplied_ = IsHighlighted();
}

}  // namespace brindlow
