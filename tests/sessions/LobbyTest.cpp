/*
 * Drives the lobby of a running program by scripts of clicks and expectations, and compares what
 * comes of them with the view models, the platform's replies and the session's globals. The
 * fixture enters the lobby, looks objects up and waits for a session. The platform is made slow or
 * failing by named switches, or by a proxy put in front of it. A switch holds until a test sets it
 * again, so the order of switches and clicks decides what a request meets. The tests of names and
 * of the checksummed list never enter the lobby.
 */
#include "../support/FaultyProxy.h"
#include "../support/WholeProgramTest.h"
#include "collaboration/sessions/lobby/InvitePanel.h"
#include "collaboration/sessions/lobby/LobbyViewModel.h"
#include "collaboration/sessions/lobby/SessionList.h"
#include "collaboration/sessions/lobby/SessionNames.h"
#include "engine/core/World.h"
#include "engine/data/Preferences.h"
#include "shell/ApplicationManager.h"
#include "shell/SessionState.h"
#include "start/BootFilesManager.h"

using namespace brindlow;
using namespace engine;

namespace {

TEST(SessionNames, OnlyARealDateIsRemoved) {
  // A date goes only after an underscore, as a real day with two digits, and only if a name is
  // left: "_05Mar2026" would become empty, and 31 February is no day. "+5" is here because a
  // lenient number parser would take it for 5. Of two dates the last one goes.
  const std::pair<const char*, const char*> cases[] = {
      {"Review_05Mar2026", "Review"},
      {"Teamwork", "Teamwork"},
      {"_05Mar2026", "_05Mar2026"},
      {"Review_31Feb2026", "Review_31Feb2026"},
      {"Review-05Mar2026", "Review-05Mar2026"},
      {"Review_+5Mar2026", "Review_+5Mar2026"},
      {"A_05Mar2026_06Mar2026", "A_05Mar2026"},
  };
  for (const auto& [name, bare] : cases) EXPECT_EQ(SessionNames::RemoveDate(name), bare);
  // An empty name stays empty and doesn't become a bare date.
  EXPECT_EQ(SessionNames::AddDate(""), "");
}

class LobbyTest : public WholeProgramTest {
 protected:
  void Enter() { program.Play("click \"Meet others\"\nwait for \"Create session\"\nwait until idle"); }
  template <class T>
  static T& Find() {
    // The result is dereferenced unchecked, so the object has to exist already, though it may be
    // inactive.
    return *World::Get().Find<T>(Reach::InactiveToo);
  }
  void AwaitSession() {
    driver.WaitFor("the session", [] { return SessionState::Instance().IsInSession(); });
  }
};

// A coroutine that hands its error out through a pointer. Both the list and the error must outlive
// the routine, so the caller has to wait for its end before they go out of scope.
template <class Item>
Routine Refresh(ChecksummedList<Item>* list, std::optional<std::string>* error) {
  *error = (co_await list->Refresh()).error;
}

TEST_F(LobbyTest, AListIsFetchedWhenItsChecksumChangesOrItIsMissing) {
  // The list's callbacks refer to these two variables, and each job gets a copy. A change between
  // two refreshes therefore shows in the next one, while a running job keeps its own reply.
  Reply<std::string> checksum{"A"};
  Reply<std::vector<int>> answer{{}, "down"};
  int fetches = 0;
  ChecksummedList<int> list([&](auto&) { return StartJob([checksum] { return checksum; }); },
                            [&](auto&) { return ++fetches, StartJob([answer] { return answer; }); });
  const auto refresh = [&] {
    std::optional<std::string> error;
    const RoutineHandle routine = StartRoutine(Refresh(&list, &error));
    // Returning sooner would leave the routine with a pointer to an error that is gone.
    driver.WaitFor("the refresh", [&] { return !routine.IsRunning(); });
    return error;
  };
  // A failed fetch must not count as having the items of checksum "A": the next refresh sees the
  // same checksum and has to fetch all the same.
  EXPECT_EQ(refresh(), "down");
  answer = {std::vector{1, 2}};
  EXPECT_EQ(refresh(), std::nullopt);
  EXPECT_EQ(list.Items(), std::vector({1, 2}));

  // The checksum is still "A", so this answer isn't asked for: the count stays at 2, one failed
  // fetch and one that worked.
  answer = {std::vector{3}};
  refresh();
  EXPECT_EQ(fetches, 2);
  // With neither a checksum nor items to be had, the error is reported and the old items stay.
  checksum = {{}, "down"};
  answer = {{}, "down"};
  EXPECT_EQ(refresh(), "down");
  EXPECT_EQ(list.Items(), std::vector({1, 2}));  // as they were
  checksum = {"B"};
  answer = {std::vector{3}};
  EXPECT_EQ(refresh(), std::nullopt);
  EXPECT_EQ(list.Items(), std::vector({3}));
}

TEST_F(LobbyTest, SessionsAndUsersComeInPages) {
  Enter();
  program.Play("click JoinTab\nwait until idle");
  // Seven sessions are one more than the first page takes: Shift 6 stands on the second page
  // without Shift 5, and no page follows.
  std::vector<SessionData> sessions(7);
  for (size_t i = 0; i < sessions.size(); ++i) sessions[i].name = fmt::format("Shift {}", i);
  World::Get().Find<SessionList>()->Show(sessions);
  program.Play(R"(expect disabled "JoinView > Previous"
                  expect no "Shift 6"
                  click "JoinView > Next"
                  expect "Shift 6"
                  expect no "Shift 5"
                  expect disabled "JoinView > Next"
                  click CreateTab)");

  std::vector<UserProfile> users(10);
  for (size_t i = 0; i < users.size(); ++i) users[i] = {.Id = Guid::New(), .Email = fmt::format("user{}@site", i)};
  InvitePanel& invites = Find<InvitePanel>();
  invites.SetProfiles(users);
  program.Play("click \"All Users\"\nclick \"InviteList > Next\"\nexpect \"Page: 2 of 2\"");
  // Inviting everybody is a flag of its own. The list of ids stays empty then, so whoever reads
  // the ids has to ask for the flag first.
  EXPECT_TRUE(invites.IsInviteAll());
  EXPECT_THAT(invites.InviteeIds(), testing::IsEmpty());
  // user9 is chosen on the second page and user1 on the first, so a choice has to outlast the
  // turning of a page.
  program.Play("switch off Everybody\nclick user9\nclick \"InviteList > Previous\"\nclick user1\nclick Done");
  EXPECT_FALSE(invites.IsInviteAll());
  EXPECT_THAT(invites.InviteeIds(), testing::UnorderedElementsAre(users[1].Id.ToText(), users[9].Id.ToText()));
}

TEST_F(LobbyTest, FailuresLeaveItUsable) {
  // The remembered name carries an old date. The lobby has to exchange it for today's, which gives
  // exactly the name that is taken below, and so the expected refusal.
  Preferences::Instance().SetText(LobbyViewModel::SESSION_NAME, "Taken_01Jan2020");
  Enter();
  const std::string taken = SessionNames::AddDate("Taken");
  program.Platform().SetSwitch("silent-sessions", "1");
  // Both requests are waited for, and the test stops if one fails: without a used name the first
  // click would succeed.
  ASSERT_TRUE(WebClientManager::Instance()->CreateSessionAsync("demo", taken, true, {}).Result());
  ASSERT_EQ(WebClientManager::Instance()->SaveSessionAsync(taken, {}, "").Result(), "");
  // Also checks that the progress display is gone, and closes the dialog, so that the next step
  // begins with a usable lobby.
  const auto expectError = [&](const std::string& text) {
    program.Play(fmt::format("expect \"{}\"\nexpect no LobbyProgress\nclick \"ErrorDialog > Close\"", text));
  };

  program.Play("click \"Create session\"");
  expectError("Failed to create session.*has been used before*");

  ApplicationManager::Instance().SetDefaultLayoutDetails("nonsense", "Layout");
  program.Play("switch on DefaultLayout\nclick \"Create session\"");
  expectError("Failed to create session.*nonsense*");

  Find<LobbyViewModel>().OpenSavedSession({.name = "Old", .savedModelId = "nonsense"});
  expectError("Failed to open session.*nonsense*");

  program.Platform().SetSwitch("fail-every", "1");
  program.Play("click JoinTab");
  expectError("Failed to obtain session list.*");
  program.Platform().SetSwitch("fail-every", "0");
  // The session from the beginning is listed after all these failures, without the lobby having
  // been entered again.
  program.Play("click \"JoinView > Refresh\"\nexpect \"JoinView > Taken_*\"");
}

TEST_F(LobbyTest, UsersCanBeInvitedOnceThePlatformIsBack) {
  program.Platform().SetSwitch("fail-status", "502");  // as a proxy answers when it is away
  program.Platform().SetSwitch("fail-every", "1");
  // The message about the sessions is looked for again after the wait, when all requests have had
  // their answers, and is still to be closed then.
  program.Play(R"(click "Meet others"
                  expect "Failed to obtain user profiles.*"
                  click "ErrorDialog > Close"
                  click JoinTab
                  expect "Failed to obtain session list.*"
                  wait until idle
                  expect "Failed to obtain session list.*"
                  click "ErrorDialog > Close")");
  program.Platform().SetSwitch("fail-every", "0");
  // Nothing but the list of sessions is refreshed here, yet the users can be invited afterwards:
  // their profiles have to be obtained again without leaving the lobby.
  program.Play(R"(click "JoinView > Refresh"
                  click CreateTab
                  expect enabled "CreateView > All Users")");
}

class RefusedUsersTest : public LobbyTest {
 protected:
  // The base class and the proxy are complete before this body runs, so the proxy already knows
  // the real platform and has an address to give.
  RefusedUsersTest() { SetDefaultPlatform(proxy.Address()); }
  FaultyProxy proxy{program.Platform().Address(), "/UserProfiles"};
};

TEST_F(RefusedUsersTest, AreToldOfOnceAndNotWithEachListOfSessions) {
  // The last click leaves the lobby, so that the second fault meets a new entry, with a message of
  // its own, and not the state that the first one left behind.
  for (const auto fault : {FaultyProxy::Fault::LogInPage, FaultyProxy::Fault::BadGateway}) {
    proxy.SetFault(fault);
    program.Play(R"(allow error "web page"
                    click "Meet others"
                    expect "Failed to obtain user profiles.*"
                    click "ErrorDialog > Close"
                    click JoinTab
                    wait until idle
                    expect no ErrorDialog
                    click SavedTab
                    wait until idle
                    expect no ErrorDialog
                    click Back)");
  }
}

TEST_F(LobbyTest, ASavedSessionThatSomebodyOpensAtTheSameTimeIsJoined) {
  Enter();
  // The platform looks the running sessions up in two requests. The other program starts this one between the second
  // and the third.
  program.Play("clock real");
  // The wait of 0.6 seconds is one and a half times this delay. It has to fall between two
  // requests, which is why the clock was set to real time.
  program.Platform().SetSwitch("delay", "400");
  Find<LobbyViewModel>().OpenSavedSession({.name = "Review"});
  driver.Wait(0.6);
  WebClientManager::Instance()->CreateSessionAsync("guest", "Review", true, {});
  AwaitSession();
}

TEST_F(LobbyTest, TheDefaultLayoutIsHandedOver) {
  Enter();
  program.Play("clock real\nswitch on DefaultLayout\nclick \"Create session\"");
  AwaitSession();
  const ApplicationManager& hub = ApplicationManager::Instance();
  EXPECT_EQ(MultiUserGlobals::ModelId(), Guid::Parse(hub.DefaultLayoutModelID()));
  EXPECT_EQ(MultiUserGlobals::Experience(), hub.DefaultLayoutExperienceName());
}

TEST_F(LobbyTest, AShareLinkWaitsForNameAndAvatar) {
  program.Platform().SetSwitch("delay", "100");
  const Guid model = Guid::New();
  // The link is opened without entering the lobby first. The delay makes the steps in between last
  // long enough to be seen.
  Find<LobbyViewModel>().OpenSessionFromShareLink(
      {.Name = "Linked", .SavedModelId = model.ToText(), .SavedExperienceName = "Line"});
  program.Play("wait for \"Opening saved session...\"\nexpect no \"Create session\"");
  AwaitSession();
  EXPECT_EQ(MultiUserGlobals::SessionName(), "Linked");
  EXPECT_EQ(MultiUserGlobals::ModelId(), model);
  EXPECT_EQ(MultiUserGlobals::Experience(), "Line");
  // The link has neither a name nor an avatar, so both must have come from the user's own data
  // before the session was joined.
  EXPECT_EQ(MultiUserGlobals::AvatarData().userName, "demo");
  EXPECT_EQ(MultiUserGlobals::AvatarData().eyewear, AvatarEyewear::HMD);
}

}  // namespace
