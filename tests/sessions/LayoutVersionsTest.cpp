// Which version of a layout people get who join its session, and what they wait for.
#include <gmock/gmock.h>

#include <ctime>
#include <sstream>

#include "../support/Participant.h"
#include "../support/PlatformProcess.h"
#include "../support/SessionServerProcess.h"
#include "collaboration/sessions/client/RoleChange.h"
#include "layout/editing/ProductionLayoutManager.h"
#include "protocol/UserNetworkBehaviour.h"
#include "shell/SessionState.h"
#include "ui/menu/InteractionMenuManager.h"
#include "ui/messages/QuestionDialogViewModel.h"

using namespace brindlow;

namespace {

// Also over a colleague's version, if the question about that comes.
std::string Save(WholeProgram& program) {
  // Stays empty until the callback has run, which tells "still saving" from "failed". The callback
  // writes to this local variable, so the function has to wait for it before it returns.
  std::optional<bool> isSaved;
  bool isAsked = false;
  ProductionLayoutManager::Instance->SaveCurrentExperience(
      false, [&](bool wasSaved) { isSaved = wasSaved; }, false);
  // Is called again and again while waiting, so it can answer the question at whatever moment it
  // appears and remember that it did.
  const auto hasEnded = [&] {
    if (engine::World::Get().FindObject("NewerCopy")) {
      isAsked = true;
      InteractionMenuManager::Instance->NewerCopyDlg()->Yes();
    }
    return isSaved.has_value();
  };
  program.Driver().WaitFor("the save", hasEnded, 60);
  return !*isSaved ? "failed" : isAsked ? "saved after a question" : "saved";
}

// Puts the same package back under the same id. The content doesn't change, so what people notice
// is only that there is a newer save.
void SaveFromOutside() {
  const auto file = Managers::Get<FileCacheManager>()->RequestExperience(sample_layout::kHall, sample_layout::kId, "");
  const std::string package = engine::ReadFile(file.value());
  sample_layout::Replace({package.begin(), package.end()});
}

// Carries out what the test sends with Ask: a word, and for some a number. The number is a port
// for "join", a client id for "hand-over" and the seconds of a date for "save-slow". Requests
// without a result answer with an empty text.
std::string Answer(WholeProgram& program, const std::string& request) {
  std::string verb;
  int port = 0;
  std::istringstream(request) >> verb >> port;
  if (verb == "join") Participant::Join(program, "Ada", port);
  if (verb == "lose-zones") Participant::WayToPlatform().SetFault(FaultyProxy::Fault::DatesWithoutZone);
  if (verb == "allow-errors") program.Driver().GetLog().AllowError("");
  if (verb == "save") return Save(program);
  if (verb == "save-outside") SaveFromOutside();
  if (verb == "save-slow") {  // as an older program does, whose clock is years behind
    SaveFromOutside();
    // The number becomes the seconds as it is, so it needs two digits: "save-slow 10" reports
    // 2020-01-01 00:00:10.
    ApplicationManager::Instance().LayoutActionListener()->UpdateLayoutSaveInfo(
        sample_layout::kName, sample_layout::kId.ToText(), fmt::format("2020-01-01 00:00:{}", port), true);
  }
  if (verb == "id") return std::to_string(NetworkClientMain::LocalUser()->ClientID());
  if (verb == "hand-over") NetworkClientMain::Instance->ChangeHost(port);
  if (verb == "presents") return SessionState::Instance().IsPresenter() ? "yes" : "";
  // The message comes first, as it counts even if the layout is there. An empty answer means
  // neither yet, and the test asks again.
  if (verb == "sees") return IsWaitingForSave() ? "a message" : Participant::IsUpToDate() ? "the layout" : "";
  return "";
}

class LayoutVersionsTest : public testing::Test {
 protected:
  // Changes the zone of the whole process, and tzset makes the C library read it again. Returning
  // the name lets a member's initialiser do this between the start of two participants.
  static std::string Zone(const char* name) {
    setenv("TZ", name, 1);
    tzset();
    return name;
  }
  void Join(const Participant& user) const { user.Ask(fmt::format("join {}", server.Port())); }
  // Asks every 100 milliseconds for up to a minute. It returns the last answer even if it is the
  // wrong one, so that the failed comparison shows what was seen.
  static std::string AnswerOf(const Participant& user, const char* question, const std::string& expected) {
    std::string answer;
    for (const engine::Stopwatch watch; answer != expected && watch.Seconds() < 60;
         std::this_thread::sleep_for(std::chrono::milliseconds(100)))
      answer = user.Ask(question);
    return answer;
  }
  static std::string WhatIsSeenBy(const Participant& user, const std::string& expected) {
    return AnswerOf(user, "sees", expected);
  }
  static void HandOver(const Participant& presenter, const Participant& next) {
    presenter.Ask("hand-over " + next.Ask("id"));
    ASSERT_EQ(AnswerOf(next, "presents", "yes"), "yes");
  }

