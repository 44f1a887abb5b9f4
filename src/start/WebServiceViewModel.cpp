/*
 * Shows the choice of data source and carries it out. Show sets the toggles from the listed
 * addresses, the stored one and the server caches, and keeps the callback. Apply turns the toggles
 * into a choice: offline leads through a cache to WorkOffline, while the others give an address
 * whose client is checked in a routine. Only a valid connection replaces the client in use;
 * otherwise the panel stays open with an error. Both routines run under check_, which holds off a
 * second Apply, and both finish through Close, which tells the callback.
 */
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
  // This may be null; the methods that use it then act as if there were no caches.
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
  SetError("");
  ShowLayout(!ApplicationManager::Instance().PreDefinedURLs().empty());
  SetConnectionUIState();
  const std::shared_ptr<WebClientManager> client = WebClientManager::Instance();
  CheckLocalToggleAvailability();
  const bool hasContent = fileCache_ && !fileCache_->AllCachesWithContent().empty();
  localToggle_->Owner().GetBelow<engine::UiText>()->SetText(
      hasContent ? "None: work offline with what this computer has kept"
                 : "None: work offline. This computer has kept nothing yet.");
  // Offline is preselected when there is kept content but no enabled client. This comes after
  // ShowLayout and SetConnectionUIState because both can turn another toggle on.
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
  // Called directly, so that the row is shown or hidden, and filled if need be, even if the toggle
  // was already in this state.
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
  // The list is kept as well as tested: ApplyOffline later offers these same caches. Without a
  // file cache it is empty and the offline toggle can't be used.
  serverCaches_ = fileCache_ ? fileCache_->ServerCacheHandlers() : std::vector<Cache>();
  localToggle_->SetInteractable(!serverCaches_.empty());
}

void WebServiceViewModel::OnCustomWebToggle(bool isOn) {
  customURLField_->SetInteractable(isOn);
  // Gives the user a start for typing, but leaves text that is already there alone.
  if (isOn && customURLField_->Text().empty()) customURLField_->SetText("http://");
}

void WebServiceViewModel::OnConfigFileToggleChanged(bool isOn) {
  configFileRow_->Owner().SetActive(isOn);
  const std::vector<ConfigurationFileURL>& listed = ApplicationManager::Instance().PreDefinedURLs();
  // The first listed address is only a fallback. A row that already has an address keeps it when
  // the toggle is switched off and on.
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
  // A toggle that ShowLayout has hidden may still be on, so it counts only while its object is
  // active. With listed addresses, for example, a custom toggle left on is passed over in favour
  // of the configuration file.
  const auto isOn = [](engine::Toggle* toggle) { return toggle->IsOn() && toggle->Owner().IsActive(); };
  if (isOn(localToggle_)) return Choice::Offline;
  if (isOn(customToggle_)) return Choice::Custom;
  return isOn(configFileToggle_) ? Choice::ConfigFile : Choice::Default;
}

void WebServiceViewModel::Apply() {
  // The handle covers the connection check and the start of offline work, so pressing the button
  // again during either does nothing.
  if (check_.IsRunning()) return;
  const Choice choice = Chosen();
  if (choice == Choice::Offline) return ApplyOffline();

  std::string address = DefaultPlatform();
  if (choice == Choice::Custom) address = customURLField_->Text();
  if (choice == Choice::ConfigFile) address = configFileRow_->URL();
  std::shared_ptr<WebClientManager> client;
  // An address that can't be used shows up here as an exception, before any progress is shown or a
  // routine started. The wording differs because one address is typed and the other picked from a
  // list.
  try {
    client = WebClientManager::For(address);
  } catch (const std::exception&) {
    return SetError(choice == Choice::ConfigFile ? "Please choose a valid URL address."
                                                 : "Please enter a valid URL address.");
  }
  SetError("");
  progressPanel_->ShowProgress(
      "Connecting to Web Service...", [this] { GiveUpConnecting(); }, true);
  // The routine takes the address and client by value, since it goes on after the locals of Apply
  // are gone.
  check_ = StartRoutine(PerformOstrelUrlValidateCheck(choice, address, std::move(client)));
}

