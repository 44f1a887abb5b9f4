/*
 * Runs the whole application frame by frame against a simulated headset runtime, with a single
 * button that counts its clicks. The tests take the headset away, crash, close or freeze its
 * runtime, and send signals to the process, then check whether the program goes on, finds the
 * headset again or ends. A click through the hand's trigger is the usual proof that input works
 * from end to end.
 */
#include "engine/app/Application.h"

#include <csignal>

#include <gmock/gmock.h>

#include "../../support/TempFolder.h"
#include "../devices/HeadsetRuntime.h"
#include "engine/app/PlainRig.h"
#include "engine/devices/Devices.h"
#include "engine/driver/Driver.h"
#include "engine/ui/Widgets.h"

using namespace engine;

namespace {

// The whole program with a headset, a panel before it, and a hand that points at the panel's button.
class ApplicationTest : public testing::Test {
 protected:
  void SetUp() override { Start(); }
  // Can be called again after a test has changed the headset. The old application is reset first,
  // so two are not alive together. The hand and the panel share the height 1.5 and the button
  // fills the panel, so the hand points at it without further aiming.
  void Start() {
    application.reset();
    testruntime::Controller& hand = headset->Hand(1);
    hand.aim.position = {0, 1.5f, 0};
    ApplicationOptions options;
    options.withDisplay = false;
    std::string fault;
    application = Application::Start(options, fault);
    ASSERT_TRUE(application) << fault;
    PlainRig::Make();
    Canvas& panel = widgets::MakeCanvas("Panel", {800, 500});
    panel.Owner().SetPosition({0, 1.5f, 1.5f});
    Button& button = widgets::MakeButton(panel.Owner(), "Start");
    RectOf(button.Owner()).Stretch();
    button.Clicked.Add(&button, [this] { clicks++; });
    RunFrames(10);
  }
  // The application ends before the faults are collected, so mistakes it makes while shutting down
  // count as well.
  void TearDown() override {
    application.reset();
    EXPECT_THAT(headset->TakeFaults(), testing::IsEmpty());
  }

  // A failed assertion leaves only this helper; the calling test carries on.
  void RunFrames(int count) {
    for (int i = 0; i < count; i++) ASSERT_TRUE(application->RunFrame());
  }
  // The click comes with the release, so the trigger goes to 1 and back to 0, with two frames each
  // for the program to notice.
  void Click() {
    for (float trigger : {1.0f, 0.0f}) {
      headset->Hand(1).trigger = trigger;
      RunFrames(2);
    }
  }

