// CommentsManager: fetching the session's comments, and keeping the labels in step with them.
#include <unordered_map>

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/data/Text.h"
#include "layout/editing/ProductionLayoutManager.h"
#include "layoutmodel/LayoutState.h"
#include "model/tree/MeshNodeViewModel.h"
#include "review/comments/CommentsManager.h"
#include "review/comments/CommentsViewModel.h"
#include "review/comments/panel/CommentsPanel.h"
#include "review/comments/placed/BasePlacedComment.h"
#include "shell/ApplicationManager.h"
#include "shell/SessionState.h"
#include "web/WebClientManager.h"

using namespace engine;

namespace brindlow {

namespace {

// Short, because the same frame also lays out and draws the labels that were made.
constexpr double kSliceMilliseconds = 1.5;

// Or won't be for long: those of a layout that couldn't be opened, or that the presenter has to save first.
bool AreAllPartsThere() {
  const ProductionLayoutManager* layout = ProductionLayoutManager::Instance;
  if (layout && !layout->HasLayoutLoaded()) return !layout->IsOpening() || layout->IsWaitingForSave();
  return ApplicationManager::Instance().IsEverythingLoaded() && !LayoutState::Instance().IsLoading();
}

// Of the layout's component that a part's path such as "12:Frame:" begins with.
std::optional<int> ComponentOf(const std::string& path) {
  return ParseInt(std::string_view(path).substr(0, path.find(':')));
}

}  // namespace

void CommentsManager::InitialiseComments() {
  missingComponents_.clear();  // those of the layout that opens now are still to be placed
  if (commentsPanel_->CommentsVM())
    commentsPanel_->RefreshCommentsListing(true);  // it still lists the previous model's comments
  else
    commentsPanel_->Initialise(*commentsVM_);
  if (!commentsPanel_->HasIncompleteComment()) commentsPanel_->SetPanelIsShowing(false);
}

void CommentsManager::RefreshComments() {
  isPlaybackReady_ = false;
  listing_.Stop();
  listing_ = StartRoutine(GetCommentsForModel());
}

// After a change by this user: a listing requested earlier would bring the old state back to the labels.
void CommentsManager::RestartRunningListing() {
  if (listing_.IsRunning()) RefreshComments();
}

Routine CommentsManager::GetCommentsForModel() {
  const std::shared_ptr<CADFile> file = ApplicationManager::Instance().CurrentBaseCADFile();
  const Guid model = file ? file->Id : Guid();
  Reply<std::vector<SessionComment>> reply =
      co_await WebClientManager::Instance()->GetCommentsAsync(SessionState::Instance().SessionName(), model);
  co_await Until(AreAllPartsThere);
  PinNotesAgain();
  lastError_ = reply.Error;
  if (reply || model != listedModel_) {
    sessionComments_ = reply ? std::move(*reply.Result) : std::vector<SessionComment>();
    listedAt_ = reply ? std::optional(DateTime::Now()) : std::nullopt;
    listedModel_ = model;
  }
  if (reply) {
    TimeSlice slice(kSliceMilliseconds);
    co_await UpdatePlacedComments(&slice);
    comments_.clear();
    missingComponents_.clear();
    for (SessionComment& comment : sessionComments_) {
      IndexComment(comment);
      co_await slice;
    }
  } else {
    if (lastError_.empty()) lastError_ = "The platform gave no list.";
    Log::Warning("Failed to obtain comments: {}", lastError_);
  }
  isPlaybackReady_ = true;
}

Task<> CommentsManager::UpdatePlacedComments(TimeSlice* slice) {
  std::unordered_map<Guid, const SessionComment*> listed;
  for (const SessionComment& comment : sessionComments_) listed.emplace(comment.Id, &comment);
  const std::map<Guid, Placed> labels = placedComments_;  // a copy: labels come and go between slices
  for (const auto& entry : labels) {
    BasePlacedComment* placed = entry.second;
    if (!placed) continue;
    if (const auto found = listed.find(entry.first); found != listed.end())
      placed->UpdateCommentDetails(*found->second);
    else
      Owner().World().DestroyNow(&placed->Owner());
    TimeSlice& budget = *slice;
    co_await budget;
  }
}

void CommentsManager::IndexComment(SessionComment& comment) {
  const std::string path = PartPathOf(comment);
  MeshNodeViewModel* part = FindPart(path);
  if (!part) {
    if (const std::optional<int> component = ComponentOf(path)) missingComponents_.insert(*component);
    if (comment.PlacementType != COMMENT_ATTACHED_TO_PART) comment.ComponentInstanceId.clear();
    return Log::Warning("Comment [{}] {} No component found! ", comment.Type, path);
  }
  comments_[part->Key()].push_back(comment);
  if (IsPlaced(comment) && !FindPlacedComment(comment.Id)) RestorePlacedComment(comment, *part);
}

// Its labels go with it.
void CommentsManager::ComponentRemoved(int instanceId) {
  const auto isAboutIt = [=](const SessionComment& comment) {
    return ComponentOf(comment.ComponentInstanceId) == instanceId;
  };
  if (std::ranges::any_of(sessionComments_, isAboutIt)) missingComponents_.insert(instanceId);
}

void CommentsManager::ComponentPlaced(int instanceId) {
  if (missingComponents_.erase(instanceId) > 0) commentsPanel_->RefreshCommentsListing(false);
}

void CommentsManager::ClearComponentInstanceId(Guid commentId) {
  if (listing_.IsRunning()) return;  // which looks up every part again
  const auto found = std::ranges::find(sessionComments_, commentId, &SessionComment::Id);
  if (found != sessionComments_.end()) found->ComponentInstanceId.clear();
}

const SessionComment* CommentsManager::FindComment(Guid id) const {
  const auto found = std::ranges::find(sessionComments_, id, &SessionComment::Id);
  return found != sessionComments_.end() ? &*found : nullptr;
}

void CommentsManager::ShowAllComments() {
  listedPart_.reset();
  ShowCommentsAgain();
}

void CommentsManager::ShowCommentsForHighlightedComponent() {
  if (!highlightedComponent_) return;
  listedPart_ = highlightedComponent_;
  ShowCommentsAgain();
}

void CommentsManager::ShowCommentsAgain() {
  if (!listedPart_) return commentsVM_->ListComments(SessionState::Instance().SessionName(), sessionComments_);
  const auto found = comments_.find(listedPart_->node.Key());
  commentsVM_->ListComments(listedPart_->InstanceName,
                            found != comments_.end() ? found->second : std::vector<SessionComment>());
}

Task<std::optional<CommentsManager::CommentedModel>> CommentsManager::GetCommentedModel() {
  const Reply<std::vector<SessionComment>> reply =
      co_await WebClientManager::Instance()->GetCommentsAsync(SessionState::Instance().SessionName(), Guid());
  lastError_ = reply.Error;
  if (!reply || reply.Result->empty()) co_return std::nullopt;
  co_return CommentedModel{reply.Result->front().ModelId, reply.Result->front().ExperienceName};
}

}  // namespace brindlow
