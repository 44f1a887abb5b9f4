/*
 * Runs the lobby's three views and keeps what an entry into a session needs: the names, the muted
 * state and the avatar. OnStart reads preferences and the signed-in user, starts loading avatar
 * and users, and only then binds the controls; OnEnable later checks whether the account or
 * platform has changed. Lists are refreshed in routines that guard against running twice, and a
 * session list that succeeds after an outage also makes up for users that never loaded. Edits go
 * straight into the members, which are saved on leaving the create view for another one or for the
 * start-up screen.
 */
#include "collaboration/sessions/lobby/LobbyViewModel.h"

#include "collaboration/sessions/lobby/InvitePanel.h"
#include "collaboration/sessions/lobby/SessionList.h"
#include "collaboration/sessions/lobby/SessionNames.h"
#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/data/Preferences.h"
#include "engine/data/Text.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Toggle.h"
#include "input/player/DeviceManager.h"
#include "shell/ApplicationManager.h"
#include "shell/ListExtensions.h"
#include "start/StartUpManager.h"
#include "ui/feedback/ButtonBehaviour.h"
#include "ui/keyboard/KeyboardViewModel.h"
#include "ui/messages/KeptListText.h"
#include "viewer/menu/MenuRowMiscellaneous.h"
#include "web/IsPlatformEnabled.h"