  const PlatformProcess platform = PlatformProcess::WithSamples();
  // Members are initialised in the order of declaration, so each zone has to stand above the
  // participants it is meant for. The sign in TZ is reversed: JST-9 is nine hours ahead of UTC and
  // NST3:30 is three and a half behind. Noon for Ada is 23:30 of the day before for the others.
  const std::string inTokyo = Zone("JST-9");
  const Participant ada{Answer, platform.Address()};
  const std::string inNewfoundland = Zone("NST3:30");
  const Participant bo{Answer, platform.Address()}, cy{Answer, platform.Address()};
  const SessionServerProcess server;
};

TEST_F(LayoutVersionsTest, PeopleInOtherTimeZonesSeeTheLayoutWhereThePlatformsDatesNameNone) {
  for (const Participant* user : {&ada, &bo, &cy}) user->Ask("lose-zones");
  Join(ada);
  ASSERT_EQ(WhatIsSeenBy(ada, "the layout"), "the layout");
  ASSERT_EQ(ada.Ask("save"), "saved");
  Join(bo);
  EXPECT_EQ(WhatIsSeenBy(bo, "the layout"), "the layout");

  // The version on the platform is now newer than the one in the session, so Cy has to wait until
  // the presenter saves again.
  cy.Ask("save-outside");
  Join(cy);
  EXPECT_EQ(WhatIsSeenBy(cy, "a message"), "a message");
  ASSERT_EQ(ada.Ask("save"), "saved");
  EXPECT_EQ(WhatIsSeenBy(cy, "the layout"), "the layout");

  // Bo saves over Ada's version without a question, as it belongs to the session. The save from
  // outside after the next hand-over does raise one.
  HandOver(ada, bo);
  EXPECT_EQ(bo.Ask("save"), "saved");
  HandOver(bo, ada);
  cy.Ask("save-outside");
  EXPECT_EQ(ada.Ask("save"), "saved after a question");
}

TEST_F(LayoutVersionsTest, ASaveLetsEverybodyInWhateverThePresentersClockSays) {
  Join(ada);
  ASSERT_EQ(WhatIsSeenBy(ada, "the layout"), "the layout");
  ada.Ask("save-slow 10");
  Join(bo);
  EXPECT_EQ(WhatIsSeenBy(bo, "a message"), "a message");
  // This date is still years behind, but the save behind it is new, and Bo is let in.
  ada.Ask("save-slow 20");
  EXPECT_EQ(WhatIsSeenBy(bo, "the layout"), "the layout");

  // The third request of a save asks for its date.
  ASSERT_EQ(ada.Ask("save"), "saved after a question");
  ada.Ask("allow-errors");
  // The save itself succeeds and just its date is missing, which must not keep Cy out.
  platform.SetSwitch("fail-every", "3");
  ASSERT_EQ(ada.Ask("save"), "saved");
  // Has to come before Cy joins, or every third request of the join would fail as well.
  platform.SetSwitch("fail-every", "0");
  Join(cy);
  EXPECT_EQ(WhatIsSeenBy(cy, "the layout"), "the layout");
}

}  // namespace
