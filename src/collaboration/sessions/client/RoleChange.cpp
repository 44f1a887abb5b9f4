/*
 * Answers the questions on which a change of presenter depends, and shows the user what it is
 * waiting for. HasCaughtUp covers what comes from the others, and HasFinishedOwnWork adds what
 * this user still has running. AwaitTelling polls such a condition once a frame and keeps a
 * message on show meanwhile. Nothing is remembered here between calls: the answers are read afresh
 * from the managers and from the shared model below the client.
 */
#include "collaboration/sessions/client/RoleChange.h"

#include "collaboration/channels/Channel.h"
#include "collaboration/sessions/client/MultiUserConnectionsManager.h"
#include "collaboration/sessions/client/NetworkClientMain.h"
#include "collaboration/sessions/scene/MultiUserManager.h"
#include "collaboration/sessions/scene/SessionLoading.h"
#include "layout/editing/arrange/CopyPasteManager.h"
#include "layout/editing/ISharedLayout.h"
#include "layout/editing/menu/InteractionMenuLayoutManager.h"
#include "layout/editing/ProductionLayoutManager.h"
#include "layout/editing/ungroup/UngroupManager.h"
#include "layoutmodel/undo/UndoManager.h"
#include "manipulation/materials/SwapMaterialManager.h"
#include "model/tree/AssemblyManager.h"
#include "protocol/CADModelNetworkBehaviour.h"
#include "protocol/NetworkedActionManager.h"
#include "scenes/pointclouds/PointCloudReadManager.h"
#include "shell/ApplicationManager.h"
#include "shell/RunningSave.h"
#include "shell/SessionState.h"
#include "ui/menu/InteractionMenuManager.h"
#include "ui/messages/ProgressPanelViewModel.h"
#include "ui/messages/QuestionDialogViewModel.h"

namespace brindlow {

namespace {

// Null when the indicator is missing or of another kind, which callers take as no panel.
ProgressPanelViewModel* SessionsProgress() {
  return dynamic_cast<ProgressPanelViewModel*>(ApplicationManager::Instance().ProgressIndicator().Get());
}

ProgressPanelViewModel* LayoutsProgress() {
  const InteractionMenuLayoutManager* menu = InteractionMenuLayoutManager::Instance;
  return menu ? menu->ProgressVM() : nullptr;
}

CADModelNetworkBehaviour* SharedModel(const NetworkClientMain& client) {
  return client.Owner().GetBelow<CADModelNetworkBehaviour>();
}

// Is on show as long as it lives: in place of the text of a progress that is on show already, or by itself.
class Word {
 public:
  explicit Word(std::string text) : text_(std::move(text)) {}
  Word(const Word&) = delete;
  ~Word() { CloseOwnPanel(); }

  // Called every frame, because panels come and go during a wait. The own panel is skipped in the
  // loop, or it would be found on show and closed as if it were somebody else's.
  void Show() {
    // A layout may bring a panel of its own, which is then the session's too.
    for (ProgressPanelViewModel* panel : {LayoutsProgress(), SessionsProgress()})
      if (panel != ownPanel_.Get() && Replace(panel)) return CloseOwnPanel();
    // Reached when no other panel is on show. The own one is opened only if it isn't there yet or
    // has lost its text.
    if (Replace(ownPanel_.Get())) return;
    ownPanel_ = SessionsProgress();
    if (ownPanel_) ownPanel_->ShowProgress(text_, nullptr, true);
  }

 private:
  // Returns whether the panel is on show, which a text that isn't empty tells. The text is written
  // only when it differs, so repeated calls leave the panel alone.
  bool Replace(ProgressPanelViewModel* panel) {
    const std::string shown = panel ? panel->Message() : "";
    if (!shown.empty() && shown != text_) {
      panel->SetMessage(text_);
      if (panel == ownPanel_.Get()) ownPanel_ = nullptr;  // a load has taken it
    }
    return !shown.empty();
  }
  void CloseOwnPanel() {
    // The reference is emptied before the panel is told, so the destructor does nothing after Show
    // has closed it already.
    if (const engine::Ref panel = std::exchange(ownPanel_, nullptr)) panel->SetProgress(1);
  }

  engine::Ref<ProgressPanelViewModel> ownPanel_;
  std::string text_;
};

// Is on show until it is answered, but no longer than it lives.
class Question {
 public:
  // The handlers share ownership of the answer, so a button pressed after this object has gone
  // still writes to something that exists.
  explicit Question(const std::string& text) {
    dialog_->Show(
        text, QuestionDialogViewModel::Buttons::YesCancel, [answer = answer_] { *answer = true; }, nullptr,
        [answer = answer_] { *answer = false; });
  }
  Question(const Question&) = delete;
  ~Question() {
    // Needed when the wait ends without an answer, as when the others have left: the dialog would
    // otherwise stay open with nobody waiting for it.
    if (dialog_ && !*answer_) dialog_->Cancel();
  }
  // No answer yet and a refusal both read as false.
  bool IsAgreed() const { return answer_->value_or(false); }

