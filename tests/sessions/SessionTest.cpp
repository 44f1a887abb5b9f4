/*
 * Plays the whole program through its menus and singletons and checks how a shared session
 * behaves: who presents, who may watch, what is saved, which model or layout is loaded, and how
 * other people's avatars look. The fixture leaves a test as presenter in a fresh session; the test
 * then mixes scripts for program with direct calls and uses driver to wait for effects that arrive
 * in later frames. Failures are provoked with the fail-every switch, which has to be set before
 * the request that should fail and is put back to 0 afterwards. Address resolution and the pose
 * throttle are tested without the program.
 */
#include "../support/SampleLayout.h"
#include "../support/WholeProgramTest.h"
#include "collaboration/channels/Channel.h"
#include "collaboration/sessions/avatars/RemoteUserBehaviour.h"
#include "collaboration/sessions/client/ClientNetworkBehaviour.h"
#include "collaboration/sessions/client/MultiUserConnectionsManager.h"
#include "collaboration/sessions/client/NetworkClientMain.h"
#include "collaboration/sessions/client/PoseThrottle.h"
#include "collaboration/sessions/lobby/MultiUserGlobals.h"
#include "collaboration/sessions/pointers/PointerBehaviour.h"
#include "collaboration/sessions/presenterview/PresenterViewManager.h"
#include "collaboration/sessions/presenterview/PresenterViewPanelBehaviour.h"
#include "collaboration/sessions/presenterview/PresenterViewRequestHandler.h"
#include "collaboration/sessions/scene/MultiUserManager.h"
#include "collaboration/sessions/voice/MicrophonePickerPanel.h"
#include "collaboration/sessions/voice/VoiceChatClient.h"
#include "engine/core/World.h"
#include "engine/math/Math.h"
#include "engine/net/ResolveHost.h"
#include "engine/render/Camera.h"
#include "input/locomotion/NavigationBehaviour.h"
#include "input/player/DevicePlatform.h"
#include "inspection/hiding/HideShowManager.h"
#include "layout/editing/LayoutBehaviour.h"
#include "layout/editing/ProductionLayoutManager.h"
#include "model/ILoadManager.h"
#include "model/tree/AssemblyManager.h"
#include "model/tree/MeshNodeViewModel.h"
#include "protocol/NetworkedActionManager.h"
#include "protocol/UserNetworkBehaviour.h"
#include "scenes/worldscenes/WorldSceneViewModel.h"
#include "shell/ApplicationManager.h"
#include "shell/SessionState.h"
#include "shell/UnsavedWork.h"
#include "ui/menu/InteractionMenuToggle.h"
#include "viewer/CADModelViewModel.h"
#include "viewer/menu/MenuRowMiscellaneous.h"
#include "web/ExperienceLoading.h"
#include "web/records/CADFile.h"
#include "web/records/PlatformRecords.h"
#include "web/WebClientManager.h"

using namespace brindlow;
using namespace engine;

namespace {

// An IPv4 address wrapped in IPv6 notation is unwrapped, while a genuine IPv6 address yields no
// value instead of text. The wrapped example ends in 2 so that its result can't be confused with
// the first one.
TEST(ResolveHost, GivesIPv4Only) {
  EXPECT_EQ(ResolveHost("127.0.0.1"), "127.0.0.1");
  EXPECT_EQ(ResolveHost("::ffff:127.0.0.2"), "127.0.0.2");
  EXPECT_EQ(ResolveHost("::1"), std::nullopt);
}

// The presenter, alone in a new session, before the model browser.
class SessionTest : public WholeProgramTest {
 protected:
  void SetUp() override {
    WholeProgramTest::SetUp();
    // Subscribed before the session is created, so that the role gained on creation is recorded
    // too.
    SessionState::Instance().PresenterChanged.Add(&listener,
                                                  [this](bool isPresenter) { roles.push_back(isPresenter); });
    // The script returns once ModelBrowser is there, so a test body can rely on the session being
    // open and on NetworkClientMain having a local user.
    program.Play(R"(click "Meet others"
                    wait for "Create session"
                    wait until idle
                    clock real
                    click "Create session"
                    wait for ModelBrowser 30)");
  }

  // An avatar that the test feeds in place of the network.
  static IRemoteUser& MakeUser(const char* look, AvatarData data) {
    // The avatar is made under a head object of its own, so destroying that parent removes the
    // whole user. The scene owns both; callers just borrow the reference.
    SceneObject* head = World::Get().Create("Head of " + std::string(data.userName));
    IRemoteUser& user = *Template::Get(look)->Make(head)->Get<IRemoteUser>();
    user.SetUserData(data);
    return user;
  }

