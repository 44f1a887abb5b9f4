/*
 * Starts a real instance of the program for each test and gives fixtures short ways into its
 * world. The constructor builds the application, fills it from a scene or with two default
 * templates, and runs three frames, so a derived fixture's members and constructor body already
 * find a running world. `Make` and both `Find` functions hand out references to objects that the
 * world owns.
 */
#pragma once

#include <gmock/gmock.h>

#include "../support/SetField.h"
#include "../support/StartProgram.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/driver/Driver.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Template.h"

// A program without a display, with what panels rely on: `Make` adds templates to it.
class InterfaceTest : public testing::Test {
 protected:
  // With a scene of assets/scenes, or empty but for the person.
  explicit InterfaceTest(const std::string& scene = {}) {
    application = StartProgram({.pictures = BINARY_FOLDER "/pictures", .size = {640, 360}, .fixedStep = 1.0 / 60});
    driver = &application->GetDriver();
    if (scene.empty()) {
      Make("PlayerPlace");
      Make("PanelInterface");
    } else {
      engine::Scenes::Load(scene);
    }
    driver->RunFrames(3);
  }

  static engine::SceneObject& Make(const char* name, engine::Vec3 position = {0, 1.5f, 1.5f}) {
    return *engine::Template::Get(name)->Make(nullptr,
                                              [&](engine::SceneObject& object) { object.SetLocalPosition(position); });
  }
  static engine::SceneObject& Find(std::string_view name) {
    // Inactive objects count too, so a test can look up a panel that is hidden at that moment.
    engine::SceneObject* found = engine::World::Get().FindObject(name, engine::Reach::InactiveToo);
    if (!found) throw std::runtime_error("there is no " + std::string(name));
    return *found;
  }
  template <class T>
  static T& Find() {
    T* found = engine::World::Get().Find<T>(engine::Reach::InactiveToo);
    if (!found) throw std::runtime_error("nothing of that class");
    return *found;
  }

  std::unique_ptr<engine::Application> application;
  // Not owned: it points into `application` and is valid only as long as that lives.
  engine::Driver* driver;
};