void WebServiceViewModel::ApplyOffline() {
  // A single cache leaves nothing to choose, so it is used at once. Otherwise the panel lists them
  // and calls the same method with the one selected.
  if (serverCaches_.size() == 1) return OnOfflineServerCacheSelected(serverCaches_.front());
  cacheSelectionPanel_->ShowCacheListing(
      serverCaches_,
      {.onSelected = [this](const Cache& cache) { OnOfflineServerCacheSelected(cache); }, .showBackingGraphic = true});
}

void WebServiceViewModel::OnOfflineServerCacheSelected(const Cache& cache) {
  cacheSelectionPanel_->CloseSelectionPanel();
  check_ = StartRoutine(BeginOfflineWorking(cache));
}

engine::Routine WebServiceViewModel::BeginOfflineWorking(Cache cache) {
  // Close waits until WorkOffline is done, so the callback hears of success only then. The cache
  // is held by value for that time.
  co_await WorkOffline(std::move(cache));
  Close(true);
}

void WebServiceViewModel::GiveUpConnecting() {
  ConnectionValidationManager::Instance().AbortValidateOstrel();  // the check then ends with the reason
}

// Until the connection stands, the client in use stays as it is: "Back" leads back to it.
engine::Routine WebServiceViewModel::PerformOstrelUrlValidateCheck(Choice choice, std::string address,
                                                                   std::shared_ptr<WebClientManager> client) {
  // Remembered so that a check that doesn't succeed leaves this client enabled or disabled as it
  // was found.
  const bool wasEnabled = client->IsEnabled();
  const ConnectionState state = co_await CheckConnection(client, 0, autoRetryOnStartupError_, autoRetryDelayTime_);
  // WebClientManager::Use is reached only from here, after a valid result. The lines below handle
  // a failure, which has its own error text, and a platform that isn't ready yet.
  if (state == ConnectionState::Valid) co_return co_await TakeConnection(choice, address, client);
  client->SetEnabled(wasEnabled);
  SetError(state == ConnectionState::Failed
               ? ConnectionValidationManager::Instance().Error()
               : "The web service is still starting up. Please try again in a few minutes.");
  // Ends the progress display on this path too; the panel stays open so that the user can read the
  // error and try again.
  progressPanel_->SetProgress(1);
}

engine::Task<> WebServiceViewModel::TakeConnection(Choice choice, std::string address,
                                                   std::shared_ptr<WebClientManager> client) {
  // The new client must be in use before the steps below, which look up the caches again and fetch
  // preferences from the service just chosen.
  WebClientManager::Use(client);
  CheckLocalToggleAvailability();
  progressPanel_->ShowProgress("Requesting Client Preferences...", nullptr, true);
  co_await RefreshPreferences();
  // Only typed addresses are remembered, and only once a connection has been made, so mistyped
  // ones don't turn up among the suggestions.
  if (choice == Choice::Custom) customURLs_.Add(address);
  if (choice == Choice::Default)
    ApplicationManager::Instance().UseDefaultWebService();
  else
    ApplicationManager::Instance().UseCustomWebService(address);
  progressPanel_->SetProgress(1);
  Close(true);
  // Comes last: by now the preferences are refreshed, the chosen service is set and the callback
  // has run.
  ApplicationManager::Instance().NotifyOstrelConnectionChanged();
}

void WebServiceViewModel::Exit() {
  Close(false);
}

void WebServiceViewModel::Close(bool wasApplied) {
  Owner().SetActive(false);
  // Runs a copy, because the callback may call Show again, which replaces callback_ while the
  // function is still running. The panel is hidden first, so such a call can open it again.
  if (const Callback callback = callback_) callback(wasApplied);
}

}  // namespace brindlow
