// LobbyViewModel: the ways into a session.
#include "collaboration/sessions/lobby/InvitePanel.h"
#include "collaboration/sessions/lobby/LobbyViewModel.h"
#include "collaboration/sessions/lobby/SessionNames.h"
#include "engine/core/Log.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Toggle.h"
#include "input/player/FadeView.h"
#include "shell/ApplicationManager.h"
#include "shell/Diagnostics.h"
#include "shell/SceneObjectExtensions.h"
#include "start/BootFilesManager.h"
#include "ui/keyboard/KeyboardViewModel.h"
#include "ui/menu/InteractionMenuManager.h"

namespace brindlow {

using engine::Guid;
using engine::Log;
using engine::Routine;

namespace {

using Port = Reply<int>;

// A missing port counts as 0, so an empty reply is refused like an error; port 0 is refused even
// with no error text.
bool IsUsable(const Port& port) {
  return port.Error.empty() && port.Result.value_or(0) > 0;
}

// Names must match exactly, date included. The pointer leads into the given list and is good only
// until that list is refreshed or forgotten.
const SessionData* Find(const std::vector<SessionData>& sessions, const std::string& name) {
  const auto found = std::ranges::find(sessions, name, &SessionData::name);
  return found == sessions.end() ? nullptr : &*found;
}

// The texts are taken by value, since the coroutine still needs them after it has been suspended.
// Callers refresh a session list first, which fails when there is no web client, so the instance
// isn't checked here. An exception becomes the reply's error, and callers have one kind of failure
// to handle.
engine::Task<Port> AskPlatformForSession(std::string userName, std::string sessionName, bool isInviteAll,
                                         std::vector<std::string> invitees) {
  Port port;
  try {
    port = co_await WebClientManager::Instance()->CreateSessionAsync(userName, sessionName, isInviteAll, invitees);
  } catch (const std::exception& failure) {
    port.Error = failure.what();
  }
  if (port.Result.value_or(-1) >= 0) Log::Info("Session created with port: {}", *port.Result);
  co_return port;
}

std::string NotAModelId(const std::string& text) {
  return fmt::format("\"{}\" is not the id of a model.", text);
}

// Call it before reading the session's name: while that is being edited it lacks its date, and
// closing the keyboard puts it back.
void CloseKeyboard() {
  KeyboardViewModel* keyboard = ApplicationManager::Instance().KeyboardVM();
  if (keyboard && keyboard->IsShowing()) keyboard->Close();
}

}  // namespace

bool LobbyViewModel::IsNameValid(const std::string& name, const std::string& label) {
  const std::optional<std::string> reason = SessionNames::ValidateCustomName(name, label);
  if (reason) errorPanel_->ShowError(label + " Invalid", *reason);
  return !reason;
}

void LobbyViewModel::BeginEntry(const std::string& message, Routine entry) {
  // One entry at a time: a second click while a session is being created or joined is dropped
  // without a message.
  if (entry_.IsRunning()) return;
  // Shown before the routine starts. An entry that fails early sets the progress to 1, and showing
  // it afterwards would leave it standing.
  progressPanel_->ShowProgress(message, nullptr, true);
  progressPanel_->SetProgress(0);
  entry_ = StartRoutine(std::move(entry));
  SaveCreateData();
}

void LobbyViewModel::Fail(const std::string& title, const std::string& message) {
  errorPanel_->ShowError(title, message);
  progressPanel_->SetProgress(1);
}

// Create ------------------------------------------------------------------------------------------------

void LobbyViewModel::CreateSession() {
  CloseKeyboard();  // which appends the date to the session's name again
  // Checked outside the condition, where || could skip it. Thus both names are validated, and each
  // invalid one is reported.
  const bool isUserNameValid = IsUserNameValid();
  if (!IsSessionNameValid() || !isUserNameValid)
    return Log::Warning(
        "User Name or Session Name contain invalid chars, returning before executing create session code");
  BeginEntry("Creating session...", Create());
}

Routine LobbyViewModel::Create() {
  const auto fail = [this](const std::string& why) { Fail("Create Session", "Failed to create session.\n" + why); };
  const ApplicationManager& hub = ApplicationManager::Instance();
  const bool hasLayout = defaultLayoutToggle_ && defaultLayoutToggle_->IsOn() && hub.HasDefaultLayout();
  // An empty Guid stands for no model and is fine; no value at all means that the layout's id
  // can't be parsed. That ends the routine before the platform is asked, so no session is left
  // behind without anyone in it.
  const std::optional<Guid> modelId = hasLayout ? Guid::Parse(hub.DefaultLayoutModelID()) : Guid();
  if (!modelId) co_return fail(NotAModelId(hub.DefaultLayoutModelID()));

  const Port port = co_await StartNewSession();
  if (!IsUsable(port)) co_return fail(port.Error);
  MultiUserGlobals::Data data = HandOver(sessionName_, *port.Result);
  data.modelId = *modelId;
  if (hasLayout) data.experience = hub.DefaultLayoutExperienceName();
  VerboseDebug::Log("Create Session ({}, {}, {})", data.sessionName, data.port, data.avatar.ToString());
  co_await LoadSessionScene(std::move(data));
}

engine::Task<Port> LobbyViewModel::StartNewSession() {
  // Refreshed right before the check, so that names used since the last look count too. A failed
  // refresh ends the attempt, as an old list couldn't prove the name unused.
  const Sessions::Outcome outcome = co_await allSessions_.Refresh();
  if (outcome.error) co_return Port{.Error = *outcome.error};
  if (Find(allSessions_.Items(), sessionName_))
    co_return Port{.Error = "The session name has been used before. Please specify a unique name."};
  co_return co_await AskPlatformForSession(userName_, sessionName_, invitePanel_->IsInviteAll(),
                                           invitePanel_->InviteeIds());
}

// Join --------------------------------------------------------------------------------------------------

void LobbyViewModel::JoinSession(SessionData session) {
  CloseKeyboard();
  if (!IsUserNameValid())
    return Log::Warning("User Name contained invalid chars, returning before executing join session code");
  BeginEntry("Joining session...", Join(std::move(session)));
}

Routine LobbyViewModel::Join(SessionData session) {
  // A running session already has its port, so nothing is asked of the platform. Model and
  // experience keep their defaults.
  MultiUserGlobals::Data data = HandOver(session.name, session.port);
  VerboseDebug::Log("Join Session ({}, {}, {})", data.sessionName, data.port, data.avatar.ToString());
  co_await LoadSessionScene(std::move(data));
}

// Open --------------------------------------------------------------------------------------------------

void LobbyViewModel::OpenSavedSession(SessionData session) {
  CloseKeyboard();
  if (!IsUserNameValid())
    return Log::Warning("User Name contained invalid chars, returning before executing open saved session code");
  BeginEntry("Opening saved session...", Open(std::move(session)));
}

Routine LobbyViewModel::Open(SessionData session) {
  const auto fail = [this](const std::string& why) { Fail("Open Saved Session", "Failed to open session.\n" + why); };
  // CreateOrJoinSavedSession and HandOver work with this member, so it takes the saved name in
  // place of what was typed in the create view.
  sessionName_ = session.name;
  // A session saved without a model has an empty id, which becomes an empty Guid instead of a
  // parsing error.
  const std::optional<Guid> modelId = session.savedModelId.empty() ? Guid() : Guid::Parse(session.savedModelId);
  if (!modelId) co_return fail(NotAModelId(session.savedModelId));

  const Port port = co_await CreateOrJoinSavedSession();
  if (!IsUsable(port)) co_return fail(port.Error);
  MultiUserGlobals::Data data = HandOver(sessionName_, *port.Result);
  data.modelId = *modelId;
  data.experience = session.savedExperienceName;
  VerboseDebug::Log("Open Saved ({}, {}, {}, {}, {})", data.sessionName, data.port, data.avatar.ToString(),
                    data.modelId.ToText(), data.experience);
  co_await LoadSessionScene(std::move(data));
}

// Joins the session if it runs and starts it otherwise. Say it isn't listed and the platform
// refuses to create it because somebody was faster: the second look finds it, perhaps at port
// 7001, and that port is returned. If it still isn't there, the refusal itself is returned, so its
// error reaches the user.
engine::Task<Port> LobbyViewModel::CreateOrJoinSavedSession() {
  const Sessions::Outcome outcome = co_await runningSessions_.Refresh();
  if (outcome.error) co_return Port{.Error = *outcome.error};
  if (const SessionData* running = Find(runningSessions_.Items(), sessionName_)) co_return Port{running->port};
  const std::vector<std::string> nobody;
  // Neither everybody nor anybody in particular is invited when a saved session is started again.
  Port port = co_await AskPlatformForSession(userName_, sessionName_, false, nobody);
  if (IsUsable(port)) co_return port;
  // The outcome can be ignored: on failure the list stays as it was, and the error from creating
  // the session is the one to report.
  co_await runningSessions_.Refresh();  // somebody may have opened it meanwhile
  const SessionData* running = Find(runningSessions_.Items(), sessionName_);
  co_return running ? Port{running->port} : port;
}

void LobbyViewModel::OpenSessionFromShareLink(const ShareLinkSessionData& link) {
  // From here on every progress call of the lobby goes to this panel, including the loading that
  // OnStart or OnEnable begins.
  progressPanel_ = shareLinkProgressPanel_;
  engine::CanvasGroup* group = Owner().GetOrAdd<engine::CanvasGroup>();
  // The object has to be active for the lobby's routines, so it is made transparent and deaf to
  // the pointer instead of being switched off.
  group->SetAlpha(0);
  group->SetTakesPointer(false);
  Owner().SetActive(false);  // so that OnEnable checks again who is signed in
  SceneObjectExtensions::EnsureActive(&Owner());
  StartRoutine(OpenWhenReady(link.GetSavedSessionDataFromShareLink()));
}

// The first frame reads the user's name and begins to load the avatar.
Routine LobbyViewModel::OpenWhenReady(SessionData session) {
  // Waiting for the load as well gives HandOver the user's own avatar. A load that fails ends too,
  // so this doesn't wait for success.
  co_await engine::Until([this] { return isInitialised_ && !serverDataLoad_.IsRunning(); });
  progressPanel_->SetProgress(1);
  // This routine isn't kept in entry_, so BeginEntry doesn't take it for an entry under way.
  OpenSavedSession(std::move(session));
}

// Leaving the lobby ---------------------------------------------------------------------------------------

MultiUserGlobals::Data LobbyViewModel::HandOver(const std::string& sessionName, int port) const {
  // The avatar's user name is added here because the name may have been edited after the avatar
  // was loaded. Create and Open add model and experience themselves.
  MultiUserGlobals::Data data{.sessionName = sessionName, .port = port, .avatar = avatarData_};
  data.avatar.userName = userName_;
  return data;
}

Routine LobbyViewModel::LoadSessionScene(MultiUserGlobals::Data handOver) {
  constexpr float kFadeSeconds = 0.2f;
  // Stored before the load begins, so the data is in place when the new scene starts. The argument
  // is held by value because it must outlive the caller's temporary.
  MultiUserGlobals::SetData(std::move(handOver));
  FadeView({0, 0, 0, 1}, kFadeSeconds);
  co_await engine::Seconds(kFadeSeconds);
  InteractionMenuManager* menu = InteractionMenuManager::Instance;
  if (menu) menu->SetInteractionMenuMode(InteractionMenuMode::MultiUserConnecting);
  const engine::SceneLoad load = engine::Scenes::LoadInBackground("MultiUser");
  co_await engine::Until([load] { return load.IsDone(); });  // unless it fails, this scene is gone by then
  // Undoes the connecting mode and the black fade, so that the lobby can be used again and the
  // error seen.
  if (menu) menu->SetInteractionMenuMode(InteractionMenuMode::NoInteraction);
  FadeView({0, 0, 0, 0}, kFadeSeconds);
  Fail("Session", "The scene can't be loaded. The log tells why.");
}

}  // namespace brindlow
