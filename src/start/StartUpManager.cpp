#include "start/StartUpManager.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/Camera.h"
#include "engine/render/Texture.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/UiImage.h"
#include "input/locomotion/NavigationBehaviour.h"
#include "input/player/FadeView.h"
#include "input/player/VQPlayerManager.h"
#include "scenes/minimap/MinimapManager.h"
#include "scenes/worldscenes/SceneColoursManager.h"
#include "shell/ApplicationManager.h"
#include "shell/Managers.h"
#include "shell/SceneObjectExtensions.h"
#include "start/BootFilesManager.h"
#include "start/ConnectionCheck.h"
#include "start/DefaultPlatform.h"
#include "start/SignInViewModel.h"
#include "start/StartOptionsViewModel.h"
#include "start/WebServiceViewModel.h"
#include "ui/feedback/ButtonBehaviour.h"
#include "ui/messages/MessagePanelViewModel.h"
#include "ui/widgets/FPSViewModel.h"
#include "web/cache/FileCacheManager.h"
#include "web/ConnectionValidationManager.h"
#include "web/IsPlatformEnabled.h"
#include "web/PreferenceManager.h"
#include "web/WebClientManager.h"

namespace brindlow {

using engine::Log;

COMPONENT(StartUpManager, FIELD(builtInLogo_).Required(), FIELD(logoDisplay_).Required(),
          FIELD(startUpGroup_).Required(), FIELD(multiUserLobbyGroup_).Required(), FIELD(shareLinkPanel_).Required(),
          FIELD(stillStartingPanel_).Required(), FIELD(messagePanel_).Required(), FIELD(errorPanel_).Required(),
          FIELD(progressPanel_).Required(), FIELD(signInPanel_).Required(), FIELD(startOptionsPanel_).Required(),
          FIELD(webServicePanel_).Required(), FIELD(startButton_).Required(), FIELD(autoRetryOnStartupError_),
          FIELD(autoRetryDelayTime_), METHOD(OnExit), METHOD(TryAgain), METHOD(ChooseWebService))

namespace {

constexpr double kSecondsBetweenLooks = 1;
constexpr engine::Color kBlack{0, 0, 0, 1}, kClear{0, 0, 0, 0};

// A routine of no component: loading the scene destroys the one that asked for it.
engine::Routine FadeInAfter(engine::SceneLoad load) {
  co_await engine::Until([load] { return load.IsDone(); });
  FadeView(kClear, 2);
}

}  // namespace

void StartUpManager::OnWake() {
  if (engine::Camera* camera = engine::Camera::Main()) camera->SetBackground(engine::CameraBackground::Sky);
  if (MinimapManager* minimap = MinimapManager::Instance) minimap->SetMinimapAvailability(false);
  if (!Managers::Has<FileCacheManager>())
    Managers::Add<FileCacheManager>(
        std::make_shared<TutorialSupportedCacheManager>(ApplicationManager::CommonXRFolderPath()));
}

void StartUpManager::OnStart() {
  const ApplicationManager& hub = ApplicationManager::Instance();
  if (SceneColoursManager* colours = SceneColoursManager::Instance) colours->Initialise();
  FadeView(kClear, 2);
  PlaceUser();
  if (hub.CompanyLogo()) ShowLogo(hub.CompanyLogo());
  if (WebClientManager::Instance()) {
    ShowSignInOptions();
    UpdateContentFromOstrel(false);
    PreferenceManager::Instance().BeginRefresh();
  } else {
    Connect();
  }
  SetCurrentUIState(hub.ShowMultiUserLobby() ? UIState::MultiUserLobby : UIState::StartUp);
}

// Puts the head above the origin, and sets the bounds within which the user may walk.
void StartUpManager::PlaceUser() {
  if (NavigationBehaviour* navigation = NavigationBehaviour::Instance) {
    navigation->SetNavigationBounds(Owner().Get<engine::BoxCollider>()->WorldBounds());
    navigation->StartNavigation();
  }
  if (VQPlayerManager* user = VQPlayerManager::Instance)
    user->TeleportToPoint({0, 0, 0}, PlayerPositioningType::FeetPosition);
}

void StartUpManager::Connect() {
  const BootFilesManager* bootFiles = BootFilesManager::Instance;
  std::string address = ApplicationManager::Instance().CustomUrl();
  if (bootFiles && bootFiles->StartAsShareLink()) address = bootFiles->SessionData()->Server;
  if (address.empty()) address = DefaultPlatform();
  try {
    WebClientManager::Create(address);
  } catch (const std::exception& error) {
    Log::Error("[Start] {}", error.what());
    ShowWebServicePanel("\"" + address + "\" is not the address of a web service. Please choose another one.");
    return;
  }
  StartRoutine(StartOnValidate());
}

engine::Routine StartUpManager::StartOnValidate() {
  stillStartingPanel_->SetActive(false);
  progressPanel_->ShowProgress("Starting Up...", nullptr, true);
  switch (co_await CheckConnection(kSecondsBetweenLooks, autoRetryOnStartupError_, autoRetryDelayTime_)) {
    case ConnectionState::Valid:
      co_await RefreshPreferences();
      UpdateContentFromOstrel(true);
      ConnectionValidationManager::Instance().SetIsWorkingOffline(false);
      ShowSignInOptions();
      break;
    case ConnectionState::StartingUp:
      SceneObjectExtensions::EnsureActive(stillStartingPanel_);
      break;
    case ConnectionState::Failed:
      ShowWebServicePanel(ConnectionValidationManager::Instance().Error());
  }
  progressPanel_->SetProgress(1);
  ApplicationManager::Instance().NotifyOstrelConnectionChanged();
}

void StartUpManager::TryAgain() {
  StartRoutine(StartOnValidate());
}

void StartUpManager::ChooseWebService() {
  stillStartingPanel_->SetActive(false);
  ShowWebServicePanel("");
}

void StartUpManager::ShowWebServicePanel(const std::string& error) {
  const auto onExit = [this](bool wasApplied) {
    if (!wasApplied) return ApplicationManager::Instance().Exit();
    UpdateContentFromOstrel(true);
    ShowSignInOptions();
  };
  SceneObjectExtensions::EnsureActive(&webServicePanel_->Owner());
  webServicePanel_->Show(onExit, true);
  webServicePanel_->SetError(error);
}

void StartUpManager::ShowSignInOptions() {
  const BootFilesManager* bootFiles = BootFilesManager::Instance;
  const bool isShareLink = bootFiles && bootFiles->StartAsShareLink();
  shareLinkPanel_->SetActive(isShareLink);
  signInPanel_->Owner().SetActive(!isShareLink);
  startOptionsPanel_->Owner().SetActive(!isShareLink);
  if (isShareLink) return;
  startOptionsPanel_->Show(this);
  signInPanel_->Show(IsPlatformEnabled());
  SceneObjectExtensions::EnsureActive(&signInPanel_->Owner());
}

void StartUpManager::UpdateContentFromOstrel(bool refreshSoftwareVersionManager) {
  const PreferenceManager& preferences = PreferenceManager::Instance();
  startButton_->SetInteractable(!preferences.IsSingleUserDisabled());
  ApplicationManager::Instance().SetIsHideSceneryBounds(preferences.IsHideSceneryBounds());
  if (const std::shared_ptr<WebClientManager> client = WebClientManager::Instance()) {
    StartRoutine(DownloadCompanyLogo());
    client->GetDefaultLayoutAsync();
  }
  if (IsPlatformEnabled()) {
    const engine::Ref<StartUpManager> self = this;
    const auto showMessage = [self] {
      if (self) self->ShowSoftwareCompatibilityMessageIfNeeded(SoftwareType::Ostrel);
    };
    if (refreshSoftwareVersionManager)
      SoftwareVersionManager::Instance().BeginRefresh(showMessage);
    else
      showMessage();
  }
  if (auto* panel = engine::World::Get().Find<FPSViewModel>(engine::Reach::InactiveToo)) panel->RefreshVisiblity();
}

void StartUpManager::ShowSoftwareCompatibilityMessageIfNeeded(SoftwareType software) {
  if (const std::optional<std::string> text = SoftwareVersionManager::Instance().TakeCompatibilityWarning(software))
    messagePanel_->ShowMessage("Version Mismatch", *text);
}

engine::Routine StartUpManager::DownloadCompanyLogo() {
  const std::shared_ptr<WebClientManager> client = WebClientManager::Instance();
  engine::Image picture = co_await client->GetCompanyLogoAsync();
  if (client != WebClientManager::Instance()) co_return;  // another platform was chosen meanwhile
  const std::shared_ptr<engine::Texture> logo =
      picture.IsEmpty() ? builtInLogo_ : std::make_shared<engine::Texture>("Company logo", std::move(picture));
  ApplicationManager::Instance().SetCompanyLogo(logo);
  ShowLogo(logo);
}

void StartUpManager::ShowLogo(const std::shared_ptr<engine::Texture>& logo) {
  logoDisplay_->SetSprite(engine::Sprite::Of(logo));
}

void StartUpManager::Start(bool isMultiUser) {
  if (isMultiUser)
    SetCurrentUIState(UIState::MultiUserLobby);
  else if (!sceneLoad_.IsRunning())
    sceneLoad_ = StartRoutine(MonitorVisualisationSceneLoad());
}

void StartUpManager::OnExit() {
  ApplicationManager::Instance().Exit();
}

void StartUpManager::SetCurrentUIState(UIState newState) {
  if (newState == UIState::MultiUserLobby) {
    const ServerSoftwareDataElement* server =
        SoftwareVersionManager::Instance().GetSoftwareDataByType(SoftwareType::Pelagon);
    if (!server || !VersionNumberData::Create(server->Version))
      return errorPanel_->ShowError("Collaboration Not Available",
                                    "Unable to find Collaboration Software, please check Ostrel installation");
  }
  startUpGroup_->SetActive(newState == UIState::StartUp);
  multiUserLobbyGroup_->SetActive(newState == UIState::MultiUserLobby);
  if (newState == UIState::MultiUserLobby) ShowSoftwareCompatibilityMessageIfNeeded(SoftwareType::Pelagon);
}

engine::Routine StartUpManager::MonitorVisualisationSceneLoad() {
  constexpr float kFadeSeconds = 0.2f;
  progressPanel_->ShowProgress("Starting Single User ...", nullptr, true);
  FadeView(kBlack, kFadeSeconds);
  co_await engine::Seconds(kFadeSeconds);
  const engine::SceneLoad load = engine::Scenes::LoadInBackground("Visualisation");
  engine::StartRoutine(FadeInAfter(load));
  co_await engine::Until([load] { return load.IsDone(); });  // unless it fails, this scene is gone by then
  progressPanel_->SetProgress(1);
  errorPanel_->ShowError("Single User", "The scene can't be loaded. The log tells why.");
}

}  // namespace brindlow
