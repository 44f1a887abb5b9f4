#pragma once

#include <gmock/gmock.h>

#include "../support/FileMicrophone.h"
#include "../support/WholeProgramTest.h"
#include "engine/core/World.h"
#include "engine/scene/Template.h"

// The whole application on its start screen, to which tests add the templates of a scene with media.
class MediaTest : public WholeProgramTest {
 protected:
  void SetUp() override {
    WholeProgramTest::SetUp();
    program.Play("clock real");
  }

  template <class T>
  static T& Make(const char* name, engine::SceneObject* parent = nullptr) {
    return *engine::Template::Get(name)->Make(parent)->GetBelow<T>(engine::Reach::InactiveToo);
  }

  // Sound and video take real time, which a busy machine stretches.
  void WaitFor(std::string_view what, const std::function<bool()>& condition) { driver.WaitFor(what, condition, 120); }

  // Before the first frame, when the program chooses its sound driver.
  const FileMicrophone microphone{ToneAfter(0.3, 0.5)};
};
