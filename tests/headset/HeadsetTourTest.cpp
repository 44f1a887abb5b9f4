// Tours once more, with every pose and button going through the OpenXR loader and the test run-time.
#include <gmock/gmock.h>

#include "../engine/devices/HeadsetRuntime.h"
#include "../support/TourStage.h"
#include "engine/app/Application.h"
#include "engine/devices/Devices.h"
#include "engine/driver/Driver.h"
#include "engine/driver/Script.h"
#include "engine/scene/Scenes.h"
#include "start/DefaultPlatform.h"

using namespace engine;

namespace {

testruntime::Pose ToRuntime(const Pose& pose) {
  const Quat q = pose.rotation;
  return {{-q.x, -q.y, q.z, q.w}, {pose.position.x, pose.position.y, -pose.position.z}};
}

testruntime::Controller ToRuntime(const ControllerState& state) {
  return {.isConnected = state.isTracked,
          .grip = ToRuntime(state.grip.pose),
          .aim = ToRuntime(state.aim.pose),
          .trigger = state.trigger,
          .squeeze = state.squeeze,
          .thumbstickX = state.thumbstick.x,
          .thumbstickY = state.thumbstick.y,
          .thumbstickClick = state.thumbstickClick,
          .thumbstickTouch = state.thumbstickTouch,
          .lowerButton = state.rotateButton,
          .upperButton = state.menuButton};
}

// The driver moves a device that the program knows nothing of; before each frame the run-time copies it.
class HeadsetTourTest : public testing::Test {
 protected:
  static constexpr const char* kProgram = "main";
  static constexpr double kStep = 1.0 / 60;

  void Play(const std::string& tour) {
    for (const auto& [name, value] : stage.EnvironmentOf(kProgram)) setenv(name.c_str(), value.c_str(), 1);
    setenv("GALLIUM_NOOP", "1", 1);    // drops the drawing, which a headset asks for in every frame
    setenv("GALLIUM_THREAD", "0", 1);  // that driver crashes with a thread of its own
    brindlow::SetDefaultPlatform(stage.Platform().Address());
    std::string fault;
    application = Application::Start({.withDisplay = false, .fixedStep = kStep}, fault);
    ASSERT_TRUE(application) << fault;
    ASSERT_EQ(Devices::Get().Current().RuntimeName(), "Test runtime");
    Scenes::Load("First");

    const auto script = Script::Load(SOURCE_FOLDER "/assets/tours/" + tour + ".script", fault);
    ASSERT_TRUE(script) << fault;
    Driver driver(person, std::bind_front(&HeadsetTourTest::RunFrame, this), kStep);
    driver.SetPictures(stage.HomeOf(kProgram), {64, 64});
    script->Play(driver, [this](const auto& request) { return stage.Answer(kProgram, request); });
    EXPECT_THAT(runtime->TakeFaults(), testing::IsEmpty());
  }

  bool RunFrame() {
    runtime->SetHead(ToRuntime(person.Head().pose));
    for (Hand hand : kHands) runtime->Hand(static_cast<int>(hand)) = ToRuntime(person.Controller(hand));
    const bool goesOn = application->RunFrame();
    transparentFrames += runtime->LastFrame().isTransparent;
    return goesOn;
  }

  TourStage stage;
  HeadsetRuntime runtime;
  SimulatedDevice person;
  std::unique_ptr<Application> application;
  int transparentFrames = 0;
};

TEST_F(HeadsetTourTest, Walking) {
  runtime->Room() = {{testruntime::Plane::Kind::Wall, {.position = {0, 1.4f, -3}}, 6, 2.8f}};
  Play("walking");
  EXPECT_GT(transparentFrames, 0);
  EXPECT_FALSE(runtime->LastFrame().isTransparent);
}

}  // namespace
