#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "shell/IProgressIndicator.h"
#include "start/RememberedTexts.h"

namespace engine {
class InputField;
class Toggle;
class UiText;
}  // namespace engine

namespace brindlow {

class CacheSelectionPanel;
class ConfigURLListingRow;
class ConfigURLSelectionPanel;
class FileCacheManager;
class ServerCacheHandler;
class WebClientManager;
struct ConfigurationFileURL;

// Where the application gets its data: the default web platform, one by its address, one of those in the
// configuration file, or offline from a server cache.
class WebServiceViewModel : public engine::Component {
  RECORD(WebServiceViewModel);

 public:
  static constexpr std::string_view CUSTOM_URLS = "CustomURLs";
  using Callback = std::function<void(bool wasApplied)>;

  // With an exit button, or a back button in its place; both give false. Whoever opens it because a check has failed
  // then gives the error.
  void Show(Callback callback, bool hasExitButton);
  void SetError(const std::string& error);

  // The controls:
  void Apply();
  void Exit();
  void OnCustomWebToggle(bool isOn);
  void OnConfigFileToggleChanged(bool isOn);
  void OpenConfigURLSelectionPanel();
  void CloseConfigURLSelectionPanel();

 protected:
  void OnWake() override;

 private:
  using Cache = std::shared_ptr<ServerCacheHandler>;
  enum class Choice { Offline, Default, Custom, ConfigFile };
  Choice Chosen() const;
  void ShowLayout(bool hasListedAddresses);
  void SetConnectionUIState();
  void CheckLocalToggleAvailability();
  void ConfigFileURLSelected(const ConfigurationFileURL& url);
  void ApplyOffline();
  void OnOfflineServerCacheSelected(const Cache& cache);
  engine::Routine PerformOstrelUrlValidateCheck(Choice choice, std::string address,
                                                std::shared_ptr<WebClientManager> client);
  engine::Task<> TakeConnection(Choice choice, std::string address, std::shared_ptr<WebClientManager> client);
  void GiveUpConnecting();
  engine::Routine BeginOfflineWorking(Cache cache);
  void Close(bool wasApplied);

  engine::Ref<engine::UiText> errorLabel_;
  engine::Ref<engine::Toggle> localToggle_, defaultToggle_, customToggle_, configFileToggle_;
  engine::Ref<engine::InputField> customURLField_;
  engine::Ref<ConfigURLListingRow> configFileRow_;
  engine::Ref<ConfigURLSelectionPanel> configURLSelectionPanel_;
  engine::Ref<engine::SceneObject> exitButton_, backButton_, ignoreProxyIndicator_;
  engine::Ref<IProgressIndicator> progressPanel_;
  engine::Ref<CacheSelectionPanel> cacheSelectionPanel_;
  bool autoRetryOnStartupError_ = true;  // once, when the platform is still starting up
  float autoRetryDelayTime_ = 10;        // seconds

  std::shared_ptr<FileCacheManager> fileCache_;
  std::vector<Cache> serverCaches_;
  RememberedTexts customURLs_{CUSTOM_URLS};
  Callback callback_;
  engine::RoutineHandle check_;
};

}  // namespace brindlow
