/*
 * Starts the application against a simulated OpenXR runtime and checks the way from the runtime's
 * poses and buttons to the rig, and back again for haptics. The runtime has to exist before the
 * application starts, since the application looks for a headset then. After that the tests set
 * runtime state, run some frames and read the rig. They check controllers and their models, the
 * poses of hand and ray, and where the person stands after putting the headset on or recentring.
 */
#include "../engine/devices/HeadsetRuntime.h"
#include "engine/app/Application.h"
#include "engine/core/World.h"
#include "engine/devices/Devices.h"
#include "engine/math/Math.h"
#include "engine/scene/Template.h"
#include "input/controllers/GripFollower.h"
#include "input/controllers/KelvaneControllerHandler.h"
#include "input/controllers/KelvaneControllerManager.h"
#include "input/gestures/GestureHandler.h"
#include "input/player/VQPlayerManager.h"

#include <gmock/gmock.h>

using namespace brindlow;
using testing::ElementsAre;
using testing::IsEmpty;

// The rig with a headset: through the program's own OpenXR code.
TEST(HeadsetRigTest, ControllersOfAHeadsetAreShownHeardAndFelt) {
  HeadsetRuntime headset;
  // Index 1 is the right hand. The point is in OpenXR's space, where forward is negative z.
  headset->Hand(1).aim.position = {0.2f, 1.3f, -0.3f};
  engine::ApplicationOptions options;
  options.withDisplay = false;
  std::string fault;
  auto application = engine::Application::Start(options, fault);
  ASSERT_TRUE(application) << fault;
  engine::Template::Get("PlayerRig")->Make();
  const auto run = [&](int frames) {
    // A failed ASSERT in here leaves the lambda but not the test, which then goes on to its next
    // statement.
    for (int i = 0; i < frames; ++i) ASSERT_TRUE(application->RunFrame());
  };
  KelvaneControllerHandler& right = *KelvaneControllerManager::Instance->RightController();
  while (right.ControllerHolderTransform()->ChildCount() == 0) run(1);  // until the test's time-out
  ASSERT_TRUE(right.ControllerTracked());
  // Forward is positive z in the engine, so -0.3 from the runtime becomes 0.3 while x and y stay.
  EXPECT_LT(glm::distance(right.Owner().Position(), engine::Vec3(0.2f, 1.3f, 0.3f)), 1e-3f);
  ASSERT_EQ(right.ControllerHolderTransform()->ChildCount(), 1);
  EXPECT_EQ(right.ControllerHolderTransform()->Child(0)->Name(), "OculusRight");

  std::vector<std::string> events;
  // Takes the event by a deduced type, since the events needn't share one. The names are literals,
  // so keeping the bare pointer is fine.
  const auto note = [&](auto& event, const char* name) {
    event.Add(&right, [&events, name] { events.push_back(name); });
  };
  GestureHandler& gestures = *right.GestureHandler();
  note(gestures.TriggerPressed, "pressed");
  note(gestures.TriggerReleased, "released");
  note(gestures.GripPressed, "gripped");
  note(gestures.GripReleased, "let go");
  note(gestures.TouchStarted, "touched");
  note(gestures.TouchPressed, "clicked");
  note(gestures.TouchReleased, "click over");
  note(gestures.TouchStopped, "touch over");
  note(gestures.MenuPressed, "menu");
  note(gestures.RotatePressed, "rotate");
  testruntime::Controller& hand = headset->Hand(1);
  const std::function<void(bool)> buttons[] = {
      [&](bool isDown) { hand.trigger = isDown; },         [&](bool isDown) { hand.squeeze = isDown; },
      [&](bool isDown) { hand.thumbstickClick = isDown; }, [&](bool isDown) { hand.upperButton = isDown; },
      [&](bool isDown) { hand.lowerButton = isDown; },
  };
  // Runs frames after the press and again after the release, so that both are seen as separate
  // changes.
  for (const auto& press : buttons)
    for (const bool isDown : {true, false}) {
      press(isDown);
      run(3);
    }
  // Ten events from five inputs: trigger and squeeze give two each, the stick click gives four
  // because it counts as a touch too, and the upper and lower buttons give one each, for menu and
  // rotate.
  EXPECT_THAT(std::exchange(events, {}), ElementsAre("pressed", "released", "gripped", "let go", "clicked", "touched",
                                                     "click over", "touch over", "menu", "rotate"));

  hand.trigger = 1;
  run(3);
  EXPECT_THAT(std::exchange(events, {}), ElementsAre("pressed"));
  // The system menu takes the input away while the trigger is down, and the held press must end
  // there.
  headset->SetSystemMenu(true);
  run(3);
  EXPECT_THAT(std::exchange(events, {}), ElementsAre("released"));
  // Let go before the menu closes, so the return of input has nothing to tell.
  hand.trigger = 0;
  headset->SetSystemMenu(false);
  run(3);
  EXPECT_THAT(events, IsEmpty());

  right.SendHaptics(1, 0.1f);
  run(1);
  const auto pulses = headset->TakePulses();
  ASSERT_EQ(pulses.size(), 1u);
  EXPECT_EQ(pulses[0].hand, 1);

  // Disconnecting hides the model and connecting shows it again. The count stays at one both
  // times, so no second model is added.
  for (const bool isConnected : {false, true}) {
    hand.isConnected = isConnected;
    run(3);
    EXPECT_EQ(right.ControllerTracked(), isConnected);
    ASSERT_EQ(right.ControllerHolderTransform()->ChildCount(), 1);
    EXPECT_EQ(right.ControllerHolderTransform()->Child(0)->IsActive(), isConnected);
  }
  // Shuts the application down first, so that faults made while closing the session are counted
  // too.
  application.reset();
  EXPECT_THAT(headset->TakeFaults(), IsEmpty());
}

