/*
 * Runs the player rig with simulated devices and checks what follows from the controllers they
 * report: the model in the hand, the platform, the haptic pulses and the pose of a hand model. A
 * controller's name is taken up when the controller is found, so a test that changes the name
 * loses and finds the controller again before it looks at the models. The last test builds the rig
 * a second time, because command-line overrides take effect while the rig comes up.
 */
#include "../engine/core/LoggedLines.h"
#include "input/controllers/ControllerTypeDefinition.h"
#include "input/controllers/HandModelBehaviour.h"
#include "input/controllers/KelvaneControllerManager.h"
#include "input/player/DeviceManager.h"
#include "input/player/VQManager.h"
#include "input/pointer/GazeRayHandler.h"
#include "Rig.h"

using namespace brindlow;
using engine::Hand;
using testing::Contains;
using testing::HasSubstr;
using Button = engine::Driver::Button;

namespace {

// Gives the same name for both hands. The field is public so that a test can change the name while
// the application runs.
class NamedDevice : public engine::SimulatedDevice {
 public:
  explicit NamedDevice(std::string name) : controller(std::move(name)) {}
  std::string ControllerName(Hand) const override { return controller; }
  std::string controller;
};

class ControllersTest : public RigTest {
 protected:
  // Names of the models that the right hand holds and shows.
  static std::vector<std::string> Models() {
    std::vector<std::string> names;
    // A model that is held but switched off gets the suffix " hidden", which tells it apart from a
    // model that is gone.
    for (const engine::SceneObject* model : Controller(Hand::Right).ControllerHolderTransform()->Children())
      names.push_back(model->Name() + (model->IsActiveInHierarchy() ? "" : " hidden"));
    return names;
  }
};

class OverriddenTest : public RigTest {
 protected:
  // "Index" has to win here: it comes after "Vive", "model" belongs to no flag, and the last flag
  // has no value behind it.
  OverriddenTest() : RigTest({"-DeviceOverride", "Vive", "-DeviceOverride", "Index", "model", "-DeviceOverride"}) {}
};

}  // namespace

TEST_F(ControllersTest, AHandShowsTheControllerThatItHolds) {
  using testing::ElementsAre;
  EXPECT_THAT(Models(), ElementsAre("PlainRight"));
  auto owned = std::make_unique<NamedDevice>("OCULUS touch controller");
  // The reference is taken before ownership moves to the device registry, since the pointer is
  // empty afterwards. The device itself stays where it is.
  NamedDevice& device = *owned;
  engine::Devices::Get().Use(std::move(owned));
  const auto run = [&](int frames) {
    for (int i = 0; i < frames; ++i) application->RunFrame();
  };
  const auto find = [&] { device.SetTracked(Hand::Right, true); };
  const auto lose = [&] { device.SetTracked(Hand::Right, false); };
  // The hand may already count as tracked, so it is lost first. Finding it is then a real change
  // that makes the rig ask for the name.
  lose();
  run(2);
  find();
  run(2);
  EXPECT_THAT(Models(), ElementsAre("OculusRight")) << "the old one is gone";
  EXPECT_EQ(DeviceManager::Instance->CurrentDevicePlatform(), DevicePlatform::Oculus);
  // Kept to show that a controller found again under the same name gets the same object back, not
  // a newly made one.
  const engine::SceneObject* model = Controller(Hand::Right).ControllerHolderTransform()->Child(0);
  lose();
  run(2);
  EXPECT_THAT(Models(), ElementsAre("OculusRight hidden"));
  find();
  run(2);
  EXPECT_EQ(Controller(Hand::Right).ControllerHolderTransform()->Child(0), model);
  EXPECT_TRUE(model->IsActive());

  LoggedLines log;
  // Two things must differ after an unknown name: the model falls back to the plain one, while the
  // platform found earlier stays.
  device.controller = "Something new";
  lose();
  run(1);
  find();
  run(2);
  EXPECT_THAT(Models(), ElementsAre("PlainRight"));
  EXPECT_THAT(log.lines, Contains("Unable to determine controller type for controller named : Something new"));
  EXPECT_EQ(DeviceManager::Instance->CurrentDevicePlatform(), DevicePlatform::Oculus) << "the headset is the same";
}

