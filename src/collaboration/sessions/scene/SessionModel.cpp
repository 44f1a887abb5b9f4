// MultiUserManager: choosing the model of a session.
#include "browser/SelectModelViewModel.h"
#include "collaboration/sessions/client/NetworkClientMain.h"
#include "collaboration/sessions/lobby/MultiUserGlobals.h"
#include "collaboration/sessions/scene/MultiUserManager.h"
#include "shell/SessionState.h"
#include "ui/messages/ErrorPanelViewModel.h"
#include "viewer/ModelActions.h"

namespace brindlow {

bool MultiUserManager::IsLoading() const {
  return SessionState::Instance().IsLoading();
}

// The first model of a new presenter: the one that the lobby handed over, else the user chooses.
engine::Routine MultiUserManager::AutoLoadOrSelect() {
  const engine::Guid modelId = MultiUserGlobals::ModelId();
  // TODO(review): without an id, take the model and experience of the session's comments (ObtainCommentedModel).
  while (isInitialising_) co_await engine::NextFrame();
  if (modelId.IsEmpty()) co_return ShowModelSelection();
  client_->IsActiveHost() ? ShowMultiUserHostMenu() : ShowMultiUserClientMenu();
  // TODO(collaboration): before the menu, fetch the model's record afresh (GetCADFileAsyncCoroutine) and look up
  // MultiUserGlobals::Experience() in it; here, await RequestFileLoad with both, in place of this message.
  LoadModel(nullptr, nullptr);
}

void MultiUserManager::ShowModelSelection() {
  actions_->ShowMetaData(false, {}, {});
  if (!isPresenter_) return ExitSession();
  if (selectModelVM_) selectModelVM_->Show();
}

// TODO(collaboration): RequestFileLoad in place of this message; MonitorInitialModelRefresh from OnStart.
void MultiUserManager::LoadModel(std::shared_ptr<CADFile>, std::shared_ptr<Experience>) {
  ShowMultiUserHostMenu();
  const auto stay = [panel = errorPanelVM_, exit = ExitAction()] { panel->SetCloseAction(exit); };
  ShowErrorPanelMessage("Model Load", "This version can't show models in a session yet.", canSaveSession_, stay);
}

}  // namespace brindlow