  // Takes the ids as text, as the call to the server does, which lets a test send one that can't
  // be parsed. An empty id with ExperienceType::None announces that no model is chosen.
  static void Announce(const std::string& modelId, ExperienceType type, const std::string& experienceId = "") {
    NetworkClientMain::Instance->LocalUserBehaviour()->LoadServerRpc(modelId, type, experienceId, false, std::nullopt);
  }

  // Of somebody who wants to see what the presenter sees.
  static const PresenterViewRequestHandler* FindViewRequest() {
    // Inactive objects are searched as well, so a request is found even while the panel is hidden.
    // Null means that there is no request.
    return PresenterViewPanelBehaviour::Instance->Owner().GetBelow<PresenterViewRequestHandler>(Reach::InactiveToo);
  }

  static constexpr const char* kGearDrive = "b21d1002-0000-4000-8000-000000000001";
  Object listener;
  // Reported roles, oldest first, so back() is the latest. It must not be read while empty, which
  // is why the hand-over test first asserts that a true has arrived.
  std::vector<bool> roles;
};

// The role is offered to a client who isn't there. It is given up at once, stays away while the
// offer is open, and has to return by itself.
TEST_F(SessionTest, ARefusedHandOverLeavesThePresenterPresenting) {
  ASSERT_THAT(roles, testing::Contains(true));
  NetworkClientMain& client = *NetworkClientMain::Instance;
  constexpr ClientId kHasLeft = 99;
  client.ChangeHost(kHasLeft);
  // Checked without running a frame, so hosting must end within the call itself and not when an
  // answer comes.
  EXPECT_FALSE(client.IsHosting());
  EXPECT_TRUE(SessionState::Instance().IsFollower());  // nothing is edited that could come too late

  bool isDenied = false;  // who wants to watch meanwhile must not wait for ever
  UserNetworkBehaviour& user = *client.LocalUserBehaviour();
  // Stands in for the watcher's side: an answer with isReady false counts as the denial waited for
  // below.
  user.HostViewResponseClientRpc.Handle(
      [&](ClientId, bool isReady, const TextArgument&, int, int) { isDenied = !isReady; });
  // The local user plays the watcher. It has to be registered as connected first, since a request
  // from an unknown client is ignored, as the next test shows with id 99.
  MultiUserConnectionsManager::Instance->ClientConnected(*user.Owner().Get<ClientNetworkBehaviour>());
  PresenterViewManager::Instance->IncomingHostViewRequest(user.ClientID());
  driver.WaitFor("the answer", [&] { return isDenied; });
  driver.WaitFor("hosting again", [&] { return client.IsHosting(); });
  // The state and the last event must agree; listeners that heard of the loss must also hear of
  // the return.
  EXPECT_TRUE(SessionState::Instance().IsPresenter() && roles.back());
}

TEST_F(SessionTest, TheStreamIgnoresStrangersAndEndsWithTheRole) {
  PresenterViewManager& view = *PresenterViewManager::Instance;
  const auto& stream = *view.Owner().Get<WebRTCNetworkManager>();
  // Has to be registered before the request that logs it. The expected text stops before the port.
  driver.GetLog().ExpectError("Attempting WebRTC on: ws://127.0.0.1:");
  view.BeginWebRTCNetworkRequest();
  const auto isEstablished = [&] {
    return stream.WebRTCServerState() == WebRTCNetworkManager::ServerState::Established;
  };
  driver.WaitFor("the stream's server", isEstablished, 60);

  // Id 99 was never registered as connected, so no request may appear on the panel.
  view.IncomingHostViewRequest(99);
  EXPECT_FALSE(FindViewRequest());
  // Repeating the current role must not restart the stream. The state is read straight afterwards,
  // so even a brief restart would be noticed.
  view.PresenterStateChanged(true);  // told twice
  EXPECT_TRUE(isEstablished());
  view.PresenterStateChanged(false);
  EXPECT_FALSE(stream.IsServing());
}

// An override of the menu mode stands for a tool that is in use. Attention asked for meanwhile is
// kept back and given when the override returns to None.
TEST_F(SessionTest, ARequestToWatchShowsOnceNoToolHoldsTheMenu) {
  const auto hold = [](InteractionMenuOverrideState state) {
    InteractionMenuManager::Instance->SetInteractionMenuModeOverride(state);
  };
  hold(InteractionMenuOverrideState::ComponentAnimationSetup);
  PresenterViewPanelBehaviour::Instance->DrawAttention();
  program.Play("expect no ViewPanel");
  hold(InteractionMenuOverrideState::None);
  program.Play("expect ViewPanel\nclick \"ViewPanel > Minimise\"");
  // A second hold and release after minimising: the earlier call for attention is used up and must
  // not open the panel again.
  hold(InteractionMenuOverrideState::ComponentAnimationSetup);
  hold(InteractionMenuOverrideState::None);
  program.Play("expect no ViewPanel");

  // The role goes before the tool ends.
  PresenterViewManager& view = *PresenterViewManager::Instance;
  // The local user serves as the viewer and is registered as connected, because the request would
  // otherwise be dropped.
  auto& viewer = *NetworkClientMain::Instance->LocalUserBehaviour()->Owner().Get<ClientNetworkBehaviour>();
  MultiUserConnectionsManager::Instance->ClientConnected(viewer);
  hold(InteractionMenuOverrideState::ComponentAnimationSetup);
  view.IncomingHostViewRequest(viewer.ClientID());
  // The request exists although the tool still keeps the panel hidden, so the following steps
  // really have something to take back.
  EXPECT_TRUE(FindViewRequest());
  // Losing the role while the tool holds the menu must also cancel the postponed display;
  // otherwise releasing the tool would show a request that this user can no longer answer.
  view.PresenterStateChanged(false);
  hold(InteractionMenuOverrideState::None);
  program.Play("expect no ViewPanel");
}

TEST_F(SessionTest, TheMicrophoneCellNeedsAMicrophoneAndVoiceChatEndsWithTheSession) {
  VoiceChatClient& voice = *VoiceChatClient::Instance;
  const InteractionMenuToggle& cell = *MenuRowMiscellaneous::Instance->EnableMicToggle();
  EXPECT_FALSE(voice.IsMuted());
  voice.SetHasMicrophone(false);
  // Read before another frame runs, because the next poll for microphones finds one and enables
  // the cell again.
  EXPECT_FALSE(cell.IsInteractable());
  driver.WaitFor("the next poll to find it", [&] { return cell.IsInteractable(); });

  program.Play("click \"ModelBrowser > Home\"");
  // Voice chat ends some time after the click, so its instance is awaited before the picker panel
  // is checked.
  driver.WaitFor("the end of voice chat", [] { return !IVoiceChat::Instance; });
  EXPECT_FALSE(MicrophonePickerPanel::Instance->Owner().IsActive());
}

TEST_F(SessionTest, LeavingOffersAForcedSaveAndTellsOfItsFailure) {
  // Asserted rather than expected: the steps below presuppose a session that has already been
  // stored.
  ASSERT_EQ(WebClientManager::Instance()->SaveSessionAsync(MultiUserGlobals::SessionName(), {}, "").Result(), "");
  // Makes leaving ask about a save even though the session was stored just now.
  ISessionControl::Instance->ForceSaveSession();
  program.Play("click \"ModelBrowser > Home\"\nwait for \"Save this session?\"\npicture prompt");
  // Switched on after the prompt is open, so that it is the save itself that fails.
  program.Platform().SetSwitch("fail-every", "1");
  program.Play("click \"SaveSessionPrompt > Save\"\nwait for \"Failed to save session.*\"");
  // A failed save must not end the session behind the error message. It ends once that message has
  // been closed, without another click on Home.
  EXPECT_TRUE(SessionState::Instance().IsInSession());
  program.Platform().SetSwitch("fail-every", "0");
  program.Play("click \"Error > Close\"\nwait for \"Create session\" 30");
  EXPECT_FALSE(SessionState::Instance().IsInSession());
  // The session's control object goes with the session, so code that runs outside one finds null
  // here.
  EXPECT_FALSE(ISessionControl::Instance);
  EXPECT_EQ(ApplicationManager::Instance().OperationMode(), OperationMode::Configuration);
}

TEST_F(SessionTest, ASavedSessionIsListedWithItsModelAndOpensAgain) {
  const auto model = std::make_shared<CADFile>();
  // value() throws if the default id can't be parsed, which stops the test here instead of
  // continuing with an empty id.
  model->Id = Guid::Parse(ApplicationManager::Instance().DefaultLayoutModelID()).value();
  ApplicationManager::Instance().SetCurrentBaseCADFile(model);
  // Goes the full way round: leave, save at the prompt, find the entry under SavedTab and open it.
  // The name is matched with a wildcard because its ending differs between sessions.
  program.Play(R"(click "ModelBrowser > Home"
                  click "SaveSessionPrompt > Save"
                  wait for "Create session" 30
                  wait until idle
                  click SavedTab
                  click "SavedView > Teamwork_*"
                  wait for "Miscellaneous" 30)");
  EXPECT_EQ(MultiUserGlobals::ModelId(), model->Id);
  EXPECT_TRUE(NetworkClientMain::Instance->IsPresenter());
}

// The session names a layout that can't be fetched. Opening its model alone would present
// something other than what was saved, so nothing may be opened.
TEST_F(SessionTest, ASavedSessionDoesNotOpenItsModelWithoutTheLayout) {
  // Name and port are carried over from the running session; model and experience are set as if
  // they came from a stored one.
  MultiUserGlobals::SetData({.sessionName = MultiUserGlobals::SessionName(),
                             .port = MultiUserGlobals::Port(),
                             .modelId = Guid::Parse(ApplicationManager::Instance().DefaultLayoutModelID()).value(),
                             .experience = "Saved since the last listing"});
  program.Play("allow error \"\"\nwait until idle");
  // Must precede the change of host, since the returning role is what starts the load that has to
  // fail.
  program.Platform().SetSwitch("fail-every", "1");
  NetworkClientMain::Instance->ChangeHost(99);  // who has left: the role comes back
  program.Play("wait for \"Failed to acquire File\" 60\nclick \"Error > Close\"\nexpect ModelBrowser");
  program.Platform().SetSwitch("fail-every", "0");
  // An empty id shows that not even the model was opened after the error was closed.
  EXPECT_TRUE(AssemblyManager::Instance().Id().IsEmpty());
}

TEST_F(SessionTest, AFailedAutomaticSaveShowsNoErrorAndLeavingAsksAboutIt) {
  program.Play("wait until idle");
  driver.GetLog().ExpectError("AutoSavedSession Complete");
  program.Platform().SetSwitch("fail-every", "1");
  // The save is a routine that runs over several frames. Its end is awaited before the switch is
  // reset, or a late request could still succeed.
  const RoutineHandle save = StartRoutine(ISessionControl::Instance->AutoSaveCurrentSession());
  driver.WaitFor("the save", [&] { return !save.IsRunning(); });
  program.Platform().SetSwitch("fail-every", "0");
  // The failure appears in the log but not as a dialog. The session still counts as unsaved, so
  // leaving asks about it, and this time the save reaches the list.
  program.Play(R"(expect log "Failed to save session: "
                  expect no Error
                  click "ModelBrowser > Home"
                  expect text SaveQuestion "*Session*"
                  click "SaveQuestion > Buttons/Save"
                  wait for "Create session" 30
                  wait until idle
                  click SavedTab
                  expect "SavedView > Teamwork_*")");
}

// A comment stored by someone else changes the session while this user isn't presenting. The save
// is left until the role arrives.
TEST_F(SessionTest, WhoBecomesPresenterSavesASessionInWhichACommentWasStoredMeanwhile) {
  program.Play(
      "include choose-model \"Gear drive GU 250\"\nclick \"ModelOverlay > Visualisation\"\ninclude place-model");
  driver.GetLog().AllowError("AutoSavedSession Complete");
  NetworkClientMain& client = *NetworkClientMain::Instance;
  client.SetPresenterState(false);
  client.NotifyCommentsChanged(99, true);
  // Gives a wrongly started save time to reach the list; without the pause the check below would
  // pass too early.
  driver.Wait(1);
  // Fetches the list anew on each call, so it can be polled. A session counts as saved when an
  // entry bears its name.
  const auto isSaved = [] {
    const auto saved = WebClientManager::Instance()->GetSavedSessionsAsync(true).Result();
    return std::ranges::count(*saved.Result, SessionState::Instance().SessionName(), &SessionData::name) > 0;
  };
  EXPECT_FALSE(isSaved());
  client.SetPresenterState(true);
  driver.WaitFor("the session", isSaved, 30);
}

// Loading -----------------------------------------------------------------------------------------------

TEST_F(SessionTest, ANewerLoadTakesThePlaceOfOneThatIsRunning) {
  program.Play(R"(include choose-model "Production hall"
                  click "ModelOverlay > Second assembly line")");
  // The announcement has to hit a load in progress. CanCancel tells that the first one has begun
  // and not yet finished.
  driver.WaitFor("the load", [] { return ILoadManager::Instance->CanCancel(); });
  Announce(kGearDrive, ExperienceType::Visualization);
  program.Play(R"(wait for "Gear unit/Cover" 60
                  wait until idle
                  expect no LayoutRoot
                  expect no Error)");
  driver.WaitFor(
      "the newer load's end", [] { return ApplicationManager::Instance().IsEverythingLoaded(); }, 60);
  // These checks look for leftovers of the abandoned layout: its fixed origin, its loading flag
  // and its experience must not stick to the model that replaced it.
  EXPECT_FALSE(ApplicationManager::Instance().IsFixedOrigin());
  EXPECT_FALSE(MultiUserManager::Instance->IsLoading());
  EXPECT_FALSE(ExperienceData::Experience);
}

// Else the new presenter could only replace what the others have in front of them.
TEST_F(SessionTest, AFailedLoadIsRepeatedBeforeThisUserPresents) {
  NetworkClientMain& client = *NetworkClientMain::Instance;
  // Without the role, the announcement is followed as one made by another presenter.
  client.SetPresenterState(false);
  program.Platform().SetSwitch("fail-every", "1");
  Announce(kGearDrive, ExperienceType::Visualization);
  program.Play("wait for \"Error > Close\" 60\nclick \"Error > Close\"");
  program.Platform().SetSwitch("fail-every", "0");
  client.SetPresenterState(true);
  // The role isn't taken straight away: the load that failed runs again first, and the wait below
  // sees the role arrive afterwards.
  EXPECT_FALSE(client.IsPresenter());
  driver.WaitFor(
      "the role", [&] { return client.IsPresenter(); }, 60);
  // The model is in place and the search for a model is not offered, so the user presents what was
  // announced instead of choosing anew.
  program.Play("expect \"Gear unit/Cover\"\nexpect no \"ModelBrowser > Search\"");
}

// A choice is announced twice, first to close what is open. If its presenter is lost in between, the next one goes on
// with the model that is there.
TEST_F(SessionTest, EditsArriveAfterAnAnnouncementWithoutAModel) {
  Announce(kGearDrive, ExperienceType::Visualization);
  program.Play("wait for \"Gear unit/Cover\" 60\nwait until idle");
  // Corresponds to the first of the two announcements; the second, with the new model, never
  // follows.
  Announce("", ExperienceType::None);
  driver.Wait(1);
  // A channel without a handler has nobody to deliver to and is passed over. The others must have
  // caught up, or edits would stay queued behind a load that never comes.
  const auto arrive = [] {
    return std::ranges::all_of(NetworkClientMain::Instance->ActionManager()->Owner().GetAllBelow<Channel>(),
                               [](const Channel* channel) { return channel->IsUpToDate() || !channel->HasHandler(); });
  };
  driver.WaitFor("the channels", arrive, 30);
}

// Whoever got the role meanwhile goes on with the model alone.
TEST_F(SessionTest, AnotherPresentersUnfinishedChoiceLeavesTheMenu) {
  // Starts with a layout open and its component panel minimised, so that the announcement has
  // something to close.
  program.Play(R"(include choose-layout "Second assembly line"
                  wait until idle
                  click "AddComponentPanel > Minimise")");
  Announce("", ExperienceType::None);
  program.Play(R"(wait until gone LayoutRoot
                  wait 1
                  include call-menu
                  point at "Miscellaneous/Slot"
                  picture menu
                  expect "Miscellaneous/Cells/ChooseModel")");
}

// As when the presenter who chose it is lost while it loads.
TEST_F(SessionTest, WhoTakesOverALayoutThatStillLoadsSavesItInItsPlace) {
  NetworkClientMain& client = *NetworkClientMain::Instance;
  client.SetPresenterState(false);
  client.LocalUserBehaviour()->LoadServerRpc(sample_layout::kHall.ToText(), ExperienceType::Layout,
                                             sample_layout::kId.ToText(), false, std::nullopt);
  sample_layout::WaitUntilOpen(program);
  // The layout is already open here. Setting the flag by hand holds the program in the loading
  // state for as long as the test needs, which a real load would not do reliably.
  SessionState::Instance().SetIsLoading(true);
  client.SetPresenterState(true);
  // Nobody else would be asked: the old presenter may have left.
  EXPECT_THAT(UnsavedWork::Instance().Find(), testing::Contains(testing::Field(&UnsavedItem::name, "Layout")));
  // Releases the role, which has been waiting for the load to end.
  SessionState::Instance().SetIsLoading(false);
  driver.WaitFor(
      "the role", [&] { return client.IsPresenter(); }, 60);

  // Asks for the file's record anew on each call. The auto return type gives the list back by
  // value, so it doesn't refer into the temporary record.
  const auto experiences = [] {
    return WebClientManager::Instance()
        ->GetCADFileAsync(sample_layout::kHall, false)
        .Result()
        .Result.value()
        ->Experiences;
  };
  const size_t count = experiences().size();
  // Empty until the callback has run, which keeps a save that is still under way apart from one
  // that failed.
  std::optional<bool> isSaved;
  ProductionLayoutManager::Instance->SaveCurrentExperience(
      false, [&](bool wasSaved) { isSaved = wasSaved; }, false);
  driver.WaitFor(
      "the save", [&] { return isSaved.has_value(); }, 60);
  EXPECT_TRUE(*isSaved);
  // An unchanged count together with the old name shows that the stored layout was replaced and no
  // second one added beside it.
  EXPECT_EQ(experiences().size(), count);
  EXPECT_EQ(ProductionLayoutManager::Instance->LastLayoutSaveInfo()->ExperienceName, sample_layout::kName);
}

TEST_F(SessionTest, AuthoringLoadsTheModelAgainAsANewLayout) {
  program.Play(R"(include choose-layout "Second assembly line")");
  // Turns false when the root is destroyed. The id would not do as a sign of reloading, because
  // the same model comes back with the same id.
  const Ref firstModel(AssemblyManager::Instance().Root());
  const Guid modelId = AssemblyManager::Instance().Id();
  ApplicationManager::Instance().StartAuthoringMode();
  driver.WaitFor("the old model to go", [&] { return !firstModel; });
  program.Play("include wait-for-layout");
  driver.WaitFor("the layout", [] { return ApplicationManager::Instance().IsEverythingLoaded(); });
  program.Play("expect no \"<default>/Conveyor\"\nexpect no LayoutError\nexpect Manipulate");
  EXPECT_EQ(AssemblyManager::Instance().Id(), modelId);
  ASSERT_TRUE(ExperienceData::Experience);
  // The new layout is described by an experience of its own, not by that of the layout chosen at
  // the start.
  EXPECT_EQ(ExperienceData::Experience->Type, "Layout");
  EXPECT_EQ(ExperienceData::Experience->File, "missingexp");
}

// It would be empty, and a save would replace the stored one.
TEST_F(SessionTest, ALayoutThatCannotBeLookedUpDoesNotOpenAsANewOne) {
  program.Play(R"(include choose-layout "Second assembly line"
                  allow error "")");  // keeps the model
  program.Platform().SetSwitch("fail-every", "1");
  // A new id stands for a layout that was stored after this user's listing was fetched, so it has
  // to be looked up.
  const Guid savedMeanwhile = Guid::New();
  // Names the model that is already open, which leaves the experience as the part that can't be
  // found.
  Announce(AssemblyManager::Instance().Id().ToText(), ExperienceType::Layout, savedMeanwhile.ToText());
  program.Play("wait for \"Failed to acquire File\" 60\nexpect no LayoutRoot");
  program.Platform().SetSwitch("fail-every", "0");
}

TEST_F(SessionTest, TheSecondLaserShowsWhileBothHandsGrab) {
  program.Play(R"(include choose-model "Production hall"
    click "ModelOverlay > Second assembly line"
    wait for "LayoutRoot > *_FixedOrigin" 60
    wait until gone LayoutProgress
    wait until idle)");
  // Looks for the user's own second pointer and reads its laser state from the network object
  // above it, which is what the others receive. Without such a pointer the answer is false.
  const auto shows = [] {
    for (const PointerBehaviour* pointer : NetworkClientMain::Instance->Owner().GetAllBelow<PointerBehaviour>())
      if (pointer->IsOwnSecondPointer())
        return pointer->Owner().GetInParents<PointerNetworkBehaviour>()->CurrentLaserVisualState().Value() !=
               PointerBehaviour::LaserVisualState::NoLaser;
    return false;
  };
  LayoutBehaviour& layout = *LayoutBehaviour::Instance;
  EXPECT_FALSE(shows());
  // Two-handed selection alone is not enough; the laser appears when grab mode is on as well.
  layout.GrabTwoHandedSelectionMode(true);
  layout.GrabModeEnabled(true);
  EXPECT_TRUE(shows());
  layout.DeleteMode(true);
  EXPECT_FALSE(shows());
  // Delete mode hid the laser but kept the two-handed choice, so switching grab mode on again is
  // sufficient.
  layout.GrabModeEnabled(true);
  EXPECT_TRUE(shows());
  layout.GrabTwoHandedSelectionMode(false);
  EXPECT_FALSE(shows());
}

TEST_F(SessionTest, AnUnreadableAnnouncementIsIgnoredAndAnUnknownModelLeavesTheSessionOpen) {
  driver.GetLog().ExpectError("The session names a model or experience that can't be read.");
  // The first two announcements can't be read, one for its id and one for its type, and are
  // dropped with a log entry. The third is well formed but names an unknown model, so it gets as
  // far as loading and ends in an error dialog.
  Announce("no id", ExperienceType::Visualization);
  Announce(kGearDrive, static_cast<ExperienceType>(77));
  Announce(Guid::New().ToText(), ExperienceType::Layout);
  program.Play(R"(allow error "There is no such model."
                  wait for "Failed to acquire File" 30
                  expect no LayoutRoot
                  click "Error > Close"
                  expect "ModelBrowser > Search")");
  // Leaves time for a disconnection that might follow the error before the connection is checked.
  driver.Wait(1);
  EXPECT_TRUE(NetworkClientMain::Instance->IsConnected());
}

TEST_F(SessionTest, AWorldSceneLeavesPeopleWhereTheyStand) {
  // Away from the origin, so that being put back to a start position would show in x.
  driver.StandAt({3, 0, 2});
  // Taken before the scene loads, to compare the walkable area afterwards.
  const Vec3 room = NavigationBehaviour::Instance->MovementBounds().Size();
  WorldSceneViewModel& surroundings = *World::Get().Find<WorldSceneViewModel>();
  surroundings.LoadWorldScene(WorldSceneManager::Instance->GetWorldSceneByName("Courtyard"));
  driver.WaitFor("the world scene", [&] { return surroundings.ActiveWorldScene() != nullptr; });
  // A shift of the user could come a few frames after the scene is reported as active.
  driver.RunFrames(5);
  EXPECT_NEAR(Camera::Main()->Owner().Position().x, 3, 0.01);
  EXPECT_EQ(NavigationBehaviour::Instance->MovementBounds().Size(), room);
  // The room's floor takes their teleports, and nothing covers it.
  EXPECT_TRUE(World::Get().FindObject("TeleportArea", Reach::InactiveToo)->IsActiveInHierarchy());
  // Inactive objects must be included in the search: the scene's own floor is expected to be
  // switched off, and would otherwise not be found.
  EXPECT_FALSE(World::Get().FindObject("Court", Reach::InactiveToo)->IsActive());
}

// Pins and poses ------------------------------------------------------------------------------------------

TEST_F(SessionTest, APinShrinksWithTheModelButDoesNotGrowAndItsLabelDoesNeither) {
  Announce(kGearDrive, ExperienceType::Visualization);
  // The pin is attached to the instance "0:", so that must be registered first.
  driver.WaitFor("the model", [] { return HideShowManager::Instance->GetInstanceObject("0:") != nullptr; });
  program.Play("wait for NavigationRow 60");
  SceneObject& holder = World::Get().Find<CADModelViewModel>()->Owner();
  // Enlarged before the pin is made, so its size at creation is covered as well.
  holder.SetLocalScale(Vec3(4));
  MakeUser("RemoteUser", {.userName = "Ada"}).CreatePointerPin("0:", 0, Vec3(0), Vec3(0), -1);
  // The pin's scale is the smaller of the model's scale and 1: a model at 4 gives 1, one at 0.25
  // gives 0.25. Large and small values alternate so that a scale which sticks is noticed. The
  // label's anchor stays at 1 throughout.
  for (const auto& [model, pin] : {std::pair{4.f, 1.f}, {0.25f, 0.25f}, {2.f, 1.f}, {0.5f, 0.5f}, {1.f, 1.f}}) {
    holder.SetLocalScale(Vec3(model));
    program.Play(fmt::format("expect scale PointerPin {}\nexpect scale NameAnchor 1", pin));
  }
}

TEST(PoseThrottle, LetsAChangedPoseThroughEverySixthFrame) {
  PoseThrottle throttle;
  std::vector<int> sent;
  for (int frame = 0; frame < 30; ++frame) {
    // The position moves up to frame 5 and then rests; the size changes once, at frame 20.
    const PoseThrottle::Pose pose{.position = Vec3(std::min(frame, 5)), .size = frame < 20 ? 1.f : 2.f};
    // IsDue is asked in every frame, Accept just when a frame is due, so a pose between two due
    // frames is never compared.
    if (throttle.IsDue() && throttle.Accept(pose)) sent.push_back(frame);
  }
  // Due are 0, 6, 12, 18 and 24. Frame 0 brings the first pose and 6 a new position; 12 and 18
  // repeat it and are held back. The size changed at 20 has to wait until 24.
  EXPECT_THAT(sent, testing::ElementsAre(0, 6, 24));
}

TEST_F(SessionTest, AnAvatarHasItsEyesAtTheHeadAndStaysUpright) {
  MultiUserManager::Instance->ShowMultiUserHostMenu();
  // The name contains a tag on purpose: the badge must show it literally and not format the text.
  IRemoteUser& user = MakeUser("RemoteUser", {.userName = "<b>Ada",
                                              .colour = {0.7f, 0.2f, 0.4f, 1},
                                              .eyewear = AvatarEyewear::HMD,
                                              .devicePlatform = DevicePlatform::WindowsMR});
  user.SetHostState(true);
  user.SetTargetTransform({0, 1.6f, 1.2f}, {20, 160, 15});
  user.SetControllerTransform({-0.3f, 1.3f, 0.9f}, {0, 180, 0}, Vec3(0), Vec3(0));
  // Turned by 90 degrees about the vertical axis, the pointer runs along x. With a length of 2 the
  // cursor lies at -0.3 + 2 = 1.7, while height and depth stay the same.
  user.SetPointerTransform(true, {-0.3f, 1.3f, 0.9f}, {0, 90, 0}, 2);
  // The position is given in thousandths of the scene's unit: 300, 1200, 1000 becomes 0.3, 1.2, 1.
  // The pin is ordered before its part exists and must be kept until then.
  user.CreatePointerPin("0:Bolt:", 3, {300, 1200, 1000}, Vec3(0), -1);
  program.Play("include close-menu\nexpect no PointerPin");  // there is no such part yet
  auto& part = *World::Get().Create("Bolt")->Add<MeshNodeViewModel>();
  // The name has to equal the one the pin was ordered with, as this is how the two find each
  // other.
  part.SetInstanceName("0:Bolt:");
  HideShowManager::Instance->AddInstance(part);
  ApplicationManager::Instance().SetIsEverythingLoaded(true);
  // The eyes take over all three angles, the neck joint just the turn of 160, so the body stays
  // upright under a tilted head. Coming close hides the eyes but not the badge, and stepping back
  // shows them again.
  program.Play(R"(wait for PointerPin
                  expect position "Neck/Eyes" 0 1.6 1.2
                  expect angles "Neck/Eyes" 20 160 15
                  expect angles "NeckJoint" 0 160 0
                  expect "Light headset"
                  expect text Badge "<b>Ada"
                  expect no RemoteLeftHand
                  expect position "RemotePointer/Cursor" 1.7 1.3 0.9
                  expect position PointerPin 0.3 1.2 1
                  look at 0 1.6 1.2
                  picture avatar
                  stand at 0.1 0 1.1
                  expect no "Neck/Eyes"
                  expect Badge
                  stand at 0 0 0
                  expect "Neck/Eyes")");
  user.SetAvatarState(false);
  program.Play("expect no Badge\nexpect RemoteRightHand");
  // Destroys the head object from MakeUser. Hand, pointer and pin must go with it, or they would
  // remain in the scene after the user is gone.
  World::Get().Destroy(World::Get().Find<RemoteUserBehaviour>()->Owner().Parent());
  program.Play("expect no RemoteRightHand\nexpect no RemotePointer\nexpect no PointerPin");
}

TEST_F(SessionTest, ACardBendsItsNeckUpToALimitAndLeansByTheRest) {
  MultiUserManager::Instance->ShowMultiUserHostMenu();
  IRemoteUser& user = MakeUser("RemoteUserCard", {.userName = "Ben",
                                                  .isMale = true,
                                                  .colour = {0.2f, 0.5f, 0.8f, 1},
                                                  .body = AvatarBody::HeadAndTorso,
                                                  .headwear = AvatarHeadwear::Cap});
  user.SetHostState(true);
  program.Play("include close-menu\nexpect \"Bald head\"\nexpect \"Tight cap\"\nexpect no \"Head with hair\"");
  // The neck bends by at most 55 degrees either way and the posture leans by what is left: 70 - 55
  // = 15, likewise -15 for -70, and 0 for 10. The eyes must stay at the given position in spite of
  // the lean.
  for (const auto& [pitch, lean] : {std::pair{70.f, 15.f}, {-70.f, -15.f}, {10.f, 0.f}}) {
    user.SetTargetTransform({0, 1.6f, 1}, {pitch, 170, 0});
    program.Play(fmt::format(R"(expect angles "Neck/Eyes" {} 170 0
                                expect angles Posture {} 170 0
                                expect position "Neck/Eyes" 0 1.6 1)",
                             pitch, lean));
  }
  program.Play("look at 0 1.6 1\npicture card");
  driver.GetLog().ExpectError("NOT IMPLEMENTED!");
  user.TeleportToThisUser();
}

}  // namespace
