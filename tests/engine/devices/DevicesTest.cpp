/*
 * Checks how the state of a device becomes the events of input actions. The tests edit a
 * SimulatedDevice, call Distribute, which compares the new state with the last, and take the
 * events that a Listener wrote down. A press tells started and performed, and its end tells
 * cancelled, whether the hand let go or the device, the focus or the action went away. Nothing is
 * told before Distribute runs, except when Use changes the device.
 */
#include "engine/devices/Devices.h"

#include <gmock/gmock.h>

#include "engine/devices/SimulatedDevice.h"

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;
using Input = Devices::Input;

namespace {

// Records an action's events, each with the state that the action has at that moment.
class Listener : public Object {
 public:
  explicit Listener(InputAction& action) {
    action.Started.Add(this, [this](InputAction& a) { Note("started", a); });
    action.Performed.Add(this, [this](InputAction& a) { Note("performed", a); });
    action.Cancelled.Add(this, [this](InputAction& a) { Note("cancelled", a); });
  }
  // Empties the list, so that the next check sees only what happened since.
  std::vector<std::string> Take() { return std::exchange(notes_, {}); }

 private:
  void Note(const char* what, const InputAction& action) {
    // A stick is noted with its two values, other actions as down or up; the format g drops
    // trailing zeros, so 0.5 stays "0.5".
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
    // Devices takes ownership, so this plain pointer is kept for editing the state. It must not be
    // used once Use has put another device in place.
    device = owned.get();
    devices = std::make_unique<Devices>(std::move(owned));
    // The first call takes in the state at rest, before a test attaches its listener.
    devices->Distribute();
  }
  SimulatedDevice* device;
  std::unique_ptr<Devices> devices;
};

TEST_F(DevicesTest, APressTellsDownDownUp) {
  Listener trigger(devices->Action(Hand::Right, Input::Trigger));
  Listener other(devices->Action(Hand::Left, Input::Trigger));
  // Just below 0.9, where a press begins.
  device->Edit(Hand::Right).trigger = 0.89f;
  devices->Distribute();
  EXPECT_THAT(trigger.Take(), IsEmpty());
  device->Edit(Hand::Right).trigger = 0.9f;
  devices->Distribute();
  device->Edit(Hand::Right).trigger = 1;
  devices->Distribute();
  EXPECT_THAT(trigger.Take(), ElementsAre("started down", "performed down"));
  // A press ends only below 0.75, less than where it began. Values that tremble around 0.9
  // therefore do not let go and press again; 0.74 below does end it.
  for (float trembling : {0.89f, 0.91f, 0.75f}) {
    device->Edit(Hand::Right).trigger = trembling;
    devices->Distribute();
  }
  EXPECT_THAT(trigger.Take(), IsEmpty());
  device->Edit(Hand::Right).trigger = 0.74f;
  devices->Distribute();
  EXPECT_THAT(trigger.Take(), ElementsAre("cancelled up"));
  EXPECT_THAT(other.Take(), IsEmpty());
}

TEST_F(DevicesTest, AThumbstickTellsEveryChangeAndItsRest) {
  Listener stick(devices->Action(Hand::Left, Input::Thumbstick));
  // The repeated value must tell nothing, and returning to zero is told as cancelled instead of
  // performed.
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
  // Each case has a way to take the input away and one to give it back, so that the next case
  // starts from a working device.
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
    // The end is told once; a further round in the same state stays silent.
    devices->Distribute();
    EXPECT_THAT(grip.Take(), IsEmpty());
    // Must come before the input is given back, or the grip would still be squeezed and a new
    // press would begin.
    device->Edit(Hand::Right).squeeze = 0;
    each.regain();
    devices->Distribute();
  }
  device->Edit(Hand::Right).squeeze = 1;
  devices->Distribute();
  grip.Take();
  devices->Use(std::make_unique<SimulatedDevice>());
  // No Distribute follows the change of device: Use itself ends the press, since the new device
  // knows nothing of it.
  EXPECT_THAT(grip.Take(), ElementsAre("cancelled up")) << "another device took its place";
}

TEST_F(DevicesTest, PosesOutliveTheFocusButTellWhenTheyAreUnknown) {
  device->SetHand(Hand::Left, {{1, 2, 3}, kNoRotation});
  device->SetPresence(XrDevice::Presence::Visible);
  devices->Distribute();
  // The device is merely visible when the pose is distributed. Buttons are released in that state,
  // but the hands must go on moving.
  EXPECT_EQ(devices->Action(Hand::Left, Input::Position).Position(), Vec3(1, 2, 3));
  EXPECT_EQ(devices->Action(Hand::Left, Input::Tracking).TrackingFlags(), 3);
  device->SetTracked(Hand::Left, false);
  devices->Distribute();
  // The flags drop from 3 to 0 when tracking is lost, which tells a listener not to rely on the
  // position any more.
  EXPECT_EQ(devices->Action(Hand::Left, Input::Tracking).TrackingFlags(), 0);
  EXPECT_FALSE(devices->FindAction("Left/IsTracked")->IsPressed());
}

}  // namespace