TEST(HeadsetRigTest, ControllersLieInThePalmAndRaysGoWhereThePersonPoints) {
  HeadsetRuntime headset;
  // A quaternion holds the sine and cosine of half the angle: -25 degrees here, which gives an x
  // of about 0.42 and a w of about 0.91.
  const float half = glm::radians(-50.0f) / 2;  // as people hold a controller that they point ahead
  for (int hand = 0; hand < 2; ++hand) {
    headset->Hand(hand).grip = {{-std::sin(half), 0, 0, std::cos(half)}, {hand ? 0.25f : -0.25f, 1.1f, -0.3f}};
    // Sets just the position and leaves the ray's rotation at its default, so the controller must
    // point straight ahead although the grip is tilted.
    headset->Hand(hand).aim = {.position = {hand ? 0.24f : -0.24f, 1.15f, -0.36f}};
  }
  std::string fault;
  const auto application = engine::Application::Start({.withDisplay = false}, fault);
  ASSERT_TRUE(application) << fault;
  engine::Template::Get("PlayerRig")->Make();
  const auto run = [&](int frames) {
    for (int i = 0; i < frames; ++i) ASSERT_TRUE(application->RunFrame());
  };
  for (const engine::Hand hand : engine::kHands) {
    const KelvaneControllerHandler& controller = hand == engine::Hand::Right
                                                     ? *KelvaneControllerManager::Instance->RightController()
                                                     : *KelvaneControllerManager::Instance->LeftController();
    while (controller.ControllerHolderTransform()->ChildCount() == 0) run(1);
    // The model has just appeared, so it gets two more frames to settle into its place.
    run(2);
    const engine::XrDevice& device = engine::Devices::Get().Current();
    const engine::Pose& grip = device.Controller(hand).grip.pose;
    // The model's hold point is what must meet the grip pose, while the controller's own object
    // follows the aim pose below.
    const engine::SceneObject& palm = controller.ControllerHolderTransform()->GetBelow<HoldPoint>()->Owner();
    EXPECT_LT(glm::distance(palm.Position(), grip.position), 1e-3f);
    // Subtracting the position leaves a direction, and normalizing removes any scale that the
    // model has.
    const engine::Vec3 thumb = engine::Normalized(palm.ToWorld(engine::kForward) - palm.Position());
    EXPECT_LT(glm::distance(thumb, grip.rotation * engine::kForward), 1e-3f);
    EXPECT_LT(glm::distance(controller.Owner().Position(), device.Controller(hand).aim.pose.position), 1e-3f);
    EXPECT_LT(glm::distance(controller.Owner().Forward(), engine::kForward), 1e-3f);
  }
}

TEST(HeadsetRigTest, ThePersonIsPlacedWhenTheHeadsetIsPutOnAndWhenTheyRecentre) {
  HeadsetRuntime headset;
  headset->SetHead({{0, 0.707f, 0, 0.707f}, {1.5f, 0.8f, 1}});  // on a desk, facing left
  std::string fault;
  const auto application = engine::Application::Start({.withDisplay = false}, fault);
  ASSERT_TRUE(application) << fault;
  engine::Template::Get("PlayerRig")->Make();
  const auto run = [&](int frames) {
    for (int i = 0; i < frames; ++i) ASSERT_TRUE(application->RunFrame());
  };
  run(10);
  VQPlayerManager& person = *VQPlayerManager::Instance;
  const engine::Vec3 feet{3, 0, 4};
  // Says where the person belongs: feet at that point, turned by 30 degrees. Later poses of the
  // headset are measured against this.
  person.TeleportToPoint(feet, engine::AngleAxis(30, engine::kUp), PlayerPositioningType::FeetPosition);
  const auto isPlaced = [&] {
    // One centimetre and half a degree are allowed.
    return glm::distance(person.GetPosition(PlayerPositioningType::FeetPosition), feet) < 0.01f &&
           std::abs(person.GetYRotation() - 30) < 0.5f;
  };

  // From the desk at 0.8 to a standing height of 1.7, with another heading and place. The rig has
  // to make up for all three.
  headset->SetHead({{0, 1, 0, 0}, {0.5f, 1.7f, 0}});
  run(100);
  EXPECT_TRUE(isPlaced());

  headset->SetHead({{0, 0, 0, 1}, {-1, 1.7f, -1}});
  run(100);
  EXPECT_FALSE(isPlaced()) << "walking about is no reason to be put back";
  headset->Recentre();
  // A recentre takes effect within a few frames, unlike putting the headset on, which gets a
  // hundred above.
  run(4);
  EXPECT_TRUE(isPlaced());
}
