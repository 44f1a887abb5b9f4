#pragma once

#include <gmock/gmock.h>

#include "../engine/devices/HeadsetRuntime.h"
#include "../support/TourStage.h"
#include "engine/app/Application.h"
#include "engine/devices/Devices.h"
#include "engine/driver/Driver.h"
#include "engine/driver/Script.h"
#include "engine/scene/Scenes.h"
#include "start/DefaultPlatform.h"

// The whole program with a headset: every pose and button goes through the OpenXR loader and the test run-time. The
// driver moves a device that the program knows nothing of, and before each frame the run-time copies it.
class HeadsetStage : public testing::Test {
 protected:
  static constexpr const char* kProgram = "main";
  static constexpr double kStep = 1.0 / 60;

  void Start() {
    for (const auto& [name, value] : stage.EnvironmentOf(kProgram)) setenv(name.c_str(), value.c_str(), 1);
    setenv("GALLIUM_NOOP", "1", 1);    // drops the drawing, which a headset asks for in every frame
    setenv("GALLIUM_THREAD", "0", 1);  // that driver crashes with a thread of its own
    brindlow::SetDefaultPlatform(stage.Platform().Address());
    std::string fault;
    // In a window the context is a GLX one, which Khronos' validation layer knows: see docs/devices.md.
    const bool hasWindow = std::getenv("HEADSET_IN_WINDOW") != nullptr;
    application = engine::Application::Start({.withDisplay = hasWindow, .fixedStep = kStep}, fault);
    ASSERT_TRUE(application) << fault;
    ASSERT_EQ(engine::Devices::Get().Current().RuntimeName(), "Test runtime");
    engine::Scenes::Load("First");
    driver = std::make_unique<engine::Driver>(person, std::bind_front(&HeadsetStage::RunFrame, this), kStep);
    driver->SetPictures(stage.HomeOf(kProgram), {64, 64});
  }

  void Play(const std::optional<engine::Script>& script, const std::string& fault) {
    ASSERT_TRUE(script) << fault;
    script->Play(*driver, [this](const auto& request) { return stage.Answer(kProgram, request); });
    EXPECT_THAT(runtime->TakeFaults(), testing::IsEmpty());
  }
  void PlayTour(const std::string& name) {
    std::string fault;
    Play(engine::Script::Load(SOURCE_FOLDER "/assets/tours/" + name + ".script", fault), fault);
  }
  void Play(std::string_view commands) {
    std::string fault;
    Play(engine::Script::Read(commands, SOURCE_FOLDER "/assets/tours/test", fault), fault);
  }

  virtual bool RunFrame() {
    runtime->SetHead(ToRuntime(person.Head().pose));
    for (engine::Hand hand : engine::kHands) runtime->Hand(static_cast<int>(hand)) = ToRuntime(person.Controller(hand));
    return application->RunFrame();
  }

  TourStage stage;
  HeadsetRuntime runtime;
  engine::SimulatedDevice person;
  std::unique_ptr<engine::Application> application;
  std::unique_ptr<engine::Driver> driver;

 private:
  static testruntime::Pose ToRuntime(const engine::Pose& pose) {
    const engine::Quat q = pose.rotation;
    return {{-q.x, -q.y, q.z, q.w}, {pose.position.x, pose.position.y, -pose.position.z}};
  }

  static testruntime::Controller ToRuntime(const engine::ControllerState& state) {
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
};
