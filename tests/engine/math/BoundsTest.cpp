/*
 * Checks that an empty box closes around its first point and then stretches to the next.
 */
#include <gtest/gtest.h>

#include "engine/math/Types.h"

using namespace engine;

TEST(Bounds, GrowsFromNothing) {
  Bounds box;
  EXPECT_TRUE(box.IsEmpty());
  box.Grow({1, 2, 3});
  box.Grow({-1, 5, 3});
  EXPECT_FALSE(box.IsEmpty());
  EXPECT_EQ(box.Centre(), Vec3(0, 3.5f, 3));
  EXPECT_EQ(box.Size(), Vec3(2, 3, 0));
}
