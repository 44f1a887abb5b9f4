// Every way out asks about all unsaved work, in one question.
#include "../support/LossyRelay.h"
#include "../support/SessionServerProcess.h"
#include "../support/WholeProgramTest.h"
#include "collaboration/sessions/client/NetworkClientMain.h"
#include "collaboration/sessions/lobby/MultiUserGlobals.h"
#include "collaboration/sessions/scene/MultiUserManager.h"
#include "shell/ApplicationManager.h"
#include "shell/RunningSave.h"
#include "shell/SessionState.h"
#include "shell/UnsavedWork.h"
#include "web/WebClientManager.h"

using namespace brindlow;

namespace {

// Drives the whole program with scripts of clicks and takes its ways out, such as leaving the
// layout, closing the window or losing the connection. ExpectQuestion checks which unsaved work
// the question lists and cancels it, so the same work is there for the next way out. The tests
// then go on to really save or discard, with failing requests and a sign-in in between. The last
// two look at how a session ends over a slow connection, and at what is stored with it.
void CloseWindow() {
  engine::Application::Get().RequestEnd({});
}

class LeavingTest : public WholeProgramTest {
 protected:
  struct WayOut {
    const char* name;
    std::function<void()> take;
    // The names have to be spelt as in the list of unsaved work. Handing over keeps "Layout", for
    // example, so the question must not show that entry, while it still shows the checklist and
    // the comment.
    std::vector<const char*> keeps = {};  // what is not lost this way
  };

  // Takes each way out, and stays. All of the work is still there at the end.
  void ExpectQuestion(const std::vector<WayOut>& waysOut, const std::vector<const char*>& unsaved) {
    for (const WayOut& way : waysOut) {
      SCOPED_TRACE(way.name);
      way.take();
      // The way's name is also the name of the picture, so two calls with the same way share one.
      program.Play(fmt::format("wait for SaveQuestion 60\npicture \"{}\"", way.name));
      for (const char* work : unsaved) {
        // The cast makes this compare the texts; two plain pointers would be compared by address.
        const bool isKept = std::ranges::find(way.keeps, std::string_view(work)) != way.keeps.end();
        program.Play(fmt::format("expect {}\"SaveQuestion > {}\"", isKept ? "no " : "", work));
      }
      program.Play("click \"SaveQuestion > Cancel\"\nexpect no SaveQuestion");
    }
  }

