/*
 * Checks the engine's mathematics against results worked out by hand. Angles are in degrees, with
 * x to the right, y up and z forward, so a positive turn about up leads from forward to right.
 * Many cases sit where a plain formula breaks down, such as opposite directions, angles around 0
 * and 360, or vectors close to zero.
 */
#include "engine/math/Math.h"

#include <gtest/gtest.h>

#include "engine/math/AnimationCurve.h"
#include "engine/math/Gradient.h"

using namespace engine;

namespace {

void ExpectNear(Vec3 found, Vec3 wanted, float tolerance = 1e-4f) {
  EXPECT_LT(glm::length(found - wanted), tolerance) << found.x << ", " << found.y << ", " << found.z << " instead of "
                                                    << wanted.x << ", " << wanted.y << ", " << wanted.z;
}

TEST(Math, AnglesTurnAboutZThenXThenY) {
  ExpectNear(FromAngles({0, 90, 0}) * kForward, kRight);
  ExpectNear(FromAngles({90, 0, 0}) * kForward, -kUp);
  ExpectNear(FromAngles({90, 90, 90}) * kRight, kRight);  // up, forward, right
  // Angles come back between 0 and 360, so 350 must not return as -10. Here x keeps away from 90
  // and 270, where the three angles are not unique.
  for (const Vec3 angles :
       {Vec3(30, 45, 60), Vec3(350, 0, 0), Vec3(0, 270, 180), Vec3(89, 359, 1), Vec3(271, 200, 300)})
    ExpectNear(ToAngles(FromAngles(angles)), angles, 0.01f);
  for (const float x : {90.0f, 270.0f}) {  // y and z can't be told apart, but the rotation is the same
    const Quat straight = FromAngles({x, 40, 25});
    EXPECT_LT(AngleBetween(FromAngles(ToAngles(straight)), straight), 0.1f);
  }
}

TEST(Math, Tolerances) {
  EXPECT_TRUE(AreEqual(Vec3(0), Vec3(0.9e-5f, 0, 0)));
  EXPECT_FALSE(AreEqual(Vec3(0), Vec3(1.1e-5f, 0, 0)));
  const Quat turned = FromAngles({10, 20, 30});
  EXPECT_TRUE(AreEqual(turned, turned));
  // A quaternion and its negative are the same rotation. AreEqual compares the numbers and tells
  // them apart, while AngleBetween finds no angle.
  EXPECT_FALSE(AreEqual(turned, -turned));
  EXPECT_EQ(AngleBetween(turned, -turned), 0);
  EXPECT_NEAR(AngleBetween(kNoRotation, AngleAxis(-120, kUp)), 120, 1e-3);
  // A vector this short has no direction and becomes zero; one twice as long is normalized.
  EXPECT_EQ(Normalized(Vec3(1e-5f, 0, 0)), Vec3(0));
  EXPECT_EQ(Normalized(Vec3(2e-5f, 0, 0)), kRight);
}

// A half goes to the even neighbour, so 1.5 and 2.5 both give 2. What an int can't hold stops at
// its limit.
TEST(Math, RoundsHalvesToEven) {
  const std::pair<double, int> cases[] = {{0.5, 0},   {1.5, 2},      {2.5, 2},       {-0.5, 0},
                                          {-1.5, -2}, {2.500001, 3}, {1e12, INT_MAX}};
  for (const auto& [value, rounded] : cases) EXPECT_EQ(RoundToInt(value), rounded) << value;
}

TEST(Math, LooksAndTurnsOver) {
  for (const Vec3 forward : {Vec3(1, 2, 3), Vec3(0, -1, 0), Vec3(0, 5, 0), Vec3(0, 0, -1)}) {
    ExpectNear(LookRotation(forward) * kForward, glm::normalize(forward));
    ExpectNear(FromTo(kForward, forward) * kForward, glm::normalize(forward));
    // Exactly and almost opposite directions: their cross product is zero or nearly so and gives
    // no good axis to turn about.
    for (const Vec3 back : {-forward, Vec3(0.001f, 0, 0.0005f) - forward})
      ExpectNear(FromTo(forward, back) * glm::normalize(forward), glm::normalize(back));
  }
  // Up is made square to forward: (1, 1, 0) less its part along (1, 0, 1), which is (0.5, 0, 0.5),
  // leaves (0.5, 1, -0.5).
  ExpectNear(LookRotation({1, 0, 1}, {1, 1, 0}) * kUp, glm::normalize(Vec3(0.5f, 1, -0.5f)));
  EXPECT_EQ(LookRotation(Vec3(0)), kNoRotation);
  EXPECT_NEAR(SignedAngle(kForward, kRight, kUp), 90, 1e-3);
  EXPECT_NEAR(SignedAngle(kRight, kForward, kUp), -90, 1e-3);
}

TEST(Math, WrapsAndTakesTheShorterWay) {
  EXPECT_FLOAT_EQ(Repeat(-1, 3), 2);
  EXPECT_FLOAT_EQ(PingPong(4, 3), 2);
  EXPECT_FLOAT_EQ(PingPong(-1, 3), 1);
  // Adding 360 to so small a negative number rounds to 360 in a float, which must still come out
  // as 0.
  EXPECT_EQ(WrapAngle(-1e-9f), 0);
  EXPECT_FLOAT_EQ(AngleFromTo(350, 20), 30);
  EXPECT_FLOAT_EQ(AngleFromTo(20, 350), -30);
  // Half of the 30 degrees from 350 up to 20, and the result is not wrapped to 5.
  EXPECT_FLOAT_EQ(LerpAngle(350, 20, 0.5f), 365);
  EXPECT_FLOAT_EQ(TurnTowards(10.0f, 350.0f, 5), 5);
  const Quat far = AngleAxis(170, kUp);
  // -far is the same rotation as far, so halfway is 85 degrees and not the long way round.
  EXPECT_LT(AngleBetween(Lerp(kNoRotation, -far, 0.5f), AngleAxis(85, kUp)), 0.1f);
  EXPECT_NEAR(AngleBetween(TurnTowards(kNoRotation, far, 30), AngleAxis(30, kUp)), 0, 0.1);
}

TEST(Math, DampingArrivesWithoutPassing) {
  float height = 0, speed = 0;
  for (int frame = 0; frame < 60; ++frame) {
    const float before = height;
    // The speed is carried from one call to the next and must start at 0 for a new movement.
    height = SmoothDamp(height, 10, speed, 0.2f, 0.02f);
    ASSERT_GE(height, before);
    ASSERT_LE(height, 10);
  }
  EXPECT_NEAR(height, 10, 0.01);

  // The same end whatever the frames.
  Vec3 fine(0), fineSpeed(0), coarse(0), coarseSpeed(0);
  // Both runs cover 0.2 s, in 100 steps or in 10.
  for (int i = 0; i < 100; ++i) fine = SmoothDamp(fine, {3, 4, 0}, fineSpeed, 0.4f, 0.002f);
  for (int i = 0; i < 10; ++i) coarse = SmoothDamp(coarse, {3, 4, 0}, coarseSpeed, 0.4f, 0.02f);
  ExpectNear(fine, coarse, 0.1f);

  speed = 0;
  // The speed limit of 2 allows at most 0.2 in a step of 0.1 s.
  EXPECT_LE(SmoothDamp(0, 100, speed, 1, 0.1f, 2), 0.2f);
}

TEST(Math, RaysMeetBoxesAndPlanes) {
  const Bounds box{{-1, -1, 4}, {1, 1, 6}};
  EXPECT_FLOAT_EQ(Hit(Ray{}, box).value(), 4);
  // A ray that starts inside the box hits it at distance 0.
  EXPECT_FLOAT_EQ(Hit(Ray{{0, 0, 5}, kUp}, box).value(), 0);
  EXPECT_FALSE(Hit(Ray{Vec3(0), -kForward}, box));
  EXPECT_FALSE(Hit(Ray{{2, 0, 0}, kForward}, box));
  EXPECT_FLOAT_EQ(Hit(Ray{{0, 3, 0}, -kUp}, Plane::At({5, 1, 5}, kUp)).value(), 2);
  EXPECT_FALSE(Hit(Ray{{0, 3, 0}, kUp}, Plane{}));

  // The turn takes (x, y) to (-y, x), so y from 0 to 2 becomes x from -2 to 0.
  const Bounds turned = Transformed({{-1, 0, 0}, {1, 2, 0}}, glm::mat4_cast(AngleAxis(90, kForward)));
  ExpectNear(turned.min, {-2, -1, 0});
  ExpectNear(turned.max, {0, 1, 0});
}

TEST(Math, CurvesAndGradients) {
  const AnimationCurve line = AnimationCurve::Line(1, 10, 3, 20);
  for (const auto& [time, value] : {std::pair(0.0f, 10.0f), {2.0f, 15.0f}, {2.5f, 17.5f}, {9.0f, 20.0f}})
    EXPECT_NEAR(line.At(time), value, 1e-4) << time;
  AnimationCurve step{{{0, 1}, {1, 5}}};
  EXPECT_NEAR(step.At(0.5f), 3, 1e-4);
  // An infinite slope makes a step: the value stays at 1 until the next key.
  step.keys[0].out = std::numeric_limits<float>::infinity();
  EXPECT_EQ(step.At(0.99f), 1);
  EXPECT_EQ(AnimationCurve().At(3), 0);

  const Gradient gradient{{{0, {0, 0, 0, 1}}, {0.5f, {1, 0, 0, 1}}, {1, {1, 0, 0, 0}}}};
  EXPECT_EQ(gradient.At(0.25f), (Color{0.5f, 0, 0, 1}));
  EXPECT_EQ(gradient.At(0.75f), (Color{1, 0, 0, 0.5f}));
  // Beyond the last key its colour holds.
  EXPECT_EQ(gradient.At(7), (Color{1, 0, 0, 0}));
}

}  // namespace
