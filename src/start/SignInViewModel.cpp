/*
 * Drives a sign-in form: it checks the two fields, signs in through the current web client, and
 * switches between a signed-in and a signed-out display. SignIn hands the texts to MonitorSignIn,
 * which waits for the answer and passes it on to the panels and to SignInStatusChanged. A
 * remembered password is looked up in a background job and filled in only if server and name are
 * still the same afterwards. filledServer_ records which server that password is for, and running_
 * keeps two sign-ins from overlapping.
 */
#include "start/SignInViewModel.h"

#include "engine/core/Tasks.h"
#include "engine/data/Fields.h"
#include "engine/data/Preferences.h"
#include "engine/data/Text.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiText.h"
#include "shell/ApplicationManager.h"
#include "start/BootFilesManager.h"
#include "start/PasswordStore.h"
#include "start/SignInPrompt.h"
#include "ui/feedback/ButtonBehaviour.h"
#include "ui/keyboard/KeyboardViewModel.h"
#include "web/IsPlatformEnabled.h"
#include "web/RefusalText.h"
#include "web/WebClientManager.h"

namespace brindlow {

using engine::Preferences;

COMPONENT(SignInViewModel, FIELD(progressPanel_).Required(), FIELD(errorPanel_).Required(),
          FIELD(userNameField_).Required(), FIELD(passwordField_).Required(), FIELD(rememberMeToggle_).Required(),
          FIELD(signInButton_).Required(), FIELD(signOutButton_), FIELD(passwordNotKeptNote_),
          FIELD(disableAllOverlay_), FIELD(signInGroup_), FIELD(signOutGroup_), FIELD(headerLabel_),
          FIELD(connectedAsLabel_), FIELD(isShareLinkPanel_), FIELD(lobby_), FIELD(shareLinkServerLabel_),
          FIELD(shareLinkSessionLabel_), METHOD(SignIn), METHOD(SignOut))

namespace {

// With these limits a name of 3 characters keeps the button off whatever the password is; 4
// characters and a password of 2 turn it on.
constexpr int kShortestUserName = 4, kShortestPassword = 2;

std::string Server() {
  const std::shared_ptr<WebClientManager> client = WebClientManager::Instance();
  return client ? client->WebURL() : "";
}

}  // namespace

// The saved name goes into the field before the Changed handlers of the fields are attached, so it
// is ShowState further down that first sets the button.
void SignInViewModel::OnStart() {
  userNames_.Load();
  userNames_.SuggestFor(*userNameField_, this);
  Preferences& preferences = Preferences::Instance();
  preferences.Delete(PASSWORD);  // earlier versions stored it there in plain text
  const std::string userName = preferences.GetText(USER);
  userNameField_->SetText(userName);
  // The new value is ignored here because the routine reads the toggle itself, both before and
  // after its wait.
  rememberMeToggle_->Changed.Add(this, [this](bool) { StartRoutine(ShowWhetherPasswordIsKept()); });
  // A saved name doubles as the record that the user wants to be remembered: RememberUser deletes
  // it when the toggle is off.
  rememberMeToggle_->SetOn(!userName.empty());

  userNameField_->Changed.Add(this, [this](const std::string&) { CheckIfValid(); });
  passwordField_->Changed.Add(this, [this](const std::string&) { CheckIfValid(); });
  userNameField_->Submitted.Add(this, [this] { passwordField_->BeginEdit(); });
  // Submitting the field doesn't go through the button, so its condition has to be tested here
  // again.
  passwordField_->Submitted.Add(this, [this] {
    if (IsValid()) SignIn();
  });
  const BootFilesManager* bootFiles = BootFilesManager::Instance;
  if (isShareLinkPanel_ && bootFiles && bootFiles->StartAsShareLink()) {
    shareLinkServerLabel_->SetText(bootFiles->SessionData()->Server);
    shareLinkSessionLabel_->SetText(bootFiles->SessionData()->Name);
  }
  ShowState();
  // The event belongs to the web client manager, not to this form, so the display also follows a
  // change that began elsewhere.
  WebClientManager::SignInChanged.Add(this, [this] {
    ShowState();
    SignInStatusChanged(IsSignedIn());
  });
  StartRoutine(FillRememberedPassword());
}

void SignInViewModel::OnEnable() {
  SignInPrompt::CloseUnlessAwaited();
}

// Only for the server that it was stored for: it is neither shown for nor sent to another one.
engine::Routine SignInViewModel::FillRememberedPassword() {
  // Both are copied before the wait, to be compared with the current values after it.
  const std::string server = Server(), userName = userNameField_->Text();
  // Already filled for this server: a further call must not touch what the user may have edited
  // since.
  if (server == filledServer_) co_return;
  // A password filled in for another server is removed before the lookup. One that the user typed
  // while nothing was filled in stays.
  if (!filledServer_.empty()) passwordField_->SetText("");
  filledServer_.clear();
  if (userName.empty()) co_return;

  auto find = [store = PasswordStore::Instance(), server, userName] { return store->Find(server, userName); };
  const std::string password = co_await engine::StartJob(find);
  // During the wait the user may have chosen another platform, changed the name or begun to type a
  // password. Even one typed character makes the stored password unwanted.
  const bool isWanted = Server() == server && userNameField_->Text() == userName && passwordField_->Text().empty();
  if (password.empty() || !isWanted) co_return;
  // Recorded only when a password was found, so after a fruitless lookup the next call tries
  // again.
  filledServer_ = server;
  passwordField_->SetText(password);
}

// The note stays hidden until the store has answered. The toggle is read again after the wait,
// since it may have been switched off meanwhile.
engine::Routine SignInViewModel::ShowWhetherPasswordIsKept() {
  if (!passwordNotKeptNote_) co_return;
  passwordNotKeptNote_->SetActive(false);
  if (!rememberMeToggle_->IsOn()) co_return;
  const bool isKept = co_await engine::StartJob([store = PasswordStore::Instance()] { return store->IsAvailable(); });
  passwordNotKeptNote_->SetActive(rememberMeToggle_->IsOn() && !isKept);
}

bool SignInViewModel::IsValid() const {
  return engine::CharacterCount(userNameField_->Text()) >= kShortestUserName &&
         engine::CharacterCount(passwordField_->Text()) >= kShortestPassword;
}

void SignInViewModel::CheckIfValid() {
  signInButton_->SetInteractable(IsValid());
}

void SignInViewModel::ShowState() {
  CheckIfValid();
  // The share-link panel gets no further: the labels and groups below are optional fields, and are
  // used without a check.
  if (isShareLinkPanel_) return;
  const bool isSignedIn = IsSignedIn();
  headerLabel_->SetText(isSignedIn ? "Signed In" : "Sign In");
  signInGroup_->SetActive(!isSignedIn);
  signOutGroup_->SetActive(isSignedIn);
  if (isSignedIn) connectedAsLabel_->SetText(WebClientManager::Instance()->SignedInUserName());
}

void SignInViewModel::Show(bool canSignIn) {
  Owner().SetActive(true);
  UpdateState(canSignIn);
}

void SignInViewModel::UpdateState(bool canSignIn) {
  if (disableAllOverlay_) disableAllOverlay_->SetActive(!canSignIn);
  ShowState();
  // Show has switched the object on by now, but it can still be inactive through a parent; then
  // the lookup is left out.
  if (Owner().IsActiveInHierarchy()) StartRoutine(FillRememberedPassword());
}

void SignInViewModel::SignIn() {
  if (running_.IsRunning()) return;
  if (KeyboardViewModel* keyboard = ApplicationManager::Instance().KeyboardVM(); keyboard && keyboard->IsShowing())
    keyboard->Close();
  const std::string userName = userNameField_->Text();
  const bool isRemembered = rememberMeToggle_->IsOn();
  // The name is saved before the outcome is known, so it survives a failed attempt. The password
  // waits for success in MonitorSignIn.
  RememberUser(userName, isRemembered);
  progressPanel_->SetProgress(0);
  progressPanel_->ShowProgress("Signing in...", nullptr, true);
  running_ = StartRoutine(MonitorSignIn(userName, passwordField_->Text(), isRemembered));
}

void SignInViewModel::RememberUser(const std::string& userName, bool isRemembered) {
  Preferences& preferences = Preferences::Instance();
  if (isRemembered) {
    preferences.SetText(USER, userName);
    userNames_.Add(userName);
  } else {
    preferences.Delete(USER);
    // The server is read here, when the job is made, so a later change of platform can't redirect
    // the deletion. Passwords for other servers are kept.
    engine::StartJob([store = PasswordStore::Instance(), server = Server()] { store->Forget(server); });
  }
}

// The texts are taken by value because the routine goes on after its caller has returned;
// references to the caller's strings would then dangle.
engine::Routine SignInViewModel::MonitorSignIn(std::string userName, std::string password, bool isRemembered) {
  const std::shared_ptr<WebClientManager> client = WebClientManager::Instance();
  std::string error;
  try {
    // A refusal can arrive as a returned text or as an exception. Both end up in `error`, and an
    // empty one means success.
    error = co_await client->SignInAsync(userName, password);
  } catch (const std::exception& failure) {
    error = RefusalText(failure);
  }
  const bool hasSignedIn = error.empty();
  // A mistyped password doesn't replace a good one.
  if (hasSignedIn && isRemembered)
    engine::StartJob([store = PasswordStore::Instance(), server = client->WebURL(), userName, password] {
      store->Store(server, userName, password);
    });
  // Leaves before the progress is completed and before SignInStatusChanged is called, as the lobby
  // carries on from here.
  if (hasSignedIn && isShareLinkPanel_) {
    OpenShareLinkSession();
    co_return;
  }
  ShowState();
  if (!hasSignedIn) errorPanel_->ShowError("Sign In", error);
  progressPanel_->SetProgress(1);
  SignInStatusChanged(hasSignedIn);
}

// From here on the lobby uses the progress panel.
void SignInViewModel::OpenShareLinkSession() {
  const BootFilesManager* bootFiles = BootFilesManager::Instance;
  assert(lobby_ && bootFiles && bootFiles->StartAsShareLink());
  lobby_->OpenSessionFromShareLink(*bootFiles->SessionData());
}

// Ignored while a sign-in is running, so that its result can't arrive after the sign-out.
void SignInViewModel::SignOut() {
  if (running_.IsRunning()) return;
  WebClientManager::Instance()->SignOut();
  ShowState();
  SignInStatusChanged(false);
}

}  // namespace brindlow
