#include "engine/app/Application.h"

#include <gmock/gmock.h>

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
  void SetUp() override {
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
  void TearDown() override {
    application.reset();
    EXPECT_THAT(headset->TakeFaults(), testing::IsEmpty());
  }

  void RunFrames(int count) {
    for (int i = 0; i < count; i++) ASSERT_TRUE(application->RunFrame());
  }
  void Click() {
    for (float trigger : {1.0f, 0.0f}) {
      headset->Hand(1).trigger = trigger;
      RunFrames(2);
    }
  }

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
    return picture[static_cast<size_t>(4 * (y * width + x))];
  };
  ASSERT_EQ(left.size(), static_cast<size_t>(4 * width * height));
  EXPECT_LT(brightness(left, width / 2, height / 3), brightness(left, width / 2, height - 5))
      << "the panel is darker than the sky";
  EXPECT_NE(left, right) << "each eye has its own view";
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

}  // namespace
