/*
 * Runs a whole program without a display inside the test and works it through its Driver, by
 * direct calls or by scripts. The fixture builds a panel with a button and an input field, whose
 * click count and text show what reached them. Direct calls report failure by throwing
 * DriverFailure; Play turns that, and the faults of a script that can't be read, into a text to
 * compare. PlayInput feeds lines through a pipe in place of standard input and gives back what was
 * printed. The last tests check the reading of scripts on its own, without a program.
 */
#include "engine/driver/Driver.h"

#include <unistd.h>

#include <fstream>
#include <sstream>

#include <gmock/gmock.h>

#include "../../support/StartProgram.h"
#include "../../support/TempFolder.h"
#include "engine/app/PlainRig.h"
#include "engine/core/Log.h"
#include "engine/devices/Devices.h"
#include "engine/driver/Script.h"
#include "engine/math/Math.h"
#include "engine/render/Camera.h"
#include "engine/ui/Widgets.h"

using namespace engine;
using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

namespace {

// A whole program without a display, and a panel in front of the person.
class DriverTest : public testing::Test {
 protected:
  void SetUp() override {
    // With a fixed step, each frame counts as 1/60 s on the program's clock, however long it
    // really takes.
    application = StartProgram({.pictures = pictures.Path(), .size = {640, 360}, .fixedStep = 1.0 / 60});
    PlainRig::Make();
    Canvas& panel = widgets::MakeCanvas("Panel", {800, 500});
    panel.Owner().SetPosition({0, 1.5f, 1.5f});
    widgets::MakePanel(panel.Owner());
    SceneObject& column = widgets::MakeColumn(panel.Owner(), 16, Margins{24}).Owner();
    RectOf(column).Stretch();
    // Tests get this button by World::Find<Button>, which names no object, so a second button here
    // could be found in its place.
    Button& button = widgets::MakeButton(column, "Load model");
    button.Clicked.Add(&button, [this] { clicks++; });
    field = &widgets::MakeInputField(column, "Name of the pump");
    application->RunFrame();
  }

  // Why it failed; empty when it didn't.
  std::string Play(const std::string& text) {
    std::string fault;
    try {
      // A script with a fault in it yields nothing, so none of its commands are played.
      if (const auto script = Script::Read(text, "test", fault)) script->Play(application->GetDriver());
    } catch (const DriverFailure& failure) {
      fault = failure.what();
    }
    return fault;
  }

  // Plays what arrives on standard input until it ends, and gives the answers.
  std::string PlayInput(const std::string& lines, std::chrono::milliseconds pauseAfterwards = {}) {
    int ends[2];
    EXPECT_EQ(pipe(ends), 0);
    // Standard input stays this pipe after the call; a test can read from it what the script left
    // over.
    dup2(ends[0], STDIN_FILENO);
    close(ends[0]);
    // Writes from a thread of its own while the script plays. Closing the writing end is what ends
    // the input, so the pause before it keeps the driver waiting for a line that doesn't come. The
    // thread joins when the function returns, before the variables it refers to are gone.
    const std::jthread writer([&] {
      EXPECT_EQ(write(ends[1], lines.data(), lines.size()), std::ssize(lines));
      std::this_thread::sleep_for(pauseAfterwards);
      close(ends[1]);
    });
    testing::internal::CaptureStdout();
    std::string fault;
    Script::Load("-", fault)->Play(application->GetDriver(), [](auto&) { return ""; });
    return testing::internal::GetCapturedStdout();
  }

