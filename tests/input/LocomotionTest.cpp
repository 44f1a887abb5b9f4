/*
 * Checks how the person moves: walking, flying, rotating, snap turns and the bounds that hold them
 * in. The tests choose a mode, push the simulated thumbstick, let time pass and read the tracking
 * origin, head or feet. Sudden changes of place have to happen while the view is dark, so some
 * tests wait for the very moment of the change and look at the darkness there.
 */
#include "input/mixedreality/MixedRealityManager.h"
#include "Walker.h"

using namespace brindlow;
using engine::Hand;
using engine::Vec3;
using testing::ElementsAre;

namespace {

using LocomotionTest = WalkerTest;

TEST_F(LocomotionTest, TheMenuButtonCyclesTheModesThatTheRoomAllows) {
  // Three presses go once round, so the last entry is the mode that the circle began with.
  const auto cycle = [&] {
    std::vector<Mode> modes;
    for (int i = 0; i < 3; ++i) {
      driver->Press(Button::Menu);
      modes.push_back(Navigation().Mode());
    }
    return modes;
  };
  EXPECT_THAT(cycle(), ElementsAre(Mode::Fly, Mode::Teleport, Mode::Walk));
  // Teleport is no longer offered in mixed reality, and the circle goes on with Fly from there.
  Choose(Mode::Teleport);
  MixedRealityManager::Instance->SetMixedRealityState(true);
  EXPECT_THAT(cycle(), ElementsAre(Mode::Fly, Mode::Rotate, Mode::Walk));

  Choose(Mode::Rotate);
  Navigation().StopNavigation();
  MixedRealityManager::Instance->SetMixedRealityState(false);
  // Rotate isn't allowed outside mixed reality, so the mode falls back to Walk, but navigation
  // that was stopped stays stopped.
  EXPECT_EQ(Navigation().Mode(), Mode::Walk);
  EXPECT_FALSE(Navigation().IsNavigationActive());

  Navigation().StartNavigation();
  Navigation().OnTurboMeshStateChanged(true);
  EXPECT_THAT(cycle(), testing::Each(Mode::Teleport));
}

TEST_F(LocomotionTest, AGestureStopsNavigationAndTheMenuButtonResumesIt) {
  Choose(Mode::Fly);
  Manager().StartRotateGesture();
  driver->PushThumbstick({0, 1});
  driver->Wait(0.5f);
  EXPECT_EQ(Origin().Position(), Vec3(0));
  driver->Press(Button::Menu);
  // The press resumes Fly and doesn't move on to the next mode. The stick is still pushed, so
  // movement begins at once.
  EXPECT_EQ(Navigation().Mode(), Mode::Fly);
  EXPECT_GT(Origin().Position().z, 0);
}

TEST_F(LocomotionTest, WalkingStaysLevelAndFlyingFollowsTheGazeUpToTheBounds) {
  Navigation().SetNavigationBounds({{-2, 0, -2}, {2, 1, 2}});
  // Flying down ends when the head is at the floor, which puts the origin an eye height below it.
  const float eyeHeight = Head().LocalPosition().y;
  const struct {
    Mode mode;
    Vec3 headAngles;
    engine::Vec2 stick;
    Vec3 end;
  } cases[] = {
      {Mode::Walk, {-40, 0, 0}, {0, 1}, {0, 0, 2}},
      {Mode::Walk, {0, 90, 0}, {1, 0}, {0, 0, -2}},
      {Mode::Fly, {-40, 90, 0}, {0, 1}, {2, 1, 0}},
      {Mode::Fly, {40, 0, 0}, {0, 1}, {0, -eyeHeight, 2}},
  };
  for (const auto& one : cases) {
    Choose(one.mode);
    Origin().SetPosition(Vec3(0));
    Device().SetHead({Device().Head().pose.position, engine::FromAngles(one.headAngles)});
    driver->PushThumbstick(one.stick);
    // Long enough to reach the edge: 1.6 metres a second for two seconds would be 3.2, and the
    // bound is at 2.
    driver->Wait(2);
    driver->PushThumbstick({0, 0});
    EXPECT_THAT(Origin().Position(), IsWithin(0.06f, one.end));
  }
}

TEST_F(LocomotionTest, WhoeverIsOutsideNewBoundsIsBroughtInsideAndNeverFlung) {
  driver->StandAt({15, 0, 0});
  Navigation().SetNavigationBounds({{-2, 0, -2}, {2, 1, 2}});
  // The person starts at 15, so falling below 14 marks the jump itself, and the view must be dark
  // then.
  driver->WaitFor("the way inside", [&] { return Feet().x < 14; });
  EXPECT_GT(Darkness(), 0.9f);
  driver->Wait(0.3f);
  EXPECT_THAT(Feet(), IsWithin(1e-3f, Vec3(2, 0, 0)));
  driver->PushThumbstick({0, 0.3f});  // the tracking space's origin is still outside
  driver->Wait(0.15f);
  EXPECT_THAT(Feet(), IsWithin(0.5f, Vec3(2, 0, 0)));
}

TEST_F(LocomotionTest, WhoeverFlewDownToTheFloorStandsOnItBeforeWalking) {
  Choose(Mode::Fly);
  Device().SetHead({Device().Head().pose.position, engine::FromAngles({80, 0, 0})});
  driver->PushThumbstick({0, 1});
  driver->Wait(2);
  driver->PushThumbstick({0, 0});
  // With the head on the floor the feet are an eye height below it, and leaving Fly has to lift
  // them.
  EXPECT_NEAR(Head().Position().y, 0, 0.01f);
  driver->Press(Button::Menu);
  driver->WaitFor("the way up", [&] { return Feet().y > -0.5f; });
  EXPECT_GT(Darkness(), 0.9f);
  EXPECT_NEAR(Feet().y, 0, 1e-3f);
}

TEST_F(LocomotionTest, ClickingTheStickHurriesAndLettingGoStopsAtOnce) {
  const auto walkedInHalfASecond = [&] {
    const float start = Origin().Position().z;
    driver->Wait(0.5f);
    return Origin().Position().z - start;
  };
  driver->PushThumbstick({0, 1});
  // The first half second includes speeding up, so it isn't measured. The same goes for the one
  // after the click.
  walkedInHalfASecond();
  const float usual = walkedInHalfASecond();
  driver->Hold(Button::Thumbstick);
  walkedInHalfASecond();
  EXPECT_NEAR(walkedInHalfASecond() / usual, 4, 0.2f);
  driver->LoseController(Hand::Right);
  EXPECT_EQ(walkedInHalfASecond(), 0);
}

class FrameRateTest : public WalkerTest, public testing::WithParamInterface<double> {
 protected:
  FrameRateTest() : WalkerTest(GetParam()) {}
};

TEST_P(FrameRateTest, DoesNotChangeTheWalkingSpeed) {
  driver->PushThumbstick({0, 1});
  for (const float speed : {1.6f, 6.4f}) {
    driver->Wait(1);
    const float start = Origin().Position().z;
    driver->Wait(1);
    // Allows for one frame's travel: at 15 frames and 6.4 metres a second that is about 0.43, plus
    // 0.01.
    EXPECT_NEAR(Origin().Position().z - start, speed, speed / static_cast<float>(GetParam()) + 0.01f);
    // Makes the second round four times as fast: 1.6 becomes 6.4.
    driver->Hold(Button::Thumbstick);
  }
}

INSTANTIATE_TEST_SUITE_P(, FrameRateTest, testing::Values(15.0, 60.0, 120.0));

TEST_F(LocomotionTest, RotateModeTurnsEightDegreesASecond) {
  MixedRealityManager::Instance->SetMixedRealityState(true);
  Choose(Mode::Rotate);
  driver->PushThumbstick({1, 0});
  driver->Wait(2);
  // Two seconds at eight degrees make 16.
  EXPECT_NEAR(Origin().Angles().y, 16, 0.7f);
  EXPECT_EQ(Origin().Position(), Vec3(0));
}

TEST_F(LocomotionTest, SnapTurnsHappenInTheDarkAroundTheHeadOneAtATime) {
  Navigation().StopNavigation();
  // Away from the origin, so a turn around the wrong point would move the head.
  driver->StandAt({1, 0, 2});
  const Vec3 head = Head().Position();
  Gestures(Hand::Right).RotatePressed();
  driver->RunFrames(2);
  // Comes while the first turn is under way and must be dropped, or the result would be 180
  // degrees and not 90.
  Gestures(Hand::Right).RotatePressed();
  driver->WaitFor("the turn", [&] { return Origin().Angles().y != 0; });
  EXPECT_GT(Darkness(), 0.8f);
  driver->Wait(0.4f);
  EXPECT_NEAR(Origin().Angles().y, 90, 0.01f);
  EXPECT_THAT(Head().Position(), IsWithin(1e-4f, head));
  EXPECT_EQ(Darkness(), 0);

  driver->Press(Button::Rotate, Hand::Left);
  driver->Wait(0.4f);
  // The left hand turns the other way, which undoes the 90 degrees.
  EXPECT_THAT(Origin().Forward(), IsWithin(1e-4f, engine::kForward));
}

}  // namespace
