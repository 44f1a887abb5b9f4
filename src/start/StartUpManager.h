#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/render/Image.h"
#include "shell/IErrorDisplay.h"
#include "shell/IProgressIndicator.h"
#include "start/SoftwareVersionManager.h"

namespace engine {
class Texture;
class UiImage;
class UiText;
}  // namespace engine

namespace brindlow {

class ButtonBehaviour;
class MessagePanelViewModel;
class SignInViewModel;
class StartOptionsViewModel;
class WebServiceViewModel;

// Runs the scene "StartUp": connects to the web platform, shows sign-in and the start options, and goes on to
// the user's work. Later visits keep the connection and the file cache.
class StartUpManager : public engine::Component {
  RECORD(StartUpManager);

 public:
  static constexpr int kOrder = -50;  // registers the file cache, which others of the scene take
  enum class UIState { StartUp, MultiUserLobby };

  void Start(bool isMultiUser);
  void OnExit();
  void SetCurrentUIState(UIState newState);
  // Refreshes what the start screen shows from the web platform.
  void UpdateContentFromOstrel(bool refreshSoftwareVersionManager);

  // When the platform is still starting up after a second try:
  void TryAgain();
  void ChooseWebService();

 protected:
  void OnWake() override;
  void OnStart() override;

 private:
  void PlaceUser();
  void Connect();
  engine::Routine StartOnValidate();
  engine::Task<bool> StartKioskOffline();
  void ShowWebServicePanel(const std::string& error);
  void ShowSignInOptions();
  void TellIfFilesCannotBeKept();
  void ShowSoftwareCompatibilityMessageIfNeeded(SoftwareType software);
  engine::Routine DownloadCompanyLogo(bool isNewPlatform);
  void ShowLogo(const std::shared_ptr<engine::Texture>& logo);
  engine::Routine MonitorVisualisationSceneLoad();
  engine::Routine OpenLobby();
  void ShowUIState(UIState newState);

  std::shared_ptr<engine::Texture> builtInLogo_;
  engine::Ref<engine::UiImage> logoDisplay_;
  engine::Ref<engine::SceneObject> startUpGroup_, multiUserLobbyGroup_, shareLinkPanel_;
  engine::Ref<engine::SceneObject> stillStartingPanel_;  // what to do while the platform isn't ready
  engine::Ref<MessagePanelViewModel> messagePanel_;
  engine::Ref<IErrorDisplay> errorPanel_;
  engine::Ref<IProgressIndicator> progressPanel_;
  engine::Ref<SignInViewModel> signInPanel_;
  engine::Ref<StartOptionsViewModel> startOptionsPanel_;
  engine::Ref<WebServiceViewModel> webServicePanel_;
  engine::Ref<ButtonBehaviour> startButton_;

  bool autoRetryOnStartupError_ = true;  // once, when the platform is still starting up
  float autoRetryDelayTime_ = 10;        // seconds
  engine::RoutineHandle sceneLoad_, lobbyCheck_;
};

}  // namespace brindlow