 private:
  const engine::Ref<QuestionDialogViewModel> dialog_{InteractionMenuManager::Instance->QuestionDlg()};
  const std::shared_ptr<std::optional<bool>> answer_ = std::make_shared<std::optional<bool>>();
};

}  // namespace

bool HasCaughtUp(const NetworkClientMain& client) {
  // Comes before the test for failure, so a load that is being repeated is waited for.
  if (SessionState::Instance().IsLoading()) return false;
  const CADModelNetworkBehaviour* shared = SharedModel(client);
  const NetworkedActionManager* channels = client.ActionManager();
  if (!shared || !channels || !shared->HasModel() || AssemblyManager::Instance().Id().IsEmpty()) return true;
  // A failed load ends the wait, which could otherwise last for ever. Whoever needs the content
  // must therefore ask HasFailedToLoad as well, as TakeOver does before it repeats the load.
  if (HasFailedToLoad(client)) return true;
  const ProductionLayoutManager* layout = ProductionLayoutManager::Instance;
  if (layout && !layout->HasLayoutLoaded()) return false;
  if (LayoutState::Instance().IsLoading()) return false;  // an undo would bring back what is on its way already
  // A channel without a handler doesn't hold up the wait, and with no channels at all the answer
  // is true.
  return std::ranges::all_of(channels->Owner().GetAllBelow<Channel>(),
                             [](const Channel* channel) { return channel->IsUpToDate() || !channel->HasHandler(); });
}

bool HasFailedToLoad(const NetworkClientMain& client) {
  const CADModelNetworkBehaviour* shared = SharedModel(client);
  const MultiUserManager* session = MultiUserManager::Instance;
  return shared && shared->HasModel() && session && session->Owner().Get<SessionLoading>()->HasFailed();
}

void RepeatLoad(const NetworkClientMain& client) {
  if (CADModelNetworkBehaviour* shared = SharedModel(client)) shared->RepeatLoad();
}

bool IsWaitingForSave() {
  const ProductionLayoutManager* layout = ProductionLayoutManager::Instance;
  return layout && layout->IsWaitingForSave();
}

engine::Task<> AskToGiveUpLayout() {
  const auto isAlone = [] {
    const MultiUserConnectionsManager* users = MultiUserConnectionsManager::Instance;
    return !users || users->GetCurrentConnections().empty();
  };
  // Checked before the question is made, so that no dialog appears when there is nobody whose
  // changes could be lost.
  if (isAlone()) co_return;
  const Question question(
      "The others may have changes in this layout that aren't saved. Open the stored version for everybody?\n"
      "To keep the changes, cancel and make one of them presenter.");
  // Cancelling doesn't end this: the user goes on waiting, without the dialog, until the others
  // have left or the routine is stopped because the role has passed on.
  co_await engine::Until([&] { return isAlone() || question.IsAgreed(); });
}

// A layout may have been saved under another name since it was announced.
bool IsShared(const NetworkClientMain& client, engine::Guid modelId, engine::Guid experienceId) {
  const CADModelNetworkBehaviour* shared = SharedModel(client);
  // A model id that can't be parsed equals no Guid, so the answer is then false.
  if (!shared || engine::Guid::Parse(shared->ModelId()) != modelId) return false;
  const auto version = ISharedLayout::Instance ? ISharedLayout::Instance->Version() : std::nullopt;
  const engine::Guid announced = engine::Guid::Parse(shared->ExperienceId()).value_or(engine::Guid());
  // The open layout's own version decides if there is one, and the announced id only otherwise. An
  // announced id that can't be parsed counts as a default Guid.
  return experienceId == (version ? version->ExperienceID : announced);
}

// A manager that doesn't exist counts as idle. One running job is enough for false: a paste under
// way holds up the hand-over even when every channel is up to date.
bool HasFinishedOwnWork(const NetworkClientMain& client) {
  const UngroupManager* ungroups = UngroupManager::Instance;
  const PointCloudReadManager* scans = PointCloudReadManager::Instance;
  const CopyPasteManager* copies = CopyPasteManager::Instance;
  const SwapMaterialManager* materials = SwapMaterialManager::Instance;
  return HasCaughtUp(client) && !(materials && materials->IsPaintingNewParts()) && !(copies && copies->IsPasting()) &&
         !(ungroups && ungroups->IsProcessing()) && !(scans && scans->LoadingState() != LoadState::Waiting) &&
         !UndoManager::Instance().IsUndoingAll() && !RunningSave::IsAny();
}

// The condition and the text are taken by value, as the coroutine outlives the call that made
// them. The condition is tested before the first Show, so a wait that is over already shows
// nothing. It runs once a frame, and may act as well as test: AwaitRefusal sends its request from
// inside it.
engine::Task<> AwaitTelling(std::function<bool()> isDone, std::string message) {
  for (Word word(std::move(message)); !isDone(); co_await engine::NextFrame()) word.Show();
}

}  // namespace brindlow
