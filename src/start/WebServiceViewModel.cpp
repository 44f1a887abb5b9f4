#include "start/WebServiceViewModel.h"

#include "engine/data/Fields.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiText.h"
#include "shell/ApplicationManager.h"
#include "shell/Managers.h"
#include "start/cache/CacheSelectionPanel.h"
#include "start/ConfigURLSelectionPanel.h"
#include "start/ConnectionCheck.h"
#include "start/DefaultPlatform.h"
#include "web/cache/FileCacheManager.h"
#include "web/ConnectionValidationManager.h"
#include "web/WebClientManager.h"

namespace brindlow {

COMPONENT(WebServiceViewModel, FIELD(errorLabel_).Required(), FIELD(localToggle_).Required(),
          FIELD(defaultToggle_).Required(), FIELD(customToggle_).Required(), FIELD(configFileToggle_).Required(),
          FIELD(customURLField_).Required(), FIELD(configFileRow_).Required(),
          FIELD(configURLSelectionPanel_).Required(), FIELD(exitButton_).Required(), FIELD(backButton_).Required(),
          FIELD(ignoreProxyIndicator_).Required(), FIELD(progressPanel_).Required(),
          FIELD(cacheSelectionPanel_).Required(), FIELD(autoRetryOnStartupError_), FIELD(autoRetryDelayTime_),
          METHOD(Apply), METHOD(Exit), METHOD(OnCustomWebToggle), METHOD(OnConfigFileToggleChanged),
          METHOD(OpenConfigURLSelectionPanel), METHOD(CloseConfigURLSelectionPanel))

void WebServiceViewModel::OnWake() {
  fileCache_ = Managers::Get<FileCacheManager>();
  customURLs_.Load();
  customURLs_.SuggestFor(*customURLField_, this);
  configURLSelectionPanel_->ConfigURLSelected.Add(this, &WebServiceViewModel::ConfigFileURLSelected);
}

void WebServiceViewModel::Show(Callback callback, bool hasExitButton) {
  Owner().SetActive(true);
  callback_ = std::move(callback);
  exitButton_->SetActive(hasExitButton);
  backButton_->SetActive(!hasExitButton);
  SetError(ConnectionValidationManager::Instance().Error());
  ShowLayout(!ApplicationManager::Instance().PreDefinedURLs().empty());
  SetConnectionUIState();
  const std::shared_ptr<WebClientManager> client = WebClientManager::Instance();
  CheckLocalToggleAvailability();
  const bool hasContent = fileCache_ && !fileCache_->AllCachesWithContent().empty();
  localToggle_->Owner().GetBelow<engine::UiText>()->SetText(
      hasContent ? "None: work offline with what this computer has kept"
                 : "None: work offline. This computer has kept nothing yet.");
  if (hasContent && !(client && client->IsEnabled())) localToggle_->SetOn(true);
  ignoreProxyIndicator_->SetActive(ApplicationManager::Instance().UseNullProxy());
}

void WebServiceViewModel::SetError(const std::string& error) {
  errorLabel_->SetText(error);
  errorLabel_->Owner().SetActive(!error.empty());
}

void WebServiceViewModel::ShowLayout(bool hasListedAddresses) {
  defaultToggle_->Owner().SetActive(!hasListedAddresses);
  customToggle_->Owner().SetActive(!hasListedAddresses);
  customURLField_->Owner().SetActive(!hasListedAddresses);
  configFileToggle_->Owner().SetActive(hasListedAddresses);
  (hasListedAddresses ? configFileToggle_ : customToggle_)->SetOn(true);
  OnConfigFileToggleChanged(hasListedAddresses);
}

void WebServiceViewModel::SetConnectionUIState() {
  const ApplicationManager& hub = ApplicationManager::Instance();
  const std::string& stored = hub.CustomUrl();
  if (hub.PreDefinedURLs().empty()) {
    (stored.empty() ? defaultToggle_ : customToggle_)->SetOn(true);
    if (!stored.empty()) customURLField_->SetText(stored);
    OnCustomWebToggle(customToggle_->IsOn());
    return;
  }
  for (const ConfigurationFileURL& url : hub.PreDefinedURLs()) {
    if (stored.empty() || url.Name != stored) continue;
    configFileRow_->SetText(url);
    return;
  }
}

void WebServiceViewModel::CheckLocalToggleAvailability() {
  serverCaches_ = fileCache_ ? fileCache_->ServerCacheHandlers() : std::vector<Cache>();
  localToggle_->SetInteractable(!serverCaches_.empty());
}

void WebServiceViewModel::OnCustomWebToggle(bool isOn) {
  customURLField_->SetInteractable(isOn);
  if (isOn && customURLField_->Text().empty()) customURLField_->SetText("http://");
}

void WebServiceViewModel::OnConfigFileToggleChanged(bool isOn) {
  configFileRow_->Owner().SetActive(isOn);
  const std::vector<ConfigurationFileURL>& listed = ApplicationManager::Instance().PreDefinedURLs();
  if (isOn && !configFileRow_->HasLinkedContent() && !listed.empty()) configFileRow_->SetText(listed.front());
}

void WebServiceViewModel::OpenConfigURLSelectionPanel() {
  configURLSelectionPanel_->Owner().SetActive(true);
}

void WebServiceViewModel::CloseConfigURLSelectionPanel() {
  configURLSelectionPanel_->Owner().SetActive(false);
}

void WebServiceViewModel::ConfigFileURLSelected(const ConfigurationFileURL& url) {
  CloseConfigURLSelectionPanel();
  configFileRow_->SetText(url);
}

WebServiceViewModel::Choice WebServiceViewModel::Chosen() const {
  const auto isOn = [](engine::Toggle* toggle) { return toggle->IsOn() && toggle->Owner().IsActive(); };
  if (isOn(localToggle_)) return Choice::Offline;
  if (isOn(customToggle_)) return Choice::Custom;
  return isOn(configFileToggle_) ? Choice::ConfigFile : Choice::Default;
}

void WebServiceViewModel::Apply() {
  if (check_.IsRunning()) return;
  const Choice choice = Chosen();
  if (choice == Choice::Offline) return ApplyOffline();

  std::string address = DefaultPlatform();
  if (choice == Choice::Custom) address = customURLField_->Text();
  if (choice == Choice::ConfigFile) address = configFileRow_->URL();
  try {
    WebClientManager::Create(address);
  } catch (const std::exception&) {
    return SetError(choice == Choice::ConfigFile ? "Please choose a valid URL address."
                                                 : "Please enter a valid URL address.");
  }
  WebClientManager::Instance()->SetEnabled(true);
  SetError("");
  progressPanel_->ShowProgress("Connecting to Web Service...", nullptr, true);
  check_ = StartRoutine(PerformOstrelUrlValidateCheck(choice, address));
}

void WebServiceViewModel::ApplyOffline() {
  if (serverCaches_.size() == 1) return OnOfflineServerCacheSelected(serverCaches_.front());
  cacheSelectionPanel_->ShowCacheListing(
      serverCaches_,
      {.onSelected = [this](const Cache& cache) { OnOfflineServerCacheSelected(cache); }, .showBackingGraphic = true});
}

void WebServiceViewModel::OnOfflineServerCacheSelected(const Cache& cache) {
  fileCache_->ChangeServerCache(cache);
  cacheSelectionPanel_->CloseSelectionPanel();
  if (!WebClientManager::Instance()) WebClientManager::Create(DefaultPlatform());
  WebClientManager::Instance()->SetEnabled(false);
  ConnectionValidationManager::Instance().SetIsWorkingOffline(true);
  Close(true);
  ApplicationManager::Instance().NotifyOstrelConnectionChanged();
}

engine::Routine WebServiceViewModel::PerformOstrelUrlValidateCheck(Choice choice, std::string address) {
  const ConnectionState state = co_await CheckConnection(0, autoRetryOnStartupError_, autoRetryDelayTime_);
  if (state == ConnectionState::Valid) {
    co_await TakeConnection(choice, address);
  } else {
    SetError(state == ConnectionState::Failed
                 ? ConnectionValidationManager::Instance().Error()
                 : "The web service is still starting up. Please try again in a few minutes.");
    progressPanel_->SetProgress(1);
  }
  ApplicationManager::Instance().NotifyOstrelConnectionChanged();
}

engine::Task<> WebServiceViewModel::TakeConnection(Choice choice, std::string address) {
  CheckLocalToggleAvailability();
  progressPanel_->ShowProgress("Requesting Client Preferences...", nullptr, true);
  co_await RefreshPreferences();
  if (choice == Choice::Custom) customURLs_.Add(address);
  if (choice == Choice::Default)
    ApplicationManager::Instance().UseDefaultWebService();
  else
    ApplicationManager::Instance().UseCustomWebService(address);
  ConnectionValidationManager::Instance().SetIsWorkingOffline(false);
  progressPanel_->SetProgress(1);
  Close(true);
}

void WebServiceViewModel::Exit() {
  Close(false);
}

void WebServiceViewModel::Close(bool wasApplied) {
  Owner().SetActive(false);
  if (const Callback callback = callback_) callback(wasApplied);
}

}  // namespace brindlow
