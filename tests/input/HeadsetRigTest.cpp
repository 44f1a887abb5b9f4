#include "../engine/devices/HeadsetRuntime.h"
#include "engine/app/Application.h"
#include "engine/core/World.h"
#include "engine/scene/Template.h"
#include "input/controllers/KelvaneControllerHandler.h"
#include "input/controllers/KelvaneControllerManager.h"
#include "input/gestures/GestureHandler.h"

#include <gmock/gmock.h>

using namespace brindlow;
using testing::ElementsAre;
using testing::IsEmpty;

// The rig with a headset: through the program's own OpenXR code.
TEST(HeadsetRigTest, ControllersOfAHeadsetAreShownHeardAndFelt) {
  HeadsetRuntime headset;
  headset->Hand(1).aim.position = {0.2f, 1.3f, -0.3f};
  engine::ApplicationOptions options;
  options.withDisplay = false;
  std::string fault;
  auto application = engine::Application::Start(options, fault);
  ASSERT_TRUE(application) << fault;
  engine::Template::Get("PlayerRig")->Make();
  const auto run = [&](int frames) {
    for (int i = 0; i < frames; ++i) ASSERT_TRUE(application->RunFrame());
  };
  KelvaneControllerHandler& right = *KelvaneControllerManager::Instance->RightController();
  const engine::Stopwatch watch;
  while (right.ControllerHolderTransform()->ChildCount() == 0 && watch.Seconds() < 10) run(1);
  ASSERT_TRUE(right.ControllerTracked());
  EXPECT_LT(glm::distance(right.Owner().Position(), engine::Vec3(0.2f, 1.3f, 0.3f)), 1e-3f);
  ASSERT_EQ(right.ControllerHolderTransform()->ChildCount(), 1);
  EXPECT_EQ(right.ControllerHolderTransform()->Child(0)->Name(), "OculusRight");

  std::vector<std::string> events;
  right.GestureHandler()->TriggerPressed.Add(&right, [&] { events.emplace_back("pressed"); });
  right.GestureHandler()->TriggerReleased.Add(&right, [&] { events.emplace_back("released"); });
  headset->Hand(1).trigger = 1;
  run(3);
  EXPECT_THAT(std::exchange(events, {}), ElementsAre("pressed"));
  headset->SetSystemMenu(true);
  run(3);
  EXPECT_THAT(std::exchange(events, {}), ElementsAre("released"));
  headset->Hand(1).trigger = 0;
  headset->SetSystemMenu(false);
  run(3);
  EXPECT_THAT(events, IsEmpty());

  right.SendHaptics(1, 0.1f);
  run(1);
  const auto pulses = headset->TakePulses();
  ASSERT_EQ(pulses.size(), 1u);
  EXPECT_EQ(pulses[0].hand, 1);

  headset->Hand(1).isConnected = false;
  run(3);
  EXPECT_FALSE(right.ControllerTracked());
  EXPECT_FALSE(right.ControllerHolderTransform()->Child(0)->IsActive());
  application.reset();
  EXPECT_THAT(headset->TakeFaults(), IsEmpty());
}
