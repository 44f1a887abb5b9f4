/*
 * Checks the device that turns mouse and keys into a head and two hand controllers. Events go in
 * through Handle and take effect in Move, so the helpers run a frame after each event, and the
 * tests then read the resulting poses and buttons. SetMeasure supplies the scene: given a ray, it
 * returns how far away something is met, and the device uses that to aim the hand at what the eye
 * sees under the mouse. Most checks turn a point on the hand's ray back into window coordinates
 * and compare it with the mouse.
 */
#include "engine/devices/DesktopDevice.h"

#include <gtest/gtest.h>

#include "engine/math/Math.h"

using namespace engine;

namespace {

using Kind = WindowEvent::Kind;
using Sight = DesktopDevice::Sight;

// Measured along the ray, not along z: with a direction whose z is 0.5, a wall 3 m ahead is 6 m
// away. A wall behind gives a negative result and counts as infinitely far; so does a parallel
// one, where the division gives infinity or no number.
float DistanceToWall(const Ray& ray, float z) {
  const float distance = (z - ray.origin.z) / ray.direction.z;
  return distance >= 0 ? distance : std::numeric_limits<float>::infinity();
}

void ExpectNear(Vec3 is, Vec3 expected) {
  EXPECT_LT(glm::length(is - expected), 0.02f) << is.x << " " << is.y << " " << is.z;
}

// A window twice as wide as high, and a wall 3 m ahead. Each action is followed by a frame.
class DesktopDeviceTest : public testing::Test {
 protected:
  DesktopDeviceTest() {
    // The 90 degrees are the height of the view, so at depth 1 it reaches 1 up and 2 to the side.
    // InWindow relies on these figures.
    desktop.SetView(90, 2);
    desktop.SetMeasure([](const Ray& ray) { return Sight{DistanceToWall(ray, 3)}; });
    Frames(1);
  }

  void Frames(int count) {
    for (int i = 0; i < count; i++) desktop.Move(0.01f);
  }
  void Do(const WindowEvent& event) {
    desktop.Handle(event, true);
    Frames(1);
  }
  void Press(const char* key) { Do({.kind = Kind::KeyDown, .text = key}); }
  void Release(const char* key) { Do({.kind = Kind::KeyUp, .text = key}); }
  void Press(int button) { Do({.kind = Kind::MouseDown, .button = button}); }
  void MouseTo(Vec2 point) { Do({.kind = Kind::MouseMoved, .point = point}); }

  const ControllerState& Left() const { return desktop.Controller(Hand::Left); }
  const ControllerState& Right() const { return desktop.Controller(Hand::Right); }
  Vec3 Eye() const { return desktop.Head().pose.position; }
  Ray RightRay() const { return {Right().aim.pose.position, Right().aim.pose.rotation * kForward}; }
  Vec3 MetAt(float z) const { return RightRay().At(DistanceToWall(RightRay(), z)); }
  // Turns a point into window coordinates from 0 to 1. At depth 3, a point 3 m to the right gives
  // 3 / 3 / 4 + 0.5 = 0.75. Must change together with the view set in the constructor.
  Vec3 InWindow(Vec3 point) const {  // and its depth
    const Vec3 seen = glm::inverse(desktop.Head().pose.rotation) * (point - Eye());
    return {seen.x / seen.z / 4 + 0.5f, seen.y / seen.z / 2 + 0.5f, seen.z};
  }

