/*
 * Asks for a user name and password when a client needs a sign-in, and gives all who wait the same
 * answer. Ask queues the callback and opens the dialogue; a set client_ marks it as open. SignIn
 * starts MonitorSignIn, which connects, signs in, and ends either in Answer or in an error text
 * that leaves the dialogue open for another try. Close resets client_, and by that a routine still
 * under way learns that its dialogue is gone.
 */
#include "start/SignInPrompt.h"

#include "engine/core/Tasks.h"
#include "engine/data/Fields.h"
#include "engine/data/Preferences.h"
#include "engine/ui/InputField.h"
#include "engine/ui/UiText.h"
#include "shell/ApplicationManager.h"
#include "shell/SceneObjectExtensions.h"
#include "start/PasswordStore.h"
#include "start/SignInViewModel.h"
#include "ui/feedback/ButtonBehaviour.h"
#include "ui/keyboard/KeyboardViewModel.h"
#include "web/ConnectToSave.h"
#include "web/WebClientManager.h"

namespace brindlow {

COMPONENT(SignInPrompt, FIELD(panel_).Required(), FIELD(platformText_).Required(), FIELD(reasonText_).Required(),
          FIELD(errorText_).Required(), FIELD(userNameField_).Required(), FIELD(passwordField_).Required(),
          FIELD(signInButton_).Required(), FIELD(PanelShowCallback), METHOD(SignIn), METHOD(Cancel))

namespace {

void CloseKeyboard() {
  KeyboardViewModel* keyboard = ApplicationManager::Instance().KeyboardVM();
  if (keyboard && keyboard->IsShowing()) keyboard->Close();
}

// A remembered password that the platform no longer accepts would fail at the next start.
void ReplaceRememberedPassword(const std::string& server, const std::string& userName, const std::string& password) {
  // The store may block, so this runs as a job with its own copies of the texts. An empty find
  // means that no password was remembered, and then none is stored; an unchanged one is not
  // written again.
  engine::StartJob([=, store = PasswordStore::Instance()] {
    const std::string remembered = store->Find(server, userName);
    if (!remembered.empty() && remembered != password) store->Store(server, userName, password);
  });
}

}  // namespace

void SignInPrompt::OnWake() {
  Instance = this;
  // Shared by both fields, so that the button works only while neither is empty.
  const auto check = [this](const std::string&) {
    signInButton_->SetInteractable(!userNameField_->Text().empty() && !passwordField_->Text().empty());
  };
  userNameField_->Changed.Add(this, check);
  passwordField_->Changed.Add(this, check);
  userNameField_->Submitted.Add(this, [this] { passwordField_->BeginEdit(); });
  passwordField_->Submitted.Add(this, [this] { SignIn(); });
  ApplicationManager::Instance().OstrelConnectionChanged.Add(this, &SignInPrompt::OnConnectionChanged);
}

void SignInPrompt::Ask(std::shared_ptr<WebClientManager> client, const std::string& reason,
                       std::function<void(bool)> answer) {
  // A request that nobody waits on is dropped while a SignInViewModel exists; one with a callback
  // goes on, as its caller needs the answer.
  if (!answer && engine::World::Get().Find<SignInViewModel>()) return;  // on the start screen
  if (answer) waiting_.push_back(std::move(answer));
  // The dialogue is already open: the callback has joined the queue, and the new client and reason
  // are not used.
  if (client_) return;
  client_ = std::move(client);
  Show(reason);
}

// Also after a sign-in elsewhere.
void SignInPrompt::OnConnectionChanged() {
  // The dialogue belongs to a client that is no longer the current one, so a sign-in there would
  // be of no use.
  if (client_ && client_ != WebClientManager::Instance()) return Close();
  // While MonitorSignIn runs, the answer is left to it. Answering here would reset client_, and
  // the routine would then take the dialogue for closed.
  if (client_ && client_->IsSignedIn() && !running_.IsRunning()) Answer(true);
}

// Leaves the dialogue open while a callback is queued, since Close would drop it unanswered.
void SignInPrompt::CloseUnlessAwaited() {
  auto* prompt = engine::World::Get().Find<SignInPrompt>();
  if (prompt && prompt->client_ && prompt->waiting_.empty()) prompt->Close();
}

void SignInPrompt::Show(const std::string& reason) {
  platformText_->SetText("Web service: " + client_->HostName());
  // The client's own last user comes before the name kept in the preferences.
  const std::string lastUser = client_->SignedInUserName();
  userNameField_->SetText(lastUser.empty() ? engine::Preferences::Instance().GetText(SignInViewModel::USER) : lastUser);
  passwordField_->SetText("");
  // The password has just been emptied, so there is nothing to send yet.
  signInButton_->SetInteractable(false);
  reasonText_->SetText(reason);
  reasonText_->Owner().SetActive(true);
  ShowError("");
  SceneObjectExtensions::EnsureActive(panel_);
  PanelShowCallback();
}

// The first one takes the place of the reason for good: that the web service can't be reached may no longer be true.
void SignInPrompt::ShowError(const std::string& error) {
  if (!error.empty()) reasonText_->Owner().SetActive(false);
  errorText_->SetText(error);
  errorText_->Owner().SetActive(!error.empty());
}

void SignInPrompt::SignIn() {
  // The password field's Submitted comes here without the button, so the button's state is no
  // protection: a running sign-in and empty fields must be ruled out again.
  if (running_.IsRunning() || userNameField_->Text().empty() || passwordField_->Text().empty()) return;
  CloseKeyboard();
  ShowError("");
  // Stays off while the routine runs; MonitorSignIn turns it on again after an error.
  signInButton_->SetInteractable(false);
  running_ = StartRoutine(MonitorSignIn(userNameField_->Text(), passwordField_->Text()));
}

engine::Routine SignInPrompt::MonitorSignIn(std::string userName, std::string password) {
  // A local copy keeps the client alive through the waits, even if Close resets client_, and
  // serves for the comparison below.
  const std::shared_ptr<WebClientManager> client = client_;
  const auto connect = [client] { return GoOnline(*client); };
  // An empty text means success, here and from SignInAsync. Each later step runs only if there has
  // been no error so far.
  std::string error = co_await engine::StartJob(connect);
  if (error.empty()) error = co_await client->SignInAsync(userName, password);
  // Comes before the test for a closed dialogue: the password has proved right even if the user
  // has closed it since.
  if (error.empty()) ReplaceRememberedPassword(client->WebURL(), userName, password);
  if (client_ != client) co_return;  // the user has closed the dialogue meanwhile
  if (error.empty()) co_return Answer(true);
  signInButton_->SetInteractable(true);
  ShowError(error);
}

// Does not stop a running MonitorSignIn. If client_ is still empty when that resumes, it ends
// without an answer.
void SignInPrompt::Cancel() {
  CloseKeyboard();
  Answer(false);
}

void SignInPrompt::Answer(bool isSignedIn) {
  // The callbacks are taken out first, because Close clears the queue. They are called last, so
  // that one of them may call Ask again: client_ is then empty, and the list being walked is not
  // the one that Ask extends.
  const auto waiting = std::exchange(waiting_, {});
  Close();
  for (const std::function<void(bool)>& answer : waiting) answer(isSignedIn);
}

// Drops callbacks that are still queued without calling them; Answer is the way to close with a
// reply.
void SignInPrompt::Close() {
  client_ = nullptr;
  waiting_.clear();
  // The typed password must not stay in the hidden field.
  passwordField_->SetText("");
  panel_->SetActive(false);
}

}  // namespace brindlow
