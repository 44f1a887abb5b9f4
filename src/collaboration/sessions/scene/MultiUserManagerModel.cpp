// MultiUserManager: choosing the model of a session. The presenter's choice goes to the server, and comes back to
// everybody, the presenter too, as the calls of SessionLoading.
#include "browser/listing/ListingManager.h"
#include "browser/SelectModelViewModel.h"
#include "collaboration/sessions/client/MultiUserConnectionsManager.h"
#include "collaboration/sessions/client/NetworkClientMain.h"
#include "collaboration/sessions/client/RoleChange.h"
#include "collaboration/sessions/lobby/MultiUserGlobals.h"
#include "collaboration/sessions/scene/MultiUserManager.h"
#include "collaboration/sessions/scene/SessionLoading.h"
#include "engine/core/Log.h"
#include "layout/editing/ISharedLayout.h"
#include "model/tree/AssemblyManager.h"
#include "protocol/UserNetworkBehaviour.h"
#include "review/comments/CommentsManager.h"
#include "shell/ApplicationManager.h"
#include "shell/UnsavedWork.h"
#include "ui/menu/InteractionMenuManager.h"
#include "ui/messages/ErrorPanelViewModel.h"
#include "ui/messages/QuestionDialogViewModel.h"
#include "viewer/ModelActions.h"
#include "web/ExperienceLoading.h"
#include "web/records/CADFile.h"

