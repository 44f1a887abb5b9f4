#include "engine/devices/Devices.h"

#include <gmock/gmock.h>

#include "engine/devices/DesktopDevice.h"
#include "engine/devices/SimulatedDevice.h"

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;
using Input = Devices::Input;

namespace {

// Writes down what an action tells, with the state it shows at that moment.
class Listener : public Object {
 public:
  explicit Listener(InputAction& action) {
    action.Started.Add(this, [this](InputAction& a) { Note("started", a); });
    action.Performed.Add(this, [this](InputAction& a) { Note("performed", a); });
    action.Cancelled.Add(this, [this](InputAction& a) { Note("cancelled", a); });
  }
  std::vector<std::string> Take() { return std::exchange(notes_, {}); }

 private:
  void Note(const char* what, const InputAction& action) {
    std::string state = action.GetKind() == InputAction::Kind::Stick
                            ? fmt::format("{:g} {:g}", action.Stick().x, action.Stick().y)
                            : std::string(action.IsPressed() ? "down" : "up");
    notes_.push_back(fmt::format("{} {}", what, state));
  }
  std::vector<std::string> notes_;
};

class DevicesTest : public testing::Test {
 protected:
  DevicesTest() {
    auto owned = std::make_unique<SimulatedDevice>();
    device = owned.get();
    devices = std::make_unique<Devices>(std::move(owned));
    devices->Distribute();
  }
  SimulatedDevice* device;
  std::unique_ptr<Devices> devices;
};

TEST_F(DevicesTest, APressTellsDownDownUp) {
  Listener trigger(devices->Action(Hand::Right, Input::Trigger));
  Listener other(devices->Action(Hand::Left, Input::Trigger));
  device->Edit(Hand::Right).trigger = 0.89f;
  devices->Distribute();
  EXPECT_THAT(trigger.Take(), IsEmpty());
  device->Edit(Hand::Right).trigger = 0.9f;
  devices->Distribute();
  device->Edit(Hand::Right).trigger = 1;
  devices->Distribute();
  EXPECT_THAT(trigger.Take(), ElementsAre("started down", "performed down"));
  device->Edit(Hand::Right).trigger = 0.5f;
  devices->Distribute();
  EXPECT_THAT(trigger.Take(), ElementsAre("cancelled up"));
  EXPECT_THAT(other.Take(), IsEmpty());
}

TEST_F(DevicesTest, AThumbstickTellsEveryChangeAndItsRest) {
  Listener stick(devices->Action(Hand::Left, Input::Thumbstick));
  for (Vec2 value : {Vec2(0.5f, 0), Vec2(0.5f, 0), Vec2(1, 0.25f), Vec2(0)}) {
    device->Edit(Hand::Left).thumbstick = value;
    devices->Distribute();
  }
  EXPECT_THAT(stick.Take(), ElementsAre("started 0.5 0", "performed 0.5 0", "performed 1 0.25", "cancelled 0 0"));
}

TEST_F(DevicesTest, WhatIsHeldIsReleased) {
  struct Case {
    const char* when;
    std::function<void()> lose, regain;
  };
  const Case cases[] = {
      {"the controller is lost", [&] { device->SetTracked(Hand::Right, false); },
       [&] { device->SetTracked(Hand::Right, true); }},
      {"the focus is lost", [&] { device->SetPresence(XrDevice::Presence::Visible); },
       [&] { device->SetPresence(XrDevice::Presence::Focused); }},
      {"the action is switched off", [&] { devices->Action(Hand::Right, Input::Grip).SetEnabled(false); },
       [&] { devices->Action(Hand::Right, Input::Grip).SetEnabled(true); }},
  };
  Listener grip(devices->Action(Hand::Right, Input::Grip));
  for (const Case& each : cases) {
    SCOPED_TRACE(each.when);
    device->Edit(Hand::Right).squeeze = 1;
    devices->Distribute();
    EXPECT_THAT(grip.Take(), ElementsAre("started down", "performed down"));
    each.lose();
    devices->Distribute();
    EXPECT_THAT(grip.Take(), ElementsAre("cancelled up"));
    devices->Distribute();
    EXPECT_THAT(grip.Take(), IsEmpty());
    device->Edit(Hand::Right).squeeze = 0;
    each.regain();
    devices->Distribute();
  }
  device->Edit(Hand::Right).squeeze = 1;
  devices->Distribute();
  grip.Take();
  devices->Use(std::make_unique<SimulatedDevice>());
  EXPECT_THAT(grip.Take(), ElementsAre("cancelled up")) << "another device took its place";
}

TEST_F(DevicesTest, PosesOutliveTheFocusButTellWhenTheyAreUnknown) {
  device->SetHand(Hand::Left, {{1, 2, 3}, kNoRotation});
  device->SetPresence(XrDevice::Presence::Visible);
  devices->Distribute();
  EXPECT_EQ(devices->Action(Hand::Left, Input::Position).Position(), Vec3(1, 2, 3));
  EXPECT_EQ(devices->Action(Hand::Left, Input::Tracking).TrackingFlags(), 3);
  device->SetTracked(Hand::Left, false);
  devices->Distribute();
  EXPECT_EQ(devices->Action(Hand::Left, Input::Tracking).TrackingFlags(), 0);
  EXPECT_FALSE(devices->FindAction("Left/IsTracked")->IsPressed());
}

// The desktop view --------------------------------------------------------------------------------

using Kind = WindowEvent::Kind;

void Press(DesktopDevice& desktop, const char* key) {
  desktop.Handle({.kind = Kind::KeyDown, .text = key}, true);
}
void Release(DesktopDevice& desktop, const char* key) {
  desktop.Handle({.kind = Kind::KeyUp, .text = key}, true);
}

void ExpectNear(Vec3 is, Vec3 expected) {
  EXPECT_LT(glm::length(is - expected), 0.02f) << is.x << " " << is.y << " " << is.z;
}

TEST(DesktopDeviceTest, TheHandPointsAtWhatIsUnderTheMouse) {
  DesktopDevice desktop;
  desktop.SetView(90, 2);
  desktop.SetMeasure([](const Ray& ray) { return (3 - ray.origin.z) / ray.direction.z; });  // a wall 3 m ahead
  const Vec3 eye = desktop.Head().pose.position;
  for (Vec2 place : {Vec2(0.5f), Vec2(0.75f, 0.5f), Vec2(0.1f, 0.9f)}) {
    desktop.Handle({.kind = Kind::MouseMoved, .point = place}, true);
    desktop.Move(0.01f);
    const Pose& aim = desktop.Controller(Hand::Right).aim.pose;
    const Vec3 direction = aim.rotation * kForward;
    const Vec3 met = aim.position + direction * ((eye.z + 3 - aim.position.z) / direction.z);
    ExpectNear(met, eye + Vec3((place.x * 2 - 1) * 6, (place.y * 2 - 1) * 3, 3));
  }
}

TEST(DesktopDeviceTest, AClickBesideAPanelDoesNotReachIt) {
  constexpr float kNothing = std::numeric_limits<float>::infinity();
  DesktopDevice desktop;
  desktop.SetMeasure([](const Ray& ray) {  // a panel 1.5 m ahead, from 0.1 m right of the view's middle
    const float distance = (1.5f - ray.origin.z) / ray.direction.z;
    return ray.direction.z > 0 && ray.At(distance).x > 0.1f ? distance : kNothing;
  });
  auto met = [&] {
    const Pose& aim = desktop.Controller(Hand::Right).aim.pose;
    const Vec3 direction = aim.rotation * kForward;
    return aim.position + direction * ((1.5f - aim.position.z) / direction.z);
  };
  desktop.Move(0.01f);
  EXPECT_LT(met().x, 0.1f);
  desktop.Handle({.kind = Kind::MouseMoved, .point = {0.8f, 0.5f}}, true);
  desktop.Handle({.kind = Kind::MouseDown, .button = WindowEvent::kLeft}, true);
  desktop.Move(0.01f);
  EXPECT_GT(met().x, 0.1f);
  const Vec3 place = desktop.Controller(Hand::Right).aim.pose.position;
  desktop.Handle({.kind = Kind::MouseMoved, .point = Vec2(0.5f)}, true);
  desktop.Move(0.01f);
  ExpectNear(desktop.Controller(Hand::Right).aim.pose.position, place);  // what it drags stays in the hand
}

TEST(DesktopDeviceTest, WalksWhereThePersonLooks) {
  DesktopDevice desktop;
  desktop.Handle({.kind = Kind::MouseDown, .button = WindowEvent::kRight}, true);
  desktop.Handle({.kind = Kind::MouseMoved, .movement = {600, 0}}, true);  // 90 degrees to the right
  Press(desktop, "W");
  const Vec3 start = desktop.Head().pose.position;
  for (int i = 0; i < 200; i++) desktop.Move(0.01f);
  const Vec3 walked = desktop.Head().pose.position - start;
  EXPECT_GT(walked.x, 2.5f);
  EXPECT_NEAR(walked.y, 0, 0.001f);
  EXPECT_NEAR(walked.z, 0, 0.01f);
  ExpectNear(desktop.Head().pose.rotation * kForward, kRight);
}

TEST(DesktopDeviceTest, APressStaysWithItsHand) {
  DesktopDevice desktop;
  Press(desktop, "Left Ctrl");
  desktop.Handle({.kind = Kind::MouseDown, .button = WindowEvent::kLeft}, true);
  desktop.Move(0.01f);
  Release(desktop, "Left Ctrl");
  desktop.Move(0.01f);
  EXPECT_EQ(desktop.Controller(Hand::Left).trigger, 1);
  EXPECT_EQ(desktop.Controller(Hand::Right).trigger, 0);
  desktop.Handle({.kind = Kind::FocusLost}, true);
  desktop.Move(0.01f);
  EXPECT_EQ(desktop.Controller(Hand::Left).trigger, 0);
}

TEST(DesktopDeviceTest, TheHandThatRestsPointsAtTheFloor) {
  DesktopDevice desktop;
  auto height = [&](Hand hand) { return (desktop.Controller(hand).aim.pose.rotation * kForward).y; };
  desktop.Move(0.01f);
  EXPECT_LT(height(Hand::Left), -0.5f);
  EXPECT_GT(height(Hand::Right), -0.5f);
  Press(desktop, "Left Ctrl");
  desktop.Move(0.01f);
  EXPECT_GT(height(Hand::Left), -0.5f);
  EXPECT_LT(height(Hand::Right), -0.5f);
}

TEST(DesktopDeviceTest, EveryButtonStaysWithItsHand) {
  struct Case {
    const char* key;
    std::function<bool(const ControllerState&)> isDown;
  };
  const Case cases[] = {{"G", [](auto& hand) { return hand.squeeze == 1; }},
                        {"M", [](auto& hand) { return hand.menuButton; }},
                        {"R", [](auto& hand) { return hand.rotateButton; }},
                        {"X", [](auto& hand) { return hand.thumbstickClick; }},
                        {"Up", [](auto& hand) { return hand.thumbstick == Vec2(0, 1); }},
                        {"Left", [](auto& hand) { return hand.thumbstick == Vec2(-1, 0); }}};
  for (const Case& each : cases) {
    SCOPED_TRACE(each.key);
    DesktopDevice desktop;
    Press(desktop, "Left Ctrl");
    Press(desktop, each.key);
    desktop.Move(0.01f);
    Release(desktop, "Left Ctrl");
    desktop.Move(0.01f);
    EXPECT_TRUE(each.isDown(desktop.Controller(Hand::Left)));
    EXPECT_FALSE(each.isDown(desktop.Controller(Hand::Right)));
    Release(desktop, each.key);
    desktop.Move(0.01f);
    EXPECT_FALSE(each.isDown(desktop.Controller(Hand::Left)));
  }
}

TEST(DesktopDeviceTest, AClickShorterThanAFrameCounts) {
  DesktopDevice desktop;
  desktop.Handle({.kind = Kind::MouseDown, .button = WindowEvent::kLeft}, true);
  desktop.Handle({.kind = Kind::MouseUp, .button = WindowEvent::kLeft}, true);
  desktop.Move(0.01f);
  EXPECT_EQ(desktop.Controller(Hand::Right).trigger, 1);
  desktop.Move(0.01f);
  EXPECT_EQ(desktop.Controller(Hand::Right).trigger, 0);
}

TEST(DesktopDeviceTest, KeysForATextFieldDoNotWalk) {
  DesktopDevice desktop;
  desktop.Handle({.kind = Kind::KeyDown, .text = "W"}, false);
  const Vec3 start = desktop.Head().pose.position;
  desktop.Move(1);
  EXPECT_EQ(desktop.Head().pose.position, start);
}

}  // namespace