  // Turns a script into a step that runs later, when ExpectQuestion takes that way out. It holds a
  // pointer to the test, so it must not outlive it.
  std::function<void()> Play(std::string lines) {
    return [this, lines = std::move(lines)] { program.Play(lines); };
  }
};

constexpr const char* kLeaveLayout = "include layout-cell Miscellaneous LeaveLayout";  // the menu is open

TEST_F(LeavingTest, OfALayoutAlone) {
  // Leaves a recorded path and a new waypoint unsaved besides the layout. The menu is opened
  // because kLeaveLayout needs it.
  program.Play(R"(include open-layout "Second assembly line"
                  include open-paths
                  click "Record new path"
                  click "Start now"
                  wait 1
                  click Complete
                  click "PathPanel > Minimise"
                  include toggle-menu
                  include show-waypoints
                  click "AddViewpoint"
                  click "WaypointsPanel > Minimise")");
  ExpectQuestion({{"leave layout", Play(kLeaveLayout)},
                  {"close window", CloseWindow},
                  {"exit", [] { ApplicationManager::Instance().Exit(); }}},
                 {"Layout", "Waypoints", "Recorded paths"});

  // Whoever turns to something else when asked for a name can still leave.
  for (const char* elsewhere : {"include layout-cell Manage SaveAsNew", "include toggle-menu"}) {
    program.Play(kLeaveLayout);
    // Asking for a name puts the question away. Each of the two detours has to bring it back, or
    // there would be no way left to leave.
    program.Play("click \"SaveQuestion > Save as new\"\nwait for SaveName");
    program.Play(elsewhere);
    program.Play("wait for SaveQuestion\nclick \"SaveQuestion > Cancel\"");
  }
  // The second detour has switched the menu, so it is switched back for the next kLeaveLayout.
  program.Play("include toggle-menu");

  // A save that fails keeps the user there.
  program.Platform().SetSwitch("fail-every", "1");
  // Leaves out the first letter so that it fits both "Error" and "error".
  driver.GetLog().AllowError("rror");
  program.Play(kLeaveLayout);
  // After the failure the layout and the question are still there, and the same button works once
  // requests succeed again. Opening the layout anew shows that the waypoint and the recording were
  // really stored with it.
  program.Play(R"(click "SaveQuestion > Buttons/Save"
                  wait for "SaveQuestion > Failure" 60
                  picture failure
                  expect LayoutRoot
                  platform switch fail-every 0
                  click "SaveQuestion > Buttons/Save"
                  wait until gone LayoutRoot 60
                  include choose-layout "Second assembly line"
                  expect count WaypointMarker 5
                  include open-paths
                  click "Review paths"
                  expect "Recording: *")");
}

TEST_F(LeavingTest, ASaveGoesOnAfterTheSignInThatItNeeds) {
  driver.GetLog().AllowError("rror");
  // The status is set before the failures are switched on, so that the first failing request
  // already answers 401 and leads to the sign-in.
  program.Play(R"(include open-layout "Second assembly line"
                  click "AddComponentPanel > Minimise"
                  platform switch fail-status 401
                  platform switch fail-every 1)");
  program.Play(kLeaveLayout);
  // Save is clicked just once. After the password the layout has to close by itself, which shows
  // that the interrupted save was taken up again.
  program.Play(R"(click "SaveQuestion > Buttons/Save"
                  wait for "SignInDialog > Password" 60
                  picture sign-in
                  platform switch fail-every 0
                  fill "SignInDialog > Password" brindlow
                  key Enter
                  wait until gone LayoutRoot 60
                  expect no SaveQuestion)");

  // As long as this object lives, the program counts as saving, and Exit must not end it.
  const RunningSave running;
  ApplicationManager::Instance().Exit();
  driver.Wait(0.5);  // fails if the program has ended
}

TEST_F(LeavingTest, OfAGuide) {
  // The comment is typed but not sent, and even such a draft counts as unsaved work. The guide is
  // only followed here, so it isn't in the question itself.
  program.Play(R"(click "Work on your own"
                  include choose-guide "Opening the gear unit"
                  include start-guide 1
                  switch on "StepPanel > More"
                  click "StepPanel > Comments"
                  click "CommentsPanel > AddText"
                  fill "CommentsPanel > CommentField" "The cloth is missing.")");
  const auto quit = Play("click \"StepPanel > Quit\"\nclick \"QuitPanel > Yes\"");
  ExpectQuestion({{"quit with a draft", quit}, {"close window", CloseWindow}}, {"Comments on the guide"});
}

TEST_F(LeavingTest, OfAGuideThatIsWritten) {
  program.Play(R"(click "Work on your own"
                  include choose-guide "Opening the gear unit"
                  include start-authoring)");
  ExpectQuestion({{"close window", CloseWindow}, {"exit", [] { ApplicationManager::Instance().Exit(); }}}, {"Guide"});

  // The comment is written in operator mode while the guide is still unsaved, so the question now
  // has to list both.
  program.Play(R"(click "StepPanel > Swap to Operator Mode"
                  switch on "StepPanel > More"
                  click "StepPanel > Comments"
                  click "CommentsPanel > AddText"
                  fill "CommentsPanel > CommentField" "The cloth is missing.")");
  ExpectQuestion({{"close window", CloseWindow}}, {"Guide", "Comments on the guide"});
  // Asks once more for a picture under its own name, since ExpectQuestion has called both earlier
  // ones "close window".
  CloseWindow();
  program.Play("wait for SaveQuestion\npicture guide-and-comments\nclick \"SaveQuestion > Cancel\"");

  // The guide is saved, so it can't be changed behind the question about its comment.
  program.Play(R"(click "StepPanel > Quit"
                  click "QuitPanel > Save"
                  wait for SaveQuestion 60
                  point at "StepPanel > Next"
                  press trigger
                  wait 0.5
                  expect "Step 1"
                  click "SaveQuestion > Cancel"
                  click "StepPanel > Next"
                  expect "Step 2")");
}

TEST_F(LeavingTest, OfASession) {
  driver.GetLog().AllowError("AutoSavedSession Complete");
  // Makes three kinds of unsaved work in one session: the layout, a checklist and a comment.
  program.Play(R"(include open-lobby
                  switch on "DefaultLayout"
                  click "Create session"
                  include wait-for-layout
                  click "AddComponentPanel > Minimise"
                  include open-checklists
                  click "Templates > Handover of a line"
                  click "OpenChecklist > Start new"
                  include name-checklist "Line 2"
                  click "ChecklistsPanel > Minimise"
                  include toggle-menu
                  include open-comments -3
                  click "RecordTab"
                  click "NewText"
                  fill "ReviewPage > TextContainer/Text" "Runs hot"
                  click "CommentsPanel > Minimise"
                  look at 0 1.5 3
                  include toggle-menu)");
  // Losing the connection has to stay last, because it stops the session server that the other
  // ways still need. The test brings in nobody with the id 2; the question comes before the
  // hand-over and is cancelled.
  ExpectQuestion({{"leave layout", Play(kLeaveLayout)},
                  {"hand over", [] { NetworkClientMain::Instance->ChangeHost(engine::ClientId(2)); }, {"Layout"}},
                  {"close window", CloseWindow},
                  {"lost connection", Play(R"(allow error "*"
                                   platform switch kill-sessions 1
                                   wait for "Server Error" 60
                                   click "Error > Close")")}},
                 {"Layout", "Checklist", "Comment"});

  // Giving up the work for a way out that leads nowhere doesn't count for the next one.
  program.Play(R"(include layout-cell Miscellaneous NewLayout
                  click "SaveQuestion > Don't save"
                  expect "Error > New Layout"
                  picture no-new-layout
                  click "Error > Close")");
  // "Don't save" was chosen a moment ago, but no new layout came of it. The layout must therefore
  // be in the question again, and only this second refusal leads back to the lobby.
  program.Play(kLeaveLayout);
  program.Play(R"(expect "SaveQuestion > Layout"
                  click "SaveQuestion > Don't save"
                  wait for "Create session" 60)");
}

// The presenter's head, hands and pointers move all the time.
TEST_F(LeavingTest, AFarAwaySessionIsLeftAtOnce) {
  // Stands above the relay, which needs its port and is taken down before it.
  const SessionServerProcess server;
  LossyRelay relay(server.Port(), 1);
  relay.SetDistance(std::chrono::milliseconds(100));
  // The relay's delay and the stopwatch below run in real time, so the program's clock has to as
  // well.
  program.Play("clock real");
  // Has to be set before the scene is loaded, as it says which session to join. The port is the
  // relay's, so all traffic takes the slow way.
  MultiUserGlobals::SetData({.sessionName = "Far", .port = relay.Port(), .avatar = {.userName = "Ada"}});
  engine::Scenes::Load("MultiUser");
  program.Play("wait for ModelBrowser 30\npush 0.5 0");
  driver.Wait(1);
  MultiUserManager::Instance->ExitSession();
  const engine::Stopwatch watch;
  // Waits well beyond the 5 seconds allowed, so that a slow end is reported with its measured
  // time.
  driver.WaitFor(
      "the end of the connection", [] { return !NetworkClientMain::Instance->IsConnected(); }, 30);
  EXPECT_LT(watch.Seconds(), 5) << "it has waited in vain until it gave up";
}

TEST_F(LeavingTest, ASessionWithCommentsIsStoredWithTheLayoutThatIsSavedOnClosingTheWindow) {
  driver.GetLog().AllowError("AutoSavedSession Complete");
  program.Play(R"(include open-lobby
                  switch on "DefaultLayout"
                  click "Create session"
                  include wait-for-layout
                  click "AddComponentPanel > Minimise"
                  include open-comments -3
                  click "RecordTab"
                  click "NewText"
                  fill "ReviewPage > TextContainer/Text" "Runs hot")");
  std::optional<RunningSave> running;  // so that the program doesn't end
  engine::Object listener;
  // Has to be added before the window is closed. Once leaving begins, it starts a save that never
  // finishes, which leaves time to ask the platform what was stored. The listener is declared
  // after running and so goes first, and the callback refers to nothing that is gone.
  UnsavedWork::Instance().Leaving.Add(&listener, [&running] { running.emplace(); });
  CloseWindow();
  program.Play(R"(click "SaveQuestion > Save as new"
                  fill "SaveName > Field" "Variant B"
                  key Enter
                  click "SaveName > Save")");
  // Finds the stored session by the name of the current one. It gives an empty text while there is
  // none, so the wait below goes on until the session is stored and names "Variant B" as its
  // layout.
  const auto storedLayout = [] {
    const auto sessions = WebClientManager::Instance()->GetSavedSessionsAsync(true).Result();
    const auto stored = std::ranges::find(*sessions.Result, SessionState::Instance().SessionName(), &SessionData::name);
    return stored == sessions.Result->end() ? "" : stored->savedExperienceName;
  };
  driver.WaitFor(
      "the session", [&] { return storedLayout() == "Variant B"; }, 60);
}

}  // namespace
