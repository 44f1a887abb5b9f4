// Tours once more, with a headset.
#include "HeadsetStage.h"

namespace {

class HeadsetTourTest : public HeadsetStage {
 protected:
  bool RunFrame() override {
    const bool goesOn = HeadsetStage::RunFrame();
    // Adds one for a transparent frame and nothing for another.
    transparentFrames += runtime->LastFrame().isTransparent;
    return goesOn;
  }
  int transparentFrames = 0;
};

TEST_F(HeadsetTourTest, Walking) {
  runtime->Room() = {{testruntime::Plane::Kind::Wall, {.position = {0, 1.4f, -3}}, 6, 2.8f}};
  Start();
  PlayTour("walking");
  // The tour has to show the real room at some time and hide it again before it ends.
  EXPECT_GT(transparentFrames, 0);
  EXPECT_FALSE(runtime->LastFrame().isTransparent);
}

}  // namespace
