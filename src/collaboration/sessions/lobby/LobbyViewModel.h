#pragma once

#include <optional>
#include <string>
#include <vector>

#include "collaboration/sessions/lobby/ChecksummedList.h"
#include "collaboration/sessions/lobby/MultiUserGlobals.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "shell/IErrorDisplay.h"
#include "shell/IProgressIndicator.h"
#include "start/ILobby.h"

namespace engine {
class InputField;
class Toggle;
}  // namespace engine

namespace brindlow {

class ButtonBehaviour;
class InvitePanel;
class KeyboardViewModel;
class SessionList;
class StartUpManager;

// Where a person creates a session, joins a running one or opens a saved one. Each way ends with MultiUserGlobals
// filled and the scene "MultiUser" loading. It talks to the web platform only.
class LobbyViewModel : public engine::Component, public ILobby {
  RECORD(LobbyViewModel);

 public:
  static constexpr const char* USER_NAMES = "MU.UserNames";
  static constexpr const char* SESSION_NAME = "MU.SessionName";
  static constexpr const char* START_MUTED = "MU.StartMuted";

  // Views and lists (LobbyViewModel.cpp) ---------------------------------------------------------------
  void ShowCreateView();
  void ShowJoinView();
  void ShowSavedView();
  void Back();
  void JoinRefresh();
  void SavedRefresh();
  void RefreshServerData();  // the user's avatar, and the users to invite
  void SetJoinMutedState(bool isMuted);

  // Into a session (LobbyViewModelEntry.cpp) ---------------------------------------------------------------------
  void CreateSession();
  void JoinSession(SessionData session);
  void OpenSavedSession(SessionData session);  // joins it if it is running, else starts it again
  // The lobby stays unseen; its progress and errors show.
  void OpenSessionFromShareLink(const ShareLinkSessionData& link) override;

 protected:
  void OnEnable() override;
  void OnStart() override;

 private:
  enum class View { Create, Join, Saved };
  using Sessions = ChecksummedList<SessionData>;

  void ReadStoredData();
  void SaveCreateData();
  bool ReadSignedInUser();  // true when it is another user or platform than before
  void BindControls();
  void ShowView(View view);
  engine::Routine RefreshList(Sessions* sessions, engine::Ref<SessionList> list, std::string errorTitle);
  engine::Routine LoadServerData(bool isRetry);
  void OnKeyboardInvoked(KeyboardViewModel* keyboard);
  void OnKeyboardClosed(KeyboardViewModel* keyboard);

  bool IsNameValid(const std::string& name, const std::string& label);
  bool IsUserNameValid() { return IsNameValid(userName_, "User Name"); }
  bool IsSessionNameValid() { return IsNameValid(sessionName_, "Session Name"); }
  void BeginEntry(const std::string& message, engine::Routine entry);
  void Fail(const std::string& title, const std::string& message);
  engine::Routine Create();
  engine::Routine Join(SessionData session);
  engine::Routine Open(SessionData session);
  engine::Routine OpenWhenReady(SessionData session);
  engine::Task<Reply<int>> StartNewSession();
  engine::Task<Reply<int>> CreateOrJoinSavedSession();
  MultiUserGlobals::Data HandOver(const std::string& sessionName, int port) const;
  engine::Routine LoadSessionScene(MultiUserGlobals::Data handOver);

  engine::Ref<StartUpManager> startUpManager_;
  engine::Ref<IProgressIndicator> progressPanel_;
  engine::Ref<IProgressIndicator> shareLinkProgressPanel_;  // the one that blocks the share link's sign-in
  engine::Ref<IErrorDisplay> errorPanel_;
  // One for each View.
  std::vector<engine::Ref<ButtonBehaviour>> viewButtons_;
  std::vector<engine::Ref<engine::SceneObject>> views_, viewMarks_;
  std::vector<engine::Ref<engine::InputField>> userNameFields_;
  std::vector<engine::Ref<engine::Toggle>> startMutedToggles_;
  engine::Ref<engine::InputField> sessionNameField_;
  engine::Ref<engine::Toggle> defaultLayoutToggle_;
  engine::Ref<ButtonBehaviour> inviteButton_;
  engine::Ref<InvitePanel> invitePanel_;
  engine::Ref<SessionList> joinList_, savedList_;

  Sessions runningSessions_{&WebClientManager::GetRunningSessionsChecksumAsync,
                            &WebClientManager::GetRunningSessionsAsync};
  // `true` asks for the unfiltered list; `false` for the checksum of all sessions.
  Sessions savedSessions_{[](WebClientManager& web) { return web.GetSavedSessionsChecksumAsync(true); },
                          [](WebClientManager& web) { return web.GetSavedSessionsAsync(true); }};
  Sessions allSessions_{[](WebClientManager& web) { return web.GetSavedSessionsChecksumAsync(false); },
                        [](WebClientManager& web) { return web.GetSavedSessionsAsync(true); }};
  ChecksummedList<UserProfile> userProfiles_{&WebClientManager::GetUserProfilesChecksumAsync,
                                             &WebClientManager::GetUserProfilesAsync};

  std::vector<std::string> userNames_;  // used before, the latest last
  std::string userName_, userEmail_, serverHostName_, sessionName_;
  AvatarData avatarData_{};
  bool startMuted_ = false;
  bool isInitialised_ = false;
  bool isEditingSessionName_ = false;  // it is without its date meanwhile
  engine::RoutineHandle serverDataLoad_, joinRefresh_, savedRefresh_, entry_;
};

}  // namespace brindlow
