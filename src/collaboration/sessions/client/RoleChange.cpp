#include "collaboration/sessions/client/RoleChange.h"

#include "collaboration/channels/Channel.h"
#include "collaboration/sessions/client/NetworkClientMain.h"
#include "layout/editing/ProductionLayoutManager.h"
#include "layout/editing/ungroup/UngroupManager.h"
#include "layoutmodel/undo/UndoManager.h"
#include "model/tree/AssemblyManager.h"
#include "protocol/CADModelNetworkBehaviour.h"
#include "protocol/NetworkedActionManager.h"
#include "scenes/pointclouds/PointCloudReadManager.h"
#include "shell/ApplicationManager.h"
#include "shell/RunningSave.h"
#include "shell/SessionState.h"

namespace brindlow {

namespace {

class Word {
 public:
  explicit Word(std::string message)
      : panel_(ApplicationManager::Instance().ProgressIndicator()), message_(std::move(message)) {}
  Word(const Word&) = delete;
  ~Word() {
    if (panel_ && panel_->Message() == message_) panel_->SetProgress(1);
  }
  void Show() const {
    if (panel_ && panel_->Message().empty()) panel_->ShowProgress(message_, nullptr, true);
  }

 private:
  engine::Ref<IProgressIndicator> panel_;
  std::string message_;
};

}  // namespace

bool HasCaughtUp(const NetworkClientMain& client) {
  if (SessionState::Instance().IsLoading()) return false;
  const auto* shared = client.Owner().GetBelow<CADModelNetworkBehaviour>();
  const NetworkedActionManager* channels = client.ActionManager();
  if (!shared || !channels || !shared->HasModel() || AssemblyManager::Instance().Id().IsEmpty()) return true;
  const ProductionLayoutManager* layout = ProductionLayoutManager::Instance;
  if (layout && !layout->HasLayoutLoaded()) return !layout->IsOpening();
  return std::ranges::all_of(channels->Owner().GetAllBelow<Channel>(),
                             [](const Channel* channel) { return channel->IsUpToDate() || !channel->HasHandler(); });
}

bool HasFinishedOwnWork(const NetworkClientMain& client) {
  const UngroupManager* ungroups = UngroupManager::Instance;
  const PointCloudReadManager* scans = PointCloudReadManager::Instance;
  return HasCaughtUp(client) && !LayoutState::Instance().IsLoading() && !(ungroups && ungroups->IsProcessing()) &&
         !(scans && scans->LoadingState() != LoadState::Waiting) && !UndoManager::Instance().IsUndoingAll() &&
         !RunningSave::IsAny();
}

engine::Task<> AwaitTelling(std::function<bool()> isDone, std::string message) {
  for (const Word word(std::move(message)); !isDone(); co_await engine::NextFrame()) word.Show();
}

}  // namespace brindlow