namespace brindlow {

using engine::Preferences;

COMPONENT(LobbyViewModel, FIELD(startUpManager_).Required(), FIELD(progressPanel_).Required(),
          FIELD(shareLinkProgressPanel_).Required(), FIELD(errorPanel_).Required(), FIELD(viewButtons_).Required(),
          FIELD(views_).Required(), FIELD(viewMarks_).Required(), FIELD(userNameFields_).Required(),
          FIELD(startMutedToggles_).Required(), FIELD(sessionNameField_).Required(), FIELD(defaultLayoutToggle_),
          FIELD(inviteButton_).Required(), FIELD(invitePanel_).Required(), FIELD(joinList_).Required(),
          FIELD(savedList_).Required(), METHOD(ShowCreateView), METHOD(ShowJoinView), METHOD(ShowSavedView),
          METHOD(Back), METHOD(JoinRefresh), METHOD(SavedRefresh), METHOD(RefreshServerData), METHOD(CreateSession))

namespace {

constexpr size_t kRememberedUserNames = 50;

// Without avatar data this gives a grey male figure with head and torso and nothing worn, so a
// session can be entered even if the platform sent none. The device platform comes from this
// device, not from the stored avatar.
AvatarData AvatarOf(const std::optional<AvatarInfo>& info) {
  AvatarData avatar{};
  avatar.isMale = !info || info->Gender() != AvatarGender::Female;
  avatar.colour = info ? info->AvatarColour() : engine::Color{0.5f, 0.5f, 0.5f, 1};
  avatar.body = info ? info->Body() : AvatarBody::HeadAndTorso;
  avatar.headwear = info ? info->Headwear() : AvatarHeadwear::None;
  avatar.eyewear = info ? info->Eyewear() : AvatarEyewear::None;
  if (DeviceManager::Instance) avatar.devicePlatform = DeviceManager::Instance->CurrentDevicePlatform();
  return avatar;
}

}  // namespace

// The order matters: ShowCreateView puts the names into the fields, so both reads come first. The
// flag is set last because OnEnable does nothing before it, and OpenWhenReady waits for it.
void LobbyViewModel::OnStart() {
  ReadStoredData();
  ReadSignedInUser();
  RefreshServerData();
  BindControls();
  ShowCreateView();
  isInitialised_ = true;
}

void LobbyViewModel::OnEnable() {
  if (!isInitialised_) return;
  if (ReadSignedInUser()) {
    // These lists belong to the former user or platform. Forgetting their checksums also forces a
    // full download next time.
    for (Sessions* sessions : {&runningSessions_, &savedSessions_, &allSessions_}) sessions->Forget();
    RefreshServerData();
    ShowCreateView();
  } else if (!userProfiles_.FetchedAt()) {
    RefreshServerData();  // the last try has failed
  }
  // ReadSignedInUser has just reset the name to the account's, so a name typed earlier is replaced
  // in every view.
  for (engine::InputField* field : userNameFields_) field->SetTextQuietly(userName_);
}

void LobbyViewModel::ReadStoredData() {
  const Preferences& preferences = Preferences::Instance();
  if (const std::string names = preferences.GetText(USER_NAMES); !names.empty())
    for (const std::string_view name : engine::Split(names, ',')) userNames_.emplace_back(name);
  SetJoinMutedState(preferences.GetInt(START_MUTED) != 0);
  // The saved name may carry the date of an earlier run. Removing it before adding a new one keeps
  // dates from piling up.
  sessionName_ = SessionNames::AddDate(SessionNames::RemoveDate(preferences.GetText(SESSION_NAME, "Teamwork")));
}

void LobbyViewModel::SaveCreateData() {
  CollectionExtensions::Append(userNames_, userName_, kRememberedUserNames);
  Preferences& preferences = Preferences::Instance();
  preferences.SetText(SESSION_NAME, sessionName_);
  preferences.SetText(USER_NAMES, CollectionExtensions::ToCSV(userNames_));
  preferences.SetInt(START_MUTED, startMuted_);
}

bool LobbyViewModel::ReadSignedInUser() {
  const std::shared_ptr<WebClientManager> client = WebClientManager::Instance();
  const bool isSignedIn = client && client->IsSignedIn();
  const std::string email = isSignedIn ? client->SignedInUserName() : "", host = client ? client->HostName() : "";
  // Compared before the members are overwritten below. Another display name alone doesn't count as
  // a change, but signing out does, since the email is then empty.
  const bool hasChanged = email != userEmail_ || host != serverHostName_;
  userName_ = isSignedIn ? client->UserName() : "";
  userEmail_ = email;
  serverHostName_ = host;
  viewButtons_[static_cast<size_t>(View::Saved)]->Owner().SetActive(isSignedIn);
  return hasChanged;
}

void LobbyViewModel::BindControls() {
  // The fields of all views write to one name; ShowView copies it into the field of the view that
  // opens.
  for (engine::InputField* field : userNameFields_)
    field->Changed.Add(this, [this](const std::string& text) { userName_ = text; });
  sessionNameField_->Changed.Add(this, [this](const std::string& text) { sessionName_ = text; });
  for (engine::Toggle* toggle : startMutedToggles_) toggle->Changed.Add(this, &LobbyViewModel::SetJoinMutedState);
  joinList_->Selected.Add(this, &LobbyViewModel::JoinSession);
  savedList_->Selected.Add(this, &LobbyViewModel::OpenSavedSession);
  KeyboardViewModel::KeyboardInvoked().Add(this, &LobbyViewModel::OnKeyboardInvoked);
}

void LobbyViewModel::SetJoinMutedState(bool isMuted) {
  startMuted_ = isMuted;
  for (engine::Toggle* toggle : startMutedToggles_) toggle->SetOnQuietly(isMuted);
  // The menu row holds the opposite sense: muted here means that its microphone starts disabled.
  if (MenuRowMiscellaneous* row = MenuRowMiscellaneous::Instance) row->SetMicrophoneEnabledStartState(!isMuted);
}

// Views -------------------------------------------------------------------------------------------------

void LobbyViewModel::ShowView(View view) {
  // The enum value is the index into the lists set up in the scene, so these must be in the order
  // of View. The loop runs over views_ and uses the same index for buttons and marks, which must
  // be at least as long.
  const auto shown = static_cast<size_t>(view);
  userNameFields_[shown]->SetTextQuietly(userName_);
  for (size_t i = 0; i < views_.size(); ++i) {
    viewButtons_[i]->SetInteractable(i != shown);
    viewMarks_[i]->SetActive(i == shown);
    views_[i]->SetActive(i == shown);
  }
}

void LobbyViewModel::ShowCreateView() {
  sessionNameField_->SetTextQuietly(sessionName_);
  // The toggle is the one control here that may be absent, hence the check.
  if (defaultLayoutToggle_) defaultLayoutToggle_->Owner().SetActive(ApplicationManager::Instance().HasDefaultLayout());
  ShowView(View::Create);
}

void LobbyViewModel::ShowJoinView() {
  ShowView(View::Join);
  SaveCreateData();
  JoinRefresh();
}

void LobbyViewModel::ShowSavedView() {
  ShowView(View::Saved);
  SaveCreateData();
  SavedRefresh();
}

void LobbyViewModel::Back() {
  SaveCreateData();
  startUpManager_->SetCurrentUIState(StartUpManager::UIState::StartUp);
}

// What the platform knows ---------------------------------------------------------------------------------

void LobbyViewModel::JoinRefresh() {
  // A refresh that is still running is left to finish, as it will show its result in the same
  // list.
  if (!joinRefresh_.IsRunning()) joinRefresh_ = StartRoutine(RefreshList(&runningSessions_, joinList_, "Get Sessions"));
}

void LobbyViewModel::SavedRefresh() {
  if (savedRefresh_.IsRunning()) return;
  savedRefresh_ = StartRoutine(RefreshList(&savedSessions_, savedList_, "Get Saved Sessions"));
}

engine::Routine LobbyViewModel::RefreshList(Sessions* sessions, engine::Ref<SessionList> list, std::string errorTitle) {
  list->ShowLoading();
  // Must be read before the request, whose own answer may change it. If the platform was away and
  // this refresh succeeds, users that were never fetched are loaded now.
  const bool wasAway = !IsPlatformAnswering();
  const Sessions::Outcome outcome = co_await sessions->Refresh();
  // Shown after a failure too: Refresh then leaves the items as they were, and the error text is
  // given the time they were fetched.
  list->Show(sessions->Items());
  if (outcome.error)
    errorPanel_->ShowError(errorTitle,
                           "Failed to obtain session list.\n" + *outcome.error + KeptListText(sessions->FetchedAt()));
  else if (wasAway && !userProfiles_.FetchedAt() && !serverDataLoad_.IsRunning())
    serverDataLoad_ = StartRoutine(LoadServerData(true));
}

void LobbyViewModel::RefreshServerData() {
  // Stops an older load first, so that two of them can't both write the avatar and the progress.
  serverDataLoad_.Stop();
  serverDataLoad_ = StartRoutine(LoadServerData(false));
}

// A first load holds the progress until the users are there and reports a failure. A retry follows
// a list refresh that worked, so it releases the progress once the avatar is set and stays silent
// about the users.
engine::Routine LobbyViewModel::LoadServerData(bool isRetry) {
  progressPanel_->ShowProgress("Loading user names...", nullptr, true);
  Reply<AvatarInfo> avatar;
  if (const std::shared_ptr<WebClientManager> client = WebClientManager::Instance())
    avatar = co_await client->GetAvatarInfoAsync();
  if (!avatar.Error.empty())
    engine::Log::Warning("Error in acquiring Collaboration avatar data, error = {}", avatar.Error);
  // Set before the progress is released, because HandOver copies it into the session's data. With
  // no client the reply is empty, which gives the default avatar without a warning.
  avatarData_ = AvatarOf(avatar.Result);
  if (isRetry) progressPanel_->SetProgress(1);  // nobody who joins a session now has to wait for the users

  const auto profiles = co_await userProfiles_.Refresh();
  // SetProfiles invites everybody again, so it is skipped when the checksum matched; the user's
  // ticks then survive.
  if (profiles.wasFetched) invitePanel_->SetProfiles(userProfiles_.Items());
  if (!isRetry) progressPanel_->SetProgress(1);
  // A list from an earlier success is enough to invite from, even if this refresh failed.
  inviteButton_->SetInteractable(userProfiles_.FetchedAt().has_value());
  if (profiles.error && !isRetry)  // the user has been told
    errorPanel_->ShowError("Get User Profiles", "Failed to obtain user profiles.\n" + *profiles.error);
}

// The keyboard ----------------------------------------------------------------------------------------------

void LobbyViewModel::OnKeyboardInvoked(KeyboardViewModel* keyboard) {
  const engine::InputField* field = keyboard->InputField();
  if (field == sessionNameField_.Get()) {
    // If the keyboard is invoked again for the same field, the date is already off and the handler
    // already added.
    if (std::exchange(isEditingSessionName_, true)) return;
    sessionNameField_->SetText(SessionNames::RemoveDate(sessionName_));
    // The keyboard was opened on the text with the date, so it has to take over the shortened one.
    keyboard->RefreshInputText();
    keyboard->KeyboardClosed.Add(this, &LobbyViewModel::OnKeyboardClosed);
    return;
  }
  OnKeyboardClosed(keyboard);  // it may have moved here from the session's name
  const auto isOf = [&](View view) { return field == userNameFields_[static_cast<size_t>(view)].Get(); };
  if ((isOf(View::Create) || isOf(View::Join)) && !userNames_.empty()) keyboard->SetSuggestions(userNames_);
}

void LobbyViewModel::OnKeyboardClosed(KeyboardViewModel* keyboard) {
  // Does nothing unless the session's name was being edited, so OnKeyboardInvoked can call it for
  // any other field.
  if (!std::exchange(isEditingSessionName_, false)) return;
  keyboard->KeyboardClosed.Remove(this, &LobbyViewModel::OnKeyboardClosed);
  // The name is taken from the member, which followed the typing through the field's Changed
  // event.
  sessionNameField_->SetText(SessionNames::AddDate(sessionName_));
}

}  // namespace brindlow
