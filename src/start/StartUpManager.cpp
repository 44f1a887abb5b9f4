/*
 * Brings the application from its launch to either the single-user scene or the multi-user lobby.
 * Without a web client, OnStart goes through Connect and StartOnValidate, which end in the sign-in
 * options, a kiosk working offline, or a panel for trying again or choosing another service. With
 * a client in place it shows the options at once. Long steps run as routines, and sceneLoad_ and
 * lobbyCheck_ keep a scene load or a lobby check from being started twice.
 */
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
#include "shell/DataFolders.h"
#include "shell/Managers.h"
#include "shell/SceneObjectExtensions.h"
#include "start/BootFilesManager.h"
#include "start/ConnectionCheck.h"
#include "start/DefaultPlatform.h"
#include "start/PanoramaKioskManager.h"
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

// Where files can't be kept, models still open: their files then last until the program ends.
std::shared_ptr<FileCacheManager> MakeFileCache() {
  // An exception from the cache's constructor is what leads on to the temporary folder below. If
  // that can't be made either, the error goes to the caller.
  try {
    return std::make_shared<TutorialSupportedCacheManager>(ApplicationManager::CommonXRFolderPath());
  } catch (const std::exception& error) {
    Log::Error("[Start] Files can't be kept: {}", error.what());
  }
  std::string folder = std::filesystem::temp_directory_path() / "brindlow-xr-XXXXXX";
  // mkdtemp replaces the six X in the string itself, so `folder` holds the real name from here on,
  // and the lambda below copies that name.
  if (!mkdtemp(folder.data())) throw std::system_error(errno, std::generic_category(), folder);
  ApplicationManager::Instance().Exiting.Add(nullptr, [folder] {
    // The overload with an error code is used so that a failed removal doesn't throw while the
    // program is exiting.
    std::error_code ignored;
    std::filesystem::remove_all(folder, ignored);
  });
  return std::make_shared<TutorialSupportedCacheManager>(folder);
}

// A routine of no component: loading the scene destroys the one that asked for it.
engine::Routine FadeInAfter(engine::SceneLoad load) {
  co_await engine::Until([load] { return load.IsDone(); });
  FadeView(kClear, 2);
}

}  // namespace

void StartUpManager::OnWake() {
  if (engine::Camera* camera = engine::Camera::Main()) camera->SetBackground(engine::CameraBackground::Sky);
  if (MinimapManager* minimap = MinimapManager::Instance) minimap->SetMinimapAvailability(false);
  // A cache that is already registered is kept, so a second wake neither replaces it nor makes
  // another temporary folder.
  if (!Managers::Has<FileCacheManager>()) Managers::Add<FileCacheManager>(MakeFileCache());
}