namespace brindlow {

using engine::Guid;
using engine::Task;

namespace {

ExperienceType TypeOf(const Experience& experience) {
  const std::string& key = experience.Type.empty() ? experience.Name : experience.Type;
  if (key == "Snapshot" || key == "Snapshots") return ExperienceType::Snapshots;
  if (key == "ProductionLayout") return ExperienceType::Layout;
  if (key == "FactoryLayout") return ExperienceType::FactoryLayout;
  if (key == "DesignReview") return ExperienceType::DesignReview;
  engine::Log::Warning("Unrecognised experience: Visualization");
  return ExperienceType::Visualization;
}

// The list is absent, not empty, when the model has experiences but none of these.
ArrayArgument<NetworkString> AdditiveExperienceIds(const CADFile& file) {
  std::vector<NetworkString> ids;
  for (const auto& experience : file.Experiences)
    if (experience->Type == "Animation" || experience->Type == "PMI") ids.push_back(experience->Id.ToText());
  if (ids.empty() && !file.Experiences.empty()) return std::nullopt;
  return ids;
}

}  // namespace

// Choosing ------------------------------------------------------------------------------------------------

// The first model of a new presenter: the one that the lobby handed over, else the one that the session's
// comments are about, else the user chooses. So they do where the others have a model that can't be loaded here.
engine::Routine MultiUserManager::AutoLoadOrSelect() {
  Guid modelId = MultiUserGlobals::ModelId();
  std::string experienceName = MultiUserGlobals::Experience();
  while (isInitialising_) co_await engine::NextFrame();
  if (loading_->HasFailed()) co_return ShowModelSelection();
  if (modelId.IsEmpty() && CommentsManager::Instance) {
    const auto commented = co_await CommentsManager::Instance->GetCommentedModel();
    if (commented) modelId = commented->modelId;
    if (commented) experienceName = commented->experienceName;
  }
  if (modelId.IsEmpty()) co_return ShowModelSelection();
  const AcquireCADFileResult record = co_await loading_->FindRecord(modelId, true);
  client_->IsPresenter() ? ShowMultiUserHostMenu() : ShowMultiUserClientMenu();
  if (!record.CADFile) engine::Log::Warning("Failed to find model...");
  const auto experience = record.CADFile ? record.CADFile->GetExperienceByName(experienceName) : nullptr;
  if (!experience && !experienceName.empty() && !record.Error.empty())  // else the model would open without it
    co_return loading_->FailLoad("Failed to acquire File", record.Error);
  co_await RequestFileLoad(record.CADFile, experience, modelId);
}

void MultiUserManager::ShowModelSelection() {
  actions_->ShowMetaData(false, {}, {});
  if (!isPresenter_ || client_->HasShutdown()) return ExitSession();
  if (selectModelVM_) selectModelVM_->Show();
}

void MultiUserManager::LoadModel(std::shared_ptr<CADFile> file, std::shared_ptr<Experience> experience) {
  if (!isPresenter_ || IsLeaving()) return;
  if (client_->HasShutdown()) return ExitSession();
  const auto load = [session = engine::Ref(this), file, experience] {
    if (!session || !session->isPresenter_) return;  // the role may have gone while a question was open
    session->request_.Stop();
    session->request_ = session->StartRoutine(session->RequestFileLoad(file, experience, file->Id));
  };
  if (isOwnChoice_ || !HasFailedToLoad(*client_)) return load();
  StartRoutine(LoadInPlaceOfShared(file->Id, experience ? experience->Id : Guid(), load));
}

// What the others have open could not be loaded here, so nobody has been asked whether to save it. The session's state
// tells which layout it is by now.
engine::Routine MultiUserManager::LoadInPlaceOfShared(Guid modelId, Guid experienceId, std::function<void()> load) {
  const std::optional<LayoutSaveInfo> layout = co_await ISharedLayout::AskForVersion();
  if (!isPresenter_ || IsLeaving()) co_return;
  if (IsShared(*client_, modelId, experienceId)) co_return client_->LoadAndPresent();
  const MultiUserConnectionsManager* users = MultiUserConnectionsManager::Instance;
  if (!users || users->GetCurrentConnections().empty()) co_return load();
  InteractionMenuManager::Instance->QuestionDlg()->Show(
      fmt::format("The others have {} open, which may not be saved. Open something else for everybody?",
                  layout ? "\"" + layout->ExperienceName + "\"" : "something"),
      QuestionDialogViewModel::Buttons::YesCancel, std::move(load), nullptr, [session = engine::Ref(this)] {
        if (session && session->isPresenter_) session->ShowModelSelection();
      });
}

void MultiUserManager::LoadStoredLayout() {
  request_.Stop();
  request_ = StartRoutine(RequestStoredLayout());
}

engine::Routine MultiUserManager::RequestStoredLayout() {
  const Guid modelId = AssemblyManager::Instance().Id(), layoutId = ExperienceData::Experience->Id;
  const AcquireCADFileResult record = co_await loading_->FindRecord(modelId, true);
  const auto layout = record.CADFile ? record.CADFile->GetExperienceByID(layoutId) : nullptr;
  if (!layout) co_return loading_->FailLoad("Failed to acquire File", record.Error);
  co_await RequestFileLoad(record.CADFile, layout, modelId);
}

// An empty request goes first, so that everybody closes the present experience.
Task<> MultiUserManager::RequestFileLoad(std::shared_ptr<CADFile> file, std::shared_ptr<Experience> experience,
                                         Guid modelId) {
  const engine::Ref user(client_->LocalUserBehaviour());
  if (!user) co_return;
  loading_->ExpectExperience();
  user->LoadServerRpc("", ExperienceType::None, "", false, std::nullopt);
  while (user && !loading_->HasInitialisedExperience()) co_await engine::NextFrame();
  if (!user) co_return;

  isOwnChoice_ = true;
  loading_->ExpectOwnLoad();
  const bool useHeightOffset = experience && selectModelVM_ && selectModelVM_->UseLayoutHeightOffset();
  user->LoadServerRpc(modelId.ToText(), experience ? TypeOf(*experience) : ExperienceType::Visualization,
                      (experience ? experience->Id : Guid()).ToText(), useHeightOffset,
                      file && !experience ? AdditiveExperienceIds(*file) : ArrayArgument<NetworkString>());
}

void MultiUserManager::StartAuthoring() {
  const Guid modelId = AssemblyManager::Instance().Id();
  if (IsLeaving() || modelId.IsEmpty()) return;
  UserNetworkBehaviour* user = client_->LocalUserBehaviour();
  if (isPresenter_ && user)
    return user->LoadServerRpc(modelId.ToText(), ExperienceType::Layout, Guid::New().ToText(), false, std::nullopt);
  UnsavedWork::Instance().Resume();  // the present layout stays open
  errorPanelVM_->ShowError("New Layout", user ? "Only the presenter can begin a new layout."
                                              : "The connection to the session is lost, so no new layout can be "
                                                "begun in it.\nLeave this one to get back to the lobby.");
}

}  // namespace brindlow