  DesktopDevice desktop;
};

TEST_F(DesktopDeviceTest, TheHandPointsAtWhatIsUnderTheMouse) {
  for (Vec2 place : {Vec2(0.5f), Vec2(0.75f, 0.5f), Vec2(0.1f, 0.9f)}) {
    MouseTo(place);
    ExpectNear(InWindow(MetAt(3)), {place, 3});
  }
}

TEST_F(DesktopDeviceTest, AClickBesideAPanelDoesNotReachIt) {
  desktop.SetMeasure([](const Ray& ray) {  // a panel 1.5 m ahead, from 0.1 m right of the view's middle
    const float distance = DistanceToWall(ray, 1.5f);
    return ray.direction.z > 0 && ray.At(distance).x > 0.1f ? Sight{distance} : Sight{};
  });
  Frames(1);
  // The eye sees past the panel in the middle of the window, so the hand's ray must also cross the
  // panel's depth beside it.
  EXPECT_LT(MetAt(1.5f).x, 0.1f);
  // Lies at (0.8 - 0.5) * 4 * 1.5 = 1.8 m to the right at the panel's depth, well inside the
  // panel.
  MouseTo({0.8f, 0.5f});
  Press(WindowEvent::kLeft);
  EXPECT_GT(MetAt(1.5f).x, 0.1f);
  const Vec3 place = RightRay().origin;
  MouseTo(Vec2(0.5f));
  ExpectNear(RightRay().origin, place);  // what it drags stays in the hand
}

TEST_F(DesktopDeviceTest, AClickDoesNotReachWhatIsBehindTheEyeOrTooNearToBeDrawn) {
  // One roof is 0.1 m behind the eye, the other 0.03 m in front of it. A hand behind either would
  // hit the roof instead of the wall that the person sees.
  for (const float roof : {Eye().z - 0.1f, Eye().z + 0.03f}) {
    desktop.SetMeasure([roof](const Ray& ray) {  // and a wall so near that the hand points from the eye
      return Sight{std::min(DistanceToWall(ray, roof), DistanceToWall(ray, roof + 0.4f))};
    });
    Frames(1);
    // The ray has to start beyond the roof, so that the wall 0.4 m further on is the first thing
    // it meets.
    EXPECT_GT(RightRay().origin.z, roof);
    ExpectNear(InWindow(MetAt(roof + 0.4f)), {0.5f, 0.5f, roof + 0.4f - Eye().z});
  }
}

TEST_F(DesktopDeviceTest, WhatIsHeldStaysUnderTheMouseWhilePushedAndTwisted) {
  Press("G");
  // The held thing keeps this distance along the ray. From here on held() follows that point,
  // whatever the scene measures.
  const float length = DistanceToWall(RightRay(), 3);
  desktop.SetMeasure([](const Ray&) { return Sight{}; });  // the mouse runs ahead of what it drags
  const auto held = [&] { return InWindow(RightRay().At(length)); };
  MouseTo({0.3f, 0.7f});
  const Vec3 before = held();
  ExpectNear({Vec2(before), 0}, {0.3f, 0.7f, 0});

  // The wheel pushes away by more than half a metre, while the point must not shift in the window.
  Do({.kind = Kind::Wheel, .movement = {0, 5}});
  const Vec3 pushed = held();
  ExpectNear({Vec2(pushed), 0}, {0.3f, 0.7f, 0});
  EXPECT_GT(pushed.z, before.z + 0.5f);

  const Quat untwisted = Right().aim.pose.rotation;
  Press("T");
  Do({.kind = Kind::MouseMoved, .movement = {100, 0}});
  // While T is down, 100 units of mouse movement twist the hand by 40 degrees about its ray, so
  // the held point stays where it is.
  EXPECT_NEAR(AngleBetween(untwisted, Right().aim.pose.rotation), 40, 0.5f);
  ExpectNear(held(), pushed);
}

TEST_F(DesktopDeviceTest, ATracedPointStaysUnderTheMouseAtAnyDepthUntilTheRelease) {
  const auto putWallAt = [this](float z) {
    desktop.SetMeasure([z](const Ray& ray) { return Sight{DistanceToWall(ray, z)}; });
  };
  Press("G");
  // An ordinary grip keeps the depth it began with. Tracing aims at whatever lies under the mouse
  // now, here a wall that has come nearer.
  desktop.TraceUntilRelease();
  putWallAt(1.5f);
  MouseTo({0.3f, 0.7f});
  ExpectNear(InWindow(MetAt(1.5f)), {0.3f, 0.7f, 1.5f});
  Release("G");
  // The frame that handles the release must still aim at the traced point, or the trace would end
  // beside it.
  ExpectNear(InWindow(MetAt(1.5f)), {0.3f, 0.7f, 1.5f});

  Press("G");  // the next press carries again
  putWallAt(6);
  Frames(1);
  // The wall is now at 6, but an ordinary grip ignores that and still meets the mouse at the depth
  // of 1.5 where it began.
  ExpectNear(InWindow(MetAt(1.5f)), {0.3f, 0.7f, 1.5f});
}

TEST_F(DesktopDeviceTest, APressAndItsReleaseHappenWhereTheMouseWasThen) {
  for (const WindowEvent& event : {WindowEvent{.kind = Kind::MouseMoved, .point = {0.4f, 0.5f}},
                                   WindowEvent{.kind = Kind::MouseDown, .button = WindowEvent::kLeft},
                                   WindowEvent{.kind = Kind::MouseUp, .button = WindowEvent::kLeft},
                                   WindowEvent{.kind = Kind::MouseMoved, .point = {0.9f, 0.5f}}})
    desktop.Handle(event, true);
  // The four events arrive before a single frame has run, and the device spreads them over the
  // next four. Handled at once, the click would vanish or happen at 0.9, where the mouse went
  // afterwards.
  for (const auto& [x, trigger] : {std::pair(0.4f, 0), {0.4f, 1}, {0.4f, 0}, {0.9f, 0}}) {
    Frames(1);
    EXPECT_NEAR(InWindow(MetAt(3)).x, x, 0.001f);
    EXPECT_EQ(Right().trigger, trigger);
  }
}

TEST_F(DesktopDeviceTest, ReachesOutAndHoldsWithBothHands) {
  Press("F");
  Press("G");
  const Vec3 touching = RightRay().origin;
  // With F down the hand itself goes to the wall 3 m ahead of the eye, instead of pointing from
  // afar.
  EXPECT_LT(glm::distance(touching, Eye() + Vec3(0, 0, 3)), 0.05f);
  Press("Space");
  // Space has fixed the right hand in its grip, so it goes on holding after the keys are up, and
  // the next G closes the left hand.
  for (const char* key : {"Space", "F", "G"}) Release(key);
  MouseTo({0.2f, 0.5f});
  Press("G");
  EXPECT_EQ(Left().squeeze + Right().squeeze, 2);
  ExpectNear(RightRay().origin, touching);
  // A second Space lets the right hand go, while G still holds the left one closed.
  Press("Space");
  EXPECT_EQ(Left().squeeze, 1);
  EXPECT_EQ(Right().squeeze, 0);
}

TEST_F(DesktopDeviceTest, WalksWhereThePersonLooksAndFindsBack) {
  const Vec3 start = Eye();
  Press(WindowEvent::kRight);
  // 600 units make 90 degrees, or 0.15 degrees for each unit.
  Do({.kind = Kind::MouseMoved, .movement = {600, 0}});  // 90 degrees to the right
  Press("W");
  Frames(200);
  EXPECT_GT(Eye().x, 2.5f);
  // Leaves out x, along which the person walked; the other two must not have changed, as the way
  // forward has turned with the view.
  ExpectNear({0, Eye().y, Eye().z}, start);
  ExpectNear(desktop.Head().pose.rotation * kForward, kRight);
  Release("W");
  Press("Q");
  Frames(500);
  EXPECT_GT(Eye().y, 0.1f) << "the eyes stay above the floor";
  Release("Q");
  Press("Home");
  ExpectNear(Eye(), start);
  // Going home also asks for the entry placement, which is collected with this call.
  EXPECT_EQ(desktop.TakePlacement(), XrDevice::Placement::Entry);
}

TEST_F(DesktopDeviceTest, AMiddleButtonDragLooksAroundAndTakesHoldOfNothing) {
  Press(WindowEvent::kMiddle);
  Do({.kind = Kind::MouseMoved, .movement = {600, 0}});
  ExpectNear(desktop.Head().pose.rotation * kForward, kRight);
  EXPECT_EQ(Right().squeeze, 0);
}

TEST_F(DesktopDeviceTest, OnlyTheHandAtTheMousePoints) {
  EXPECT_TRUE(Right().isPointing && !Left().isPointing);
  Press("Left Ctrl");
  EXPECT_TRUE(Left().isPointing && !Right().isPointing);
}

TEST_F(DesktopDeviceTest, EveryButtonStaysWithItsHand) {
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
    Press("Left Ctrl");
    Press(each.key);
    // The modifier goes up before the key. The key's release must still reach the left hand,
    // though the right one is at the mouse by then.
    Release("Left Ctrl");
    EXPECT_TRUE(each.isDown(Left()));
    EXPECT_FALSE(each.isDown(Right()));
    Release(each.key);
    EXPECT_FALSE(each.isDown(Left()));
  }
}

TEST_F(DesktopDeviceTest, APressStaysWithItsHandUntilTheWindowLosesTheFocus) {
  Press("Left Ctrl");
  Press(WindowEvent::kLeft);
  Release("Left Ctrl");
  EXPECT_EQ(Left().trigger, 1);
  EXPECT_EQ(Right().trigger, 0);
  // A release outside the window might never arrive, so losing the focus has to let go of the
  // button.
  Do({.kind = Kind::FocusLost});
  EXPECT_EQ(Left().trigger, 0);
}

TEST_F(DesktopDeviceTest, KeysForATextFieldDoNotWalk) {
  // With false the key belongs to a text field, so the frames below must not move the eye.
  desktop.Handle({.kind = Kind::KeyDown, .text = "W"}, false);
  const Vec3 start = Eye();
  Frames(10);
  EXPECT_EQ(Eye(), start);
}

}  // namespace