  // Declared before the application, so it is constructed earlier and destroyed later.
  HeadsetRuntime headset;
  std::unique_ptr<Application> application;
  int clicks = 0;
};

TEST_F(ApplicationTest, APersonWithAHeadsetSeesAndPressesTheButton) {
  Click();
  EXPECT_EQ(clicks, 1);
  int width = 0, height = 0;
  const std::vector<uint8_t> left = headset->Picture(0, width, height);
  const std::vector<uint8_t> right = headset->Picture(1, width, height);
  const auto brightness = [&](const std::vector<uint8_t>& picture, int x, int y) {
    // Reads the first of four bytes per pixel; with a width of 100, the pixel (3, 2) is at 4 * (2
    // * 100 + 3) = 812. Row height - 5 shows the sky, so rows count from the bottom.
    return picture[static_cast<size_t>(4 * (y * width + x))];
  };
  ASSERT_EQ(left.size(), static_cast<size_t>(4 * width * height));
  EXPECT_LT(brightness(left, width / 2, height / 3), brightness(left, width / 2, height - 5))
      << "the panel is darker than the sky";
  EXPECT_NE(left, right) << "each eye has its own view";
}

TEST_F(ApplicationTest, APressInTheSystemsMenuClicksNothingBehindIt) {
  headset->SetSystemMenu(true);
  RunFrames(2);
  // The press begins while the menu is open and is released after it has closed. That release must
  // not count, but the next full click must.
  headset->Hand(1).trigger = 1;
  RunFrames(2);
  headset->SetSystemMenu(false);
  RunFrames(3);
  headset->Hand(1).trigger = 0;
  RunFrames(2);
  EXPECT_EQ(clicks, 0);
  Click();
  EXPECT_EQ(clicks, 1);
}

TEST_F(ApplicationTest, GoesOnWithoutTheHeadset) {
  headset->Hand(1).trigger = 1;
  RunFrames(2);
  headset->LoseSession();
  RunFrames(3);
  EXPECT_EQ(clicks, 0) << "what was held is let go without a click";
  EXPECT_EQ(Devices::Get().Current().GetPresence(), XrDevice::Presence::Focused);
  application->GetDriver().Click("Start");
  EXPECT_EQ(clicks, 1);
}

TEST_F(ApplicationTest, ALostHeadsetComesBack) {
  headset->LoseSession();
  RunFrames(3);
  EXPECT_FALSE(Devices::Get().Current().HasDisplay());
  headset->SetConnected(true);
  while (!Devices::Get().Current().HasDisplay()) RunFrames(1);  // until the test's time-out
  RunFrames(10);
  Click();
  EXPECT_EQ(clicks, 1);
}

TEST_F(ApplicationTest, AHeadsetComesBackAfterItsRuntimeCrashedInTheMiddleOfAFrame) {
  headset->CrashInNextFrame();
  RunFrames(3);
  EXPECT_FALSE(Devices::Get().Current().HasDisplay());
  while (!Devices::Get().Current().HasDisplay()) RunFrames(1);  // until the test's time-out
  // One instance came from the start and the second from the recovery: after a crash the old
  // instance is of no more use.
  EXPECT_EQ(headset->InstancesMade(), 2);
  RunFrames(10);
  Click();
  EXPECT_EQ(clicks, 1);
}

TEST_F(ApplicationTest, AHeadsetThatComesLaterIsFoundThroughOneInstance) {
  application.reset();
  // Also restarts the count of instances, as the expected 1 leaves out the one that SetUp caused.
  headset->Reset();
  headset->SetConnected(false);
  Start();
  headset->SetConnected(true);
  while (!Devices::Get().Current().HasDisplay()) RunFrames(1);
  EXPECT_EQ(headset->InstancesMade(), 1);
}

TEST_F(ApplicationTest, ARuntimeThatWasClosedTwiceIsNotStartedAgain) {
  // Measures real time rather than frames, because the wait for a new attempt to connect passes in
  // real time.
  const auto runFor = [&](double seconds) {
    for (const Stopwatch watch; watch.Seconds() < seconds;) RunFrames(1);
  };
  headset->CloseRuntime();
  RunFrames(3);
  EXPECT_FALSE(Devices::Get().Current().HasDisplay());
  while (!Devices::Get().Current().HasDisplay()) RunFrames(1);  // a lost headset comes back once
  EXPECT_EQ(headset->InstancesMade(), 2);
  // The second closing is final. Six seconds would give the program time to reconnect, yet the
  // count stays at 2 and the instance is released.
  headset->CloseRuntime();
  runFor(6);
  EXPECT_EQ(headset->InstancesMade(), 2);
  EXPECT_FALSE(headset->HasInstance()) << "the run-time can close";
}

TEST_F(ApplicationTest, ARuntimeThatStartsLaterIsFound) {
  application.reset();
  headset->Reset();
  // As when a run-time makes itself the active one: the file that names it appears.
  const TempFolder folder;
  // The path is read before the variable is pointed at a file that doesn't exist yet. The 2.5
  // seconds that follow show that the program searches in vain until the file appears.
  const std::filesystem::path real = std::filesystem::absolute(std::getenv("XR_RUNTIME_JSON"));
  setenv("XR_RUNTIME_JSON", (folder / "active.json").c_str(), 1);
  Start();
  for (const Stopwatch watch; watch.Seconds() < 2.5;) RunFrames(1);
  ASSERT_FALSE(Devices::Get().Current().HasDisplay());
  std::filesystem::copy_file(real, folder / "active.json");
  while (!Devices::Get().Current().HasDisplay()) RunFrames(1);
  RunFrames(10);
  Click();
  EXPECT_EQ(clicks, 1);
}

TEST_F(ApplicationTest, TheRuntimesExitEndsTheProgram) {
  headset->EndSession();
  int frames = 0;
  while (frames < 10 && application->RunFrame()) frames++;
  EXPECT_LT(frames, 10);
}

TEST_F(ApplicationTest, WhoeverHasUnsavedWorkKeepsTheProgramAfterTheRuntimesExit) {
  std::vector<Application::EndRequest> requests;
  // With a handler set, the request to end goes to it and the program keeps running until Quit is
  // called. Ten frames after the exit bring one request, not ten.
  application->OnEndRequested.Set(nullptr, [&](const auto& request) { requests.push_back(request); });
  headset->EndSession();
  RunFrames(10);
  ASSERT_EQ(requests.size(), 1u);
  EXPECT_FALSE(Devices::Get().Current().HasDisplay());
  headset->CloseRuntime();
  while (headset->HasInstance()) RunFrames(1);  // an open question doesn't keep it from closing
  application->GetDriver().Click("Start");
  EXPECT_EQ(clicks, 1) << "the question can be answered without the headset";

  std::raise(SIGTERM);
  std::raise(SIGHUP);  // of a terminal that closes: a second one of those ends nothing early
  RunFrames(10);
  // The two signals together add a single request, and canAsk is false for it: whoever handles it
  // can't put a question to the user.
  ASSERT_EQ(requests.size(), 2u);
  EXPECT_FALSE(requests[1].canAsk);
  application->Quit();
  EXPECT_FALSE(application->RunFrame());
}

TEST_F(ApplicationTest, AFrozenRuntimeDoesNotKeepTheProgramAlive) {
  // This style runs the test again in a fresh process for each death test, instead of going on in
  // a fork of a process that may have threads.
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  const auto freeze = [&](int signals) {
    headset->Freeze();
    for (int i = 0; i < signals; i++) std::raise(SIGTERM);
    application.reset();
  };
  // While the shutdown hangs, a second SIGTERM ends the process with the usual code for that
  // signal, 128 + 15 = 143. Without signals, the program gives up by itself with code 1 and a
  // message.
  EXPECT_EXIT(freeze(2), testing::ExitedWithCode(128 + SIGTERM), "");
  EXPECT_EXIT(freeze(0), testing::ExitedWithCode(1), "has not shut down");
}

TEST_F(ApplicationTest, WithoutAPositionTheEyesStayWhereTheyWere) {
  const auto eyes = headset->LastFrame().eyes;
  headset->SetPositionKnown(false);
  RunFrames(2);
  for (int eye = 0; eye < 2; eye++)
    EXPECT_THAT(headset->LastFrame().eyes[eye].position,
                testing::Pointwise(testing::FloatNear(1e-4f), eyes[eye].position));
}

TEST_F(ApplicationTest, APlainSwapchainGetsLinearLight) {
  const auto sky = [&] {
    int width = 0, height = 0;
    const std::vector<uint8_t> picture = headset->Picture(0, width, height);
    return picture.at(static_cast<size_t>(4 * width * (height - 5))) / 255.0;
  };
  const double encoded = sky();
  headset->OfferSrgb(false);
  Start();
  // This is the sRGB decoding curve for all but very dark values: an encoded 0.5 becomes (0.555 /
  // 1.055) ^ 2.4, about 0.214.
  EXPECT_NEAR(sky(), std::pow((encoded + 0.055) / 1.055, 2.4), 0.01);
}

}  // namespace
