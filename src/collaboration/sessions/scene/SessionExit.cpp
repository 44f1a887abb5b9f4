#include "collaboration/sessions/scene/SessionExit.h"

#include "collaboration/sessions/client/NetworkClientMain.h"
#include "collaboration/sessions/lobby/MultiUserGlobals.h"
#include "collaboration/sessions/scene/SaveSessionViewModel.h"
#include "collaboration/sessions/scene/ScopedProgress.h"
#include "collaboration/sessions/voice/VoiceChatClient.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "input/player/FadeView.h"
#include "layout/editing/ProductionLayoutManager.h"
#include "shell/ApplicationManager.h"
#include "shell/RunningSave.h"
#include "shell/SessionState.h"
#include "shell/UnsavedWork.h"
#include "ui/menu/InteractionMenuManager.h"
#include "ui/messages/ErrorPanelViewModel.h"
#include "viewer/ModelStage.h"
#include "web/ExperienceLoading.h"
#include "web/PreferenceManager.h"
#include "web/WebClientManager.h"

namespace brindlow {

using engine::Log;
using engine::Task;

namespace {

constexpr const char* kClosing = "Closing session...";

// False if the list can't be fetched.
Task<bool> IsSessionSaved() {
  const auto saved = co_await WebClientManager::Instance()->GetSavedSessionsAsync(true);
  co_return saved&& std::ranges::count(*saved.Result, MultiUserGlobals::SessionName(), &SessionData::name) > 0;
}

// With what is open now. Gives an error text, empty on success.
Task<std::string> SaveOnPlatform() {
  static engine::Semaphore saving(1);  // two requests at once could store a new session twice
  const RunningSave running;
  const std::shared_ptr<CADFile> file = ApplicationManager::Instance().CurrentBaseCADFile();
  const engine::Guid modelId = file ? file->Id : engine::Guid();
  const std::string experience = file && ExperienceData::Experience ? ExperienceData::Experience->Name : "";
  const std::string name = MultiUserGlobals::SessionName();
  const auto held = co_await saving.Take();
  const std::string error = co_await WebClientManager::Instance()->SaveSessionAsync(name, modelId, experience);
  if (!error.empty()) Log::Warning("Failed to save session: {}", error);
  co_return error;
}

}  // namespace

void SessionExit::Initialise(NetworkClientMain& client, ModelStage& stage) {
  client_ = &client;
  stage_ = &stage;
  const ApplicationManager& hub = ApplicationManager::Instance();
  progressPanelVM_ = hub.ProgressIndicator();
  errorPanelVM_ = dynamic_cast<ErrorPanelViewModel*>(hub.ErrorDisplay().Get());
  RegisterUnsavedWork();
}

// Saving ------------------------------------------------------------------------------------------------

void SessionExit::RegisterUnsavedWork() {
  const auto find = [this](UnsavedWork::WayOut wayOut) -> std::optional<UnsavedItem> {
    if (!isSaveOwed_ || wayOut == UnsavedWork::WayOut::HandingOver) return std::nullopt;
    return UnsavedItem{.name = "Session", .details = MultiUserGlobals::SessionName()};
  };
  const auto save = [this](UnsavedWork::SaveAs) -> Task<SaveOutcome> {
    const std::string error = co_await Save();
    co_return SaveOutcome{.isSaved = error.empty(), .reason = error};
  };
  UnsavedWork::Instance().Register(this, {.find = find, .save = save});
  UnsavedWork::Instance().Leaving.Add(this, [this] { engine::StartRoutine(SaveIfProgramEnds(this)); });
}

// When the window is closed, nobody is asked about the session any more. One that is stored already shall not open the
// layout as it was before the last save.
engine::Routine SessionExit::SaveIfProgramEnds(engine::Ref<SessionExit> session) {
  const RunningSave running;  // the program doesn't end before
  co_await engine::NextFrame();
  if (session && !RunningSave::MayAsk() && session->isStored_ && session->mustSave_) co_await session->Save();
}

Task<> SessionExit::OfferToSave() {
  if (!std::exchange(mustSave_, false)) {
    const ScopedProgress progress(progressPanelVM_, kClosing);
    const bool isSaved = co_await IsSessionSaved();
    if (isSaved) co_return;
  }
  const engine::Ref prompt(Owner().World().Find<SaveSessionViewModel>(engine::Reach::InactiveToo));
  if (!prompt) co_return;
  prompt->Show();
  while (!prompt->HasAnswer()) co_await engine::NextFrame();
  if (!prompt->IsSaved()) co_return;

  std::string error;
  {
    const ScopedProgress progress(progressPanelVM_, "Saving session...");
    error = co_await SaveOnPlatform();
  }
  if (error.empty()) co_return;
  canSave_ = false;
  errorPanelVM_->ShowError("Save Session", "Failed to save session.\n" + error);
  while (errorPanelVM_->Owner().IsActiveInHierarchy()) co_await engine::NextFrame();
}

Task<> SessionExit::AutoSave() {
  ProductionLayoutManager* layout = ProductionLayoutManager::Instance;
  if (!layout || layout->IsAuthoring() || !PreferenceManager::Instance().CommentsSaveLayout())
    co_return co_await AutoSaveSession();
  const auto onSaved = [session = engine::Ref(this)](auto&&...) {
    if (session) session->StartRoutine(session->AutoSaveSession());
  };
  layout->SaveAsNewExperience(/*isLayoutExit=*/false, onSaved, /*showUI=*/false, /*forceSave=*/true, nullptr);
}

// A failure shows no error: leaving asks about it.
Task<> SessionExit::AutoSaveSession() {
  co_await Save();
  Log::Error("AutoSavedSession Complete");
}

// The user may have left when the answer comes.
Task<std::string> SessionExit::Save() {
  const engine::Ref session(this);
  const bool wasLayoutSaved = std::exchange(mustSave_, false);
  const std::string error = co_await SaveOnPlatform();
  if (!session) co_return error;
  isSaveOwed_ = !error.empty();
  if (isSaveOwed_)
    mustSave_ |= wasLayoutSaved;
  else
    isStored_ = true;
  co_return error;
}

// Leaving -------------------------------------------------------------------------------------------------

void SessionExit::Leave() {
  if (!isLeaving_) StartRoutine(AskToLeave());
}

// In the next frame, because leaving a layout may lead here: its own question has ended by then.
engine::Routine SessionExit::AskToLeave() {
  co_await engine::NextFrame();
  UnsavedWork::Instance().Leave([session = engine::Ref(this)] {
    if (session) session->LeaveNow();
  });
}

void SessionExit::LeaveNow() {
  if (std::exchange(isLeaving_, true)) return;
  Leaving();
  SessionState::Instance().FinishPresenting();  // closes what the next presenter isn't to go on with
  client_->SetIsHosting(false);                 // ends the stream of poses, which Exit would wait for
  if (VoiceChatClient* voice = VoiceChatClient::Instance) Owner().World().Destroy(&voice->Owner());
  StartRoutine(Exit());
}

engine::Routine SessionExit::Exit() {
  constexpr double kSecondsForLastPoses = 0.1, kTimeoutSeconds = 5;
  constexpr float kFadeOutSeconds = 0.2f;
  co_await engine::RealSeconds(kSecondsForLastPoses);
  // Closing the connection drops what is still on its way, such as the news of a comment.
  const double deadline = engine::Clock::Now() + kTimeoutSeconds;
  co_await engine::Until([=, this] { return client_->HasDelivered() || engine::Clock::Now() >= deadline; });
  client_->Disconnect();
  ApplicationManager& hub = ApplicationManager::Instance();
  if (InteractionMenuManager* menu = InteractionMenuManager::Instance)
    menu->SetInteractionMenuMode(InteractionMenuMode::NoInteraction);
  if (((canSave_ && !isStored_) || mustSave_) && !isSaveOwed_)  // what is owed has been asked about
    co_await OfferToSave();
  else
    co_await engine::NextFrame();
  stage_->Clear();
  hub.SetCurrentBaseCADFile(nullptr);
  if (!client_->HasShutdown() && !client_->IsError()) co_await AwaitShutdown();

  FadeView({0, 0, 0, 1}, kFadeOutSeconds);
  co_await engine::Seconds(kFadeOutSeconds);
  progressPanelVM_->SetProgress(1);
  hub.Home();
  hub.SetShowMultiUserLobby(true);  // after Home, which clears it; the start screen loads at the end of the frame
}

Task<> SessionExit::AwaitShutdown() {
  constexpr float kTimeoutSeconds = 5;
  progressPanelVM_->ShowProgress(kClosing, nullptr, true);
  for (float elapsed = 0; elapsed < kTimeoutSeconds && !client_->HasShutdown(); elapsed += engine::Clock::Step()) {
    progressPanelVM_->SetProgress(elapsed / kTimeoutSeconds);
    co_await engine::NextFrame();
  }
}

}  // namespace brindlow