TEST_F(ControllersTest, PulsesGoToTheHandWhoseRayCausedThem) {
  // Throws away what was recorded so far, so that the indices below start with this test's own
  // pulses.
  Device().TakePulses();
  Manager().HapticFeedback(GestureManager::HapticEvent::TriggerPress, Controller(Hand::Left).GazeRayHandler());
  engine::PointerEvent event;
  // The event carries no hand, just the id of the left ray, and the pulse has to find its way from
  // that.
  event.ray = Controller(Hand::Left).GazeRayHandler()->RayInteractor()->RayId();
  Manager().HapticFeedback(GestureManager::HapticEvent::PointerEnter, event);
  Manager().HapticFeedback(GestureManager::HapticEvent::PointerEnter, engine::PointerEvent{});
  auto type = std::make_shared<ControllerTypeDefinition>();
  // Scales the strength: the requested 1 arrives as an amplitude of 0.4.
  type->HapticsStrengthModifier = 0.4f;
  Controller(Hand::Right).SetControllerTypeDefinition(type);
  KelvaneControllerManager::Instance->SendHaptics(ControllerHandedness::Right, 1, 0.5f);
  KelvaneControllerManager::Instance->SendHaptics(ControllerHandedness::Unknown, 1, 0.5f);
  const auto pulses = Device().TakePulses();
  ASSERT_EQ(pulses.size(), 4u);
  EXPECT_EQ(pulses[0].hand, Hand::Left);
  EXPECT_FLOAT_EQ(pulses[0].seconds, 0.1f);
  EXPECT_EQ(pulses[1].hand, Hand::Left);
  EXPECT_FLOAT_EQ(pulses[1].seconds, 0.07f);
  EXPECT_EQ(pulses[2].hand, Hand::Right);
  EXPECT_FLOAT_EQ(pulses[3].amplitude, 0.4f);
}

TEST_F(ControllersTest, AHandClosesWithTriggerOrGrip) {
  using Pose = HandModelBehaviour::HandPoseState;
  KelvaneControllerManager& controllers = *KelvaneControllerManager::Instance;
  // Visibility goes off before the hand is asked for, which shows that a hidden hand isn't even
  // created. Switching visibility on creates it.
  controllers.SetHandVisibilityState(ControllerHandedness::Right, false);
  controllers.SetHandState(ControllerHandedness::Right, HandVisualsDisplay::Hand);
  EXPECT_EQ(Controller(Hand::Right).Owner().GetBelow<HandModelBehaviour>(), nullptr);
  controllers.SetHandVisibilityState(ControllerHandedness::Right, true);
  const auto* hand = Controller(Hand::Right).Owner().GetBelow<HandModelBehaviour>();
  ASSERT_TRUE(hand);
  EXPECT_EQ(Models(), std::vector<std::string>{"PlainRight hidden"});
  driver->Hold(Button::Grip);
  driver->Hold(Button::Trigger);
  // One of the two buttons is still down, so the hand stays closed. It opens when the second is
  // let go too.
  driver->Release(Button::Trigger);
  EXPECT_EQ(hand->CurrentHandPoseState(), Pose::Grab);
  driver->Release(Button::Grip);
  EXPECT_EQ(hand->CurrentHandPoseState(), Pose::Open);
}

TEST_F(ControllersTest, RecordedControllersAreDrawnForEitherHand) {
  const DeviceManager& devices = *DeviceManager::Instance;
  const auto mirrored = [&](DevicePlatform platform, bool isPrimary) {
    const engine::SceneObject* container = devices.GetDevicePlatformController(platform, isPrimary);
    EXPECT_EQ(container->Name(), "ControllerContainer");
    // A negative x scale mirrors the model, which is how a platform with one model serves the
    // other hand.
    return container->Child(0)->LocalScale().x < 0;
  };
  EXPECT_FALSE(mirrored(DevicePlatform::Vive, true));
  EXPECT_TRUE(mirrored(DevicePlatform::Vive, false));
  EXPECT_FALSE(mirrored(DevicePlatform::HTCFocus3, false)) << "it has a model of its own for the left hand";
  EXPECT_EQ(devices.GetDevicePlatformController(DevicePlatform::MagicLeap, true)->Child(0)->Name(), "EmptyController");
}

TEST_F(OverriddenTest, TheCommandLineNamesTheHeadset) {
  // The scripted controllers are found later, and tell their own.
  EXPECT_EQ(VQManager::Instance->CurrentVRPlayer(), rig->FindChild("XROrigin"));
  // The fixture's rig came up before anybody could listen, so it is replaced by one that gets its
  // listener while it is being made.
  engine::World::Get().DestroyNow(rig);
  DevicePlatform detected = DevicePlatform::None;
  engine::Template::Get("PlayerRig")->Make(nullptr, [&](engine::SceneObject& made) {
    auto* devices = made.Get<DeviceManager>();
    devices->DevicePlatformChanged.Add(devices, [devices, &detected] {
      // Stops recording once Index was seen, because the simulated controllers change the platform
      // again later.
      if (detected != DevicePlatform::Index) detected = devices->CurrentDevicePlatform();
    });
  });
  EXPECT_EQ(detected, DevicePlatform::Index) << "the last override that has a value";
}