void StartUpManager::OnStart() {
  const ApplicationManager& hub = ApplicationManager::Instance();
  if (SceneColoursManager* colours = SceneColoursManager::Instance) colours->Initialise();
  FadeView(kClear, 2);
  PlaceUser();
  if (hub.CompanyLogo()) ShowLogo(hub.CompanyLogo());
  // A client that exists already needs no new connection check. The false also spares fetching the
  // software list again and keeps the present logo if none arrives.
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

// The server of a share link goes before a custom address, and that before the default. With both
// a link and a custom address, the link's server is used.
void StartUpManager::Connect() {
  const BootFilesManager* bootFiles = BootFilesManager::Instance;
  std::string address = ApplicationManager::Instance().CustomUrl();
  if (bootFiles && bootFiles->StartAsShareLink()) address = bootFiles->SessionData()->Server;
  if (address.empty()) address = DefaultPlatform();
  try {
    WebClientManager::Create(address);
  } catch (const std::exception& error) {
    Log::Error("[Start] {}", error.what());
    // The client could not be created, so there is nothing to validate; the user has to choose
    // another address or leave.
    ShowWebServicePanel("\"" + address + "\" is not the address of a web service. Please choose another one.");
    return;
  }
  StartRoutine(StartOnValidate());
}

engine::Routine StartUpManager::StartOnValidate() {
  stillStartingPanel_->SetActive(false);
  // Giving up aborts the validation, on which the wait below then ends with a state other than
  // Valid.
  const auto giveUp = [] { ConnectionValidationManager::Instance().AbortValidateOstrel(); };
  progressPanel_->ShowProgress("Starting Up...", giveUp, true);
  const std::shared_ptr<WebClientManager> client = WebClientManager::Instance();
  const ConnectionState state =
      co_await CheckConnection(client, kSecondsBetweenLooks, autoRetryOnStartupError_, autoRetryDelayTime_);
  // The client is kept but disabled before the offline way or one of the panels is tried.
  if (state != ConnectionState::Valid) client->SetEnabled(false);
  if (state == ConnectionState::Valid) {
    progressPanel_->ShowProgress("Requesting Client Preferences...", nullptr, true);  // there is nothing to give up now
    // Has to finish before UpdateContentFromOstrel, which reads the preferences for the start
    // button and the scenery bounds.
    co_await RefreshPreferences();
    UpdateContentFromOstrel(true);
    ShowSignInOptions();
  } else if (!co_await StartKioskOffline()) {
    if (state == ConnectionState::StartingUp)
      SceneObjectExtensions::EnsureActive(stillStartingPanel_);
    else
      ShowWebServicePanel(ConnectionValidationManager::Instance().Error());
  }
  // Reached by each branch above, so the progress ends and the connection change is announced
  // after a failure too.
  progressPanel_->SetProgress(1);
  ApplicationManager::Instance().NotifyOstrelConnectionChanged();
}

// Nobody is there to choose: a kiosk goes on by itself if its panorama is on this computer.
engine::Task<bool> StartUpManager::StartKioskOffline() {
  const std::shared_ptr<FileCacheManager> cache = Managers::Get<FileCacheManager>();
  const std::string file = PanoramaKioskManager::Instance ? PanoramaKioskManager::Instance->PanoramaKioskFile() : "";
  // False here or below sends the caller on to its panels. The file must be in the cache of some
  // server, and that server's cache is then the one to work offline with.
  if (!cache || !ApplicationManager::Instance().IsInPanoramicKioskMode()) co_return false;
  const std::shared_ptr<ServerCacheHandler> keeper = cache->FindServerCacheWith(file);
  if (!keeper) co_return false;
  co_await WorkOffline(keeper);
  ShowSignInOptions();
  co_return true;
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
    // Leaving this panel without a choice ends the program, as there is no usable platform to
    // return to. The start screen opens the same panel with an exit action of its own, which
    // doesn't do so.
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
  // The share-link panel and the ordinary pair exclude each other: both sides are set each time,
  // so a repeated call also hides what an earlier one showed.
  shareLinkPanel_->SetActive(isShareLink);
  signInPanel_->Owner().SetActive(!isShareLink);
  startOptionsPanel_->Owner().SetActive(!isShareLink);
  if (isShareLink) return;
  startOptionsPanel_->Show(this);
  signInPanel_->Show(IsPlatformEnabled());
  SceneObjectExtensions::EnsureActive(&signInPanel_->Owner());
  TellIfFilesCannotBeKept();
}

void StartUpManager::TellIfFilesCannotBeKept() {
  static bool hasTold = false;  // once a run
  // exchange sets the flag and returns its former value, so only the first call gets past. Being
  // static, the flag outlasts this object, and a return to the start screen doesn't repeat the
  // message.
  if (std::exchange(hasTold, true)) return;
  for (const std::filesystem::path& folder : {ApplicationManager::CommonXRFolderPath(), PersistentDataFolder()})
    if (const std::string fault = FaultOfFolder(folder); !fault.empty())
      return errorPanel_->ShowError(
          "Files can't be kept",
          fmt::format("Nothing can be written to\n{}\n({}). What the program keeps there is lost at its end. "
                      "Please see to that folder, and start again.",
                      folder.string(), fault));
}

// The flag says that the platform is new or newly connected. It decides whether the software list
// is fetched before the version check, and whether a missing logo brings back the built-in one.
void StartUpManager::UpdateContentFromOstrel(bool refreshSoftwareVersionManager) {
  const PreferenceManager& preferences = PreferenceManager::Instance();
  startButton_->SetInteractable(!preferences.IsSingleUserDisabled());
  ApplicationManager::Instance().SetIsHideSceneryBounds(preferences.IsHideSceneryBounds());
  if (const std::shared_ptr<WebClientManager> client = WebClientManager::Instance()) {
    StartRoutine(DownloadCompanyLogo(refreshSoftwareVersionManager));
    client->GetDefaultLayoutAsync();
  }
  if (IsPlatformEnabled()) {
    // The refresh can finish after the scene has been replaced, so the action holds a Ref and
    // tests it instead of capturing `this`.
    const engine::Ref<StartUpManager> self = this;
    const auto showMessage = [self] {
      if (self) self->ShowSoftwareCompatibilityMessageIfNeeded(SoftwareType::Ostrel);
    };
    // With a refresh the check waits for the new list; without one it uses the list already held.
    if (refreshSoftwareVersionManager)
      SoftwareVersionManager::Instance().BeginRefresh(showMessage);
    else
      showMessage();
  }
  // The panel may be switched off at the moment, so the search includes inactive objects.
  if (auto* panel = engine::World::Get().Find<FPSViewModel>(engine::Reach::InactiveToo)) panel->RefreshVisiblity();
}

// May be called freely: once a warning has been taken, nothing more appears until the next
// refresh.
void StartUpManager::ShowSoftwareCompatibilityMessageIfNeeded(SoftwareType software) {
  if (const std::optional<std::string> text = SoftwareVersionManager::Instance().TakeCompatibilityWarning(software))
    messagePanel_->ShowMessage("Version Mismatch", *text);
}

engine::Routine StartUpManager::DownloadCompanyLogo(bool isNewPlatform) {
  const std::shared_ptr<WebClientManager> client = WebClientManager::Instance();
  engine::Image picture = co_await client->GetCompanyLogoAsync();
  if (client != WebClientManager::Instance()) co_return;  // another platform was chosen meanwhile
  if (picture.IsEmpty() && !isNewPlatform) co_return;     // the request may have failed
  // A new platform without a logo gets the built-in one, so that the logo of the former platform
  // doesn't stay.
  const std::shared_ptr<engine::Texture> logo =
      picture.IsEmpty() ? builtInLogo_ : std::make_shared<engine::Texture>("Company logo", std::move(picture));
  // Kept in the application manager too, from where OnStart shows it at once when the start scene
  // is opened again.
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

// The start screen appears at once, but the lobby only after OpenLobby has found the server. Until
// then the groups stay as they are.
void StartUpManager::SetCurrentUIState(UIState newState) {
  if (newState == UIState::StartUp) return ShowUIState(newState);
  if (!lobbyCheck_.IsRunning()) lobbyCheck_ = StartRoutine(OpenLobby());
}

// Asks for the collaboration server again if it isn't known: the request at the start may have failed.
engine::Routine StartUpManager::OpenLobby() {
  SoftwareVersionManager& versions = SoftwareVersionManager::Instance();
  // Known means listed with a version that can be read. An entry whose version can't be parsed
  // leads to a new request as well.
  const auto isKnown = [&] {
    const ServerSoftwareDataElement* server = versions.GetSoftwareDataByType(SoftwareType::Pelagon);
    return server && VersionNumberData::Create(server->Version);
  };
  if (!isKnown()) {
    progressPanel_->ShowProgress("Looking for the collaboration server...", nullptr, true);
    // If a refresh is already running, this call is ignored together with its action. Waiting for
    // IsProcessing instead of passing an action therefore covers both cases.
    versions.BeginRefresh(nullptr);
    co_await engine::Until([&] { return !versions.IsProcessing(); });
    progressPanel_->SetProgress(1);
  }
  // Tested again, since the refresh may have failed or brought a list without the server. In that
  // case the lobby stays closed and the error is shown.
  if (isKnown()) co_return ShowUIState(UIState::MultiUserLobby);
  errorPanel_->ShowError("Collaboration Not Available",
                         versions.Error().empty()
                             ? "Unable to find Collaboration Software, please check Ostrel installation"
                             : versions.Error());
}

void StartUpManager::ShowUIState(UIState newState) {
  startUpGroup_->SetActive(newState == UIState::StartUp);
  multiUserLobbyGroup_->SetActive(newState == UIState::MultiUserLobby);
  // Done here because OpenLobby has made sure by now that the server's version is known.
  if (newState == UIState::MultiUserLobby) ShowSoftwareCompatibilityMessageIfNeeded(SoftwareType::Pelagon);
}

engine::Routine StartUpManager::MonitorVisualisationSceneLoad() {
  constexpr float kFadeSeconds = 0.2f;
  progressPanel_->ShowProgress("Starting Single User ...", nullptr, true);
  FadeView(kBlack, kFadeSeconds);
  // The load begins only after the fade has had its time, so the change of scenes happens behind
  // black.
  co_await engine::Seconds(kFadeSeconds);
  const engine::SceneLoad load = engine::Scenes::LoadInBackground("Visualisation");
  // Started before the wait, because the lines after it run only if the load fails. The fade-in
  // waits just for the end of the load, so it also clears the black in front of the error message.
  engine::StartRoutine(FadeInAfter(load));
  co_await engine::Until([load] { return load.IsDone(); });  // unless it fails, this scene is gone by then
  progressPanel_->SetProgress(1);
  errorPanel_->ShowError("Single User", "The scene can't be loaded. The log tells why.");
}

}  // namespace brindlow
