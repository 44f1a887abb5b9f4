/*
 * Gives the input tests a running program without a display, with a simulated headset and the
 * player rig in it. The constructor starts the program, makes the rig and runs the first frames;
 * the static helpers then look up controllers, gestures and the device through the current
 * instances.
 */
#pragma once

#include <gmock/gmock.h>

#include "../support/StartProgram.h"
#include "engine/core/World.h"
#include "engine/devices/Devices.h"
#include "engine/driver/Driver.h"
#include "engine/scene/Template.h"
#include "input/controllers/KelvaneControllerHandler.h"
#include "input/controllers/KelvaneControllerManager.h"
#include "input/gestures/GestureHandler.h"
#include "input/gestures/GestureManager.h"

// A program without a display, and a person with the player rig in it.
class RigTest : public testing::Test {
 protected:
  // Each frame advances time by a fixed step, 1/60 s unless a test asks otherwise, so timings do
  // not depend on the machine.
  explicit RigTest(std::vector<std::string> arguments = {}, double framesPerSecond = 60) {
    application =
        StartProgram({.size = {640, 360}, .arguments = std::move(arguments), .fixedStep = 1 / framesPerSecond});
    driver = &application->GetDriver();
    rig = engine::Template::Get("PlayerRig")->Make();
    driver->RunFrames(2);
  }

  static brindlow::KelvaneControllerHandler& Controller(engine::Hand hand) {
    const brindlow::KelvaneControllerManager& controllers = *brindlow::KelvaneControllerManager::Instance;
    return hand == engine::Hand::Right ? *controllers.RightController() : *controllers.LeftController();
  }
  static brindlow::GestureHandler& Gestures(engine::Hand hand) { return *Controller(hand).GestureHandler(); }
  static brindlow::GestureManager& Manager() { return *brindlow::GestureManager::Instance; }
  // The device is looked up on each call because a test may replace it. The cast throws if the
  // current device is not a simulated one.
  static engine::SimulatedDevice& Device() {
    return dynamic_cast<engine::SimulatedDevice&>(engine::Devices::Get().Current());
  }

  // Declared first and therefore destroyed last, after the reference to the rig; the driver
  // belongs to it.
  std::unique_ptr<engine::Application> application;
  engine::Driver* driver;
  engine::Ref<engine::SceneObject> rig;
};