  // Declared before the application, so the folder is still there while the program shuts down.
  const TempFolder pictures;
  std::unique_ptr<Application> application;
  Ref<InputField> field;
  int clicks = 0;
};

TEST_F(DriverTest, PressesTypesAndTakesPictures) {
  // One click names no hand and the other the left one; both must arrive, hence two clicks. The
  // backslashes belong to the script, where \" stands for a quotation mark within a text.
  EXPECT_EQ("", Play(R"(
    look at Panel                # the middle of it
    click "Load model"
    click "Load model" left
    click "Name of the pump"
    type "P-101 \"east\""
    picture panel
  )"));
  EXPECT_EQ(clicks, 2);
  EXPECT_EQ(field->Text(), "P-101 \"east\"");
  // The head looks at the middle of the panel, so the picture's centre shows the panel and its
  // corner the sky.
  const Image picture = Image::Load(pictures / "panel.png");
  ASSERT_EQ(picture.Width(), 640);
  EXPECT_NE(picture.At(320, 180).r, picture.At(10, 10).r) << "the panel stands out from the sky";
}

TEST_F(DriverTest, StandsOnTheFloorItIsTold) {
  Driver& driver = application->GetDriver();
  const float eyes = Camera::Main()->Owner().Position().y;
  // First a floor at 3, then one at 0: the eyes must return to their old height, so StandAt has to
  // set the height instead of adding to it.
  for (const Vec3 feet : {Vec3(1, 3, 0), Vec3(2, 0, 1)}) {
    driver.StandAt(feet);
    EXPECT_LT(glm::distance(Camera::Main()->Owner().Position(), feet + Vec3(0, eyes, 0)), 1e-4f);
  }
}

TEST_F(DriverTest, AFailureTellsWhatWasOnScreen) {
  Driver& driver = application->GetDriver();
  driver.LookAt("Panel");
  try {
    // The time-out is short because it is meant to run out. The failure must then name what was
    // awaited, list what could be read instead, and leave a picture.
    driver.WaitUntilShown("Save model", 0.05f);
    FAIL() << "it waited for something that is not there";
  } catch (const DriverFailure& failure) {
    EXPECT_THAT(failure.what(), AllOf(HasSubstr("waited 0.05 s for \"Save model\""), HasSubstr("\"Load model\""),
                                      HasSubstr("failure.png")));
  }
  EXPECT_TRUE(std::filesystem::exists(pictures / "failure.png"));
}

TEST_F(DriverTest, TellsTextsAsTheyAreRead) {
  Driver& driver = application->GetDriver();
  // The tag b only formats and is not read, but an unknown tag is shown as it stands and so
  // belongs to the text.
  widgets::MakeText(field->Owner(), "Flow <b>P-101</b> <unknown>");
  driver.LookAt("Panel");
  EXPECT_TRUE(driver.IsShown("Flow P-101 <unknown>"));
  field->SetContentType(ContentType::Password);
  field->SetText("secret");
  // Six dots for the six letters: the description gives what a person sees, not what the field
  // holds.
  EXPECT_THAT(driver.DescribeScreen(), AllOf(HasSubstr("••••••"), Not(HasSubstr("secret"))));
}

TEST_F(DriverTest, DoesNotPointThroughWalls) {
  Canvas& wall = widgets::MakeCanvas("Wall", {2000, 2000});
  // Between the person and the panel, which is at z = 1.5, and large enough to cover it.
  wall.Owner().SetPosition({0, 1.5f, 1});
  widgets::MakePanel(wall.Owner());
  EXPECT_THROW(application->GetDriver().Click("Load model"), DriverFailure);
  EXPECT_EQ(clicks, 0);
}

TEST_F(DriverTest, AHandDoesNotChaseWhatItPresses) {
  Driver& driver = application->GetDriver();
  SceneObject& part = *World::Get().Create("Part");
  part.SetPosition({1, 1, 2});
  driver.PointAt("Part");
  const auto hand = [] { return Devices::Get().Current().Controller(Hand::Right).aim.pose.rotation; };
  const Quat before = hand();
  // Moves the part 0.1 sideways in each frame, so a hand that followed it during the press would
  // turn by far more than the 0.01 degrees allowed.
  World::Get().AddStep(Phase::Update, &part, [&] { part.SetPosition(part.Position() + Vec3(0.1f, 0, 0)); });
  driver.Press(Driver::Button::Trigger);
  EXPECT_LT(AngleBetween(before, hand()), 0.01f);
}

// Losing the controller while the trigger is held must release the button without clicking it. The
// full press afterwards clicks without another PointAt, so the hand has kept its aim.
TEST_F(DriverTest, ALostControllerLetsGo) {
  Driver& driver = application->GetDriver();
  driver.PointAt("Load model");
  driver.Hold(Driver::Button::Trigger);
  driver.LoseController(Hand::Right);
  EXPECT_EQ(clicks, 0) << "letting go is no click";
  driver.FindController(Hand::Right);
  driver.Press(Driver::Button::Trigger);
  EXPECT_EQ(clicks, 1);
}

// Quitting during the last command is no failure of the script, so Play gives an empty text. Any
// attempt to run on after that throws ProgramEnded.
TEST_F(DriverTest, TheLastCommandMayEndTheProgram) {
  World::Get().Find<Button>()->Clicked.Add(field, [this] { application->Quit(); });
  EXPECT_EQ("", Play("click \"Load model\""));
  EXPECT_THROW(application->GetDriver().Wait(1), ProgramEnded);
}

TEST_F(DriverTest, ExpectationsHoldOrSayWhatIsSo) {
  SceneObject& column = *field->Owner().Parent();
  widgets::MakeToggle(column, "Ghost");
  widgets::MakeSlider(column, 0, 1, 0).Owner().SetName("Speed");
  World::Get().Create("Pump")->SetPosition({1, 2, 3});
  // Commands and expectations build on each other: the click on Ghost turns it on between the two
  // checks of it. Pump at z = 3 passes for 3.1 since 0.1 is within 0.2; further down the same
  // position fails without that allowance. The pattern "P-*1" fits the P-101 filled in before.
  EXPECT_EQ("", Play(R"(
    fill "Name of the pump" "P-101"
    expect off Ghost
    click "Panel > Ghost"
    slide Speed to 0.75
    remember Pump
    expect on Ghost
    expect enabled "Load*"
    expect value Speed 0.75 within 0.02
    expect text Panel "P-*1"
    expect no "Pump > Ghost"
    expect position Pump 1 2 3.1 within 0.2
    expect moved Pump by 0 0 0
  )"));
  // One script would stop at its first failure, and each takes its whole time-out.
  EXPECT_THAT(Play("expect position Pump 1 2 3.1"),
              AllOf(HasSubstr("test:1"), HasSubstr("Pump is at 1.000 2.000 3.000")));
  // The toggle is still on from the script above; what one Play changes stays for the next within
  // a test.
  EXPECT_THAT(Play("expect off Ghost"), HasSubstr("is on"));
  EXPECT_THAT(Play("expect text Panel P-102"), HasSubstr("\"P-101\""));
}

TEST_F(DriverTest, WhatIsFadedOutIsNotThere) {
  // The group's alpha counts for everything inside the panel, so the button is not shown although
  // nothing about it changed.
  World::Get().FindObject("Panel")->Add<CanvasGroup>()->SetAlpha(0);
  EXPECT_FALSE(application->GetDriver().IsShown("Load model"));
}

TEST_F(DriverTest, HandsMoveAndTwistWithTheirButtonsHeld) {
  // The left hand goes to (0, 1, 1) and then 0.5 to the right. A twist of 270 degrees about z is
  // the same rotation as -90. The two squeezes add up to 2 only if both grips are still fully held
  // after the moves.
  EXPECT_EQ("", Play("hold grip both\nmove hand to 0 1 1 left\nmove hand by 0.5 0 0 left\ntwist 0 0 270 left"));
  const ControllerState& left = Devices::Get().Current().Controller(Hand::Left);
  EXPECT_LT(glm::distance(left.grip.pose.position, Vec3(0.5f, 1, 1)), 1e-4f);
  EXPECT_LT(AngleBetween(left.grip.pose.rotation, FromAngles({0, 0, -90})), 0.1f);
  EXPECT_EQ(left.squeeze + Devices::Get().Current().Controller(Hand::Right).squeeze, 2);
}

TEST_F(DriverTest, OnlyAnnouncedErrorsAreInOrder) {
  World::Get().Find<Button>()->Clicked.Add(field, [] { Log::Error("The disk is full"); });
  EXPECT_THAT(Play("wait 0.1\nclick \"Load model\""), AllOf(HasSubstr("test:2"), HasSubstr("The disk is full")));
  EXPECT_EQ("", Play("expect error \"disk * full\"\nclick \"Load model\""));
  EXPECT_THAT(Play("expect error \"no network\"\nclick \"Load model\""), HasSubstr("never logged"));
}

TEST_F(DriverTest, AnswersEachLineOfItsInputAndGoesOn) {
  World::Get().Find<Button>()->Clicked.Add(field, [] { Log::Error("The disk is full"); });
  // Unlike a script from a text, the input goes on after a failed line. The click fails because of
  // the logged error, yet it did press the button, so clicks is 1. After restart nothing more is
  // read, so "screen" gets no answer.
  const std::string answers = PlayInput(
      "look at Panel\n"
      "clik \"Load model\"\n"
      "wait for \"Save model\" 0.05\n"
      "click \"Load model\"\n"
      "expect \"Load model\"\n"
      "restart\n"
      "screen\n");
  EXPECT_THAT(answers, testing::MatchesRegex("done\n"
                                             "failed: there is no command \"clik\"\n"
                                             "On screen:\n.*\"Load model\".*failure.png\n"
                                             "failed: wait for [^\n]*: waited 0.05 s for \"Save model\" to show\n"
                                             "On screen:\n.*\n"
                                             "failed: click [^\n]*: The disk is full\n"
                                             "done\n"
                                             "done\n"));
  EXPECT_EQ(clicks, 1);
  char rest[16] = {};
  // The driver must not read ahead of the line it is on, or these bytes would be in its buffer and
  // no longer in the pipe.
  EXPECT_GT(read(STDIN_FILENO, rest, sizeof rest - 1), 0);
  EXPECT_STREQ(rest, "screen\n") << "it belongs to the next program";
}

TEST_F(DriverTest, StandsStillUntilALineComesExceptInRealTime) {
  int frames = 0;
  World::Get().AddStep(Phase::Update, field, [&] { frames++; });
  // The input stays open for 200 ms without a line. On its own clock the program must not run a
  // frame in that time; in real time it goes on, and the low bound of 2 leaves room for slow
  // machines.
  PlayInput("clock own\n", std::chrono::milliseconds(200));
  EXPECT_EQ(frames, 0);
  PlayInput("clock real\n", std::chrono::milliseconds(200));
  EXPECT_GT(frames, 2);
}

TEST_F(DriverTest, ASlowJobIsNoTimeOut) {
  // Out of lockstep, frames don't wait for jobs. The job takes 0.6 s and the time-out is 0.1 s, so
  // the wait only succeeds if the program's clock doesn't use up the time-out while the job is
  // running.
  application->GetDriver().SetLockstep(false);
  const auto job = StartJob([] { std::this_thread::sleep_for(std::chrono::milliseconds(600)); });
  const Stopwatch watch;
  const double start = Clock::Now();
  application->GetDriver().WaitFor(
      "the job", [&] { return job.IsComplete(); }, 0.1f);
  EXPECT_LT(Clock::Now() - start, watch.Seconds() + 0.1) << "the program's clock ran ahead of the job";
}

TEST_F(DriverTest, InLockstepWorkTakesAsManyFramesOnAnyMachine) {
  Driver& driver = application->GetDriver();
  for (const int milliseconds : {0, 100}) {
    const auto pause = [=] { std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds)); };
    std::optional<Job<void>> job;
    // Starts the job within a frame. Even the job that takes no time must not seem complete in
    // that same frame, though 20 ms pass; after two frames the one of 100 ms must be complete as
    // well. So the number of frames decides, not the speed of the machine.
    OnMainThread([&] {
      job = StartJob(pause);
      std::this_thread::sleep_for(std::chrono::milliseconds(20));
      EXPECT_FALSE(job->IsComplete());
    });
    driver.RunFrames(2);
    EXPECT_TRUE(job->IsComplete());

    // For the same reason a slice of time is not spent by real time passing, even after 100 ms.
    const TimeSlice slice(1);
    pause();
    EXPECT_FALSE(slice.IsSpent());
  }
}

TEST_F(DriverTest, IdleMeansNoSlicedWorkEither) {
  // There is no job here, only a routine that offers to pause at each of its 5000 steps.
  // WaitUntilIdle must wait for its end too.
  const auto work = []() -> Routine {
    TimeSlice slice(1);
    for (int step = 0; step < 5000; ++step) co_await slice;
  };
  const RoutineHandle working = StartRoutine(work());
  application->GetDriver().WaitUntilIdle();
  EXPECT_FALSE(working.IsRunning());
}

TEST_F(DriverTest, AFrameThatBlocksCountsAsLong) {
  Driver& driver = application->GetDriver();
  OnMainThread([] { std::this_thread::sleep_for(std::chrono::milliseconds(50)); });
  driver.RunFrames(3);
  // In milliseconds of real time: a fixed step would count only about 17 for the frame that sleeps
  // for 50.
  EXPECT_GT(driver.Meter().Longest(), 45);
}

// Reading goes on after a wrong line, so one attempt names them all. Only the first line is right,
// and it must not be mentioned. The script has to stay below ten lines, since "a.script:1" would
// also be found in "a.script:10".
TEST(ScriptTest, NamesEveryLineThatIsWrong) {
  std::string fault;
  EXPECT_FALSE(Script::Read("wait 1\njump\npress thumb\nlook at\npush 2 0\ntype \"open\nwait 1 2\nkey Space",
                            "a.script", fault));
  for (const char* line : {"a.script:2: there is no command \"jump\"", "a.script:3: there is no button \"thumb\"",
                           "a.script:4:", "a.script:5:", "a.script:6: a quotation mark is missing",
                           "a.script:7: too much", "a.script:8: there is no key \"Space\""})
    EXPECT_THAT(fault, HasSubstr(line));
  EXPECT_THAT(fault, testing::Not(HasSubstr("a.script:1")));
}

TEST(ScriptTest, EveryCommandIsExplained) {
  std::ifstream file(SOURCE_FOLDER "/docs/driver.md");
  std::ostringstream page;
  page << file.rdbuf();
  std::string text = page.str();
  std::erase(text, '\\');  // a table's | is written \|
  // Each usage must stand in the page word for word between backquotes. If the page can't be
  // opened, the text is empty and every usage fails.
  for (const std::string& usage : Script::Usages()) EXPECT_THAT(text, HasSubstr("`" + usage + "`"));
}

}  // namespace
