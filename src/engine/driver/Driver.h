#pragma once

#include <filesystem>
#include <functional>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

#include "engine/core/Ref.h"
#include "engine/core/SceneObject.h"
#include "engine/devices/SimulatedDevice.h"

namespace engine {

// What a command of the Driver throws when it can't be done. `what` also tells what was on screen
// and where its picture is.
struct DriverFailure : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// What every command throws once the program has ended.
struct ProgramEnded : DriverFailure {
  using DriverFailure::DriverFailure;
};

// Plays a person: looks, points, presses, types and waits. Tests and scripts use the same commands,
// each of which runs the frames it needs. Call it between frames.
//
// A target is an object's name ("Pump"), the end of its path ("Panel/Ok") or a text that is shown
// ("Load model"). Of several the nearest one in view is taken.
class Driver {
 public:
  enum class Button { Trigger, Grip, Menu, Rotate, Thumbstick };

  // `runFrame` returns false once the program ends.
  Driver(SimulatedDevice& device, std::function<bool()> runFrame);

  void LookAt(std::string_view target);
  void LookAt(Vec3 point);
  void StandAt(Vec3 feet);  // walks there at once
  // The hand follows the target until it points at something else.
  void PointAt(std::string_view target, Hand hand = Hand::Right);
  void PointAt(Vec3 point, Hand hand = Hand::Right);

  void Press(Button button, Hand hand = Hand::Right);  // down and up
  void Hold(Button button, Hand hand = Hand::Right);
  void Release(Button button, Hand hand = Hand::Right);
  void PushThumbstick(Vec2 value, Hand hand = Hand::Right);      // until it is pushed again
  void Click(std::string_view target, Hand hand = Hand::Right);  // points at it and presses the trigger
  void Scroll(Vec2 lines, Hand hand = Hand::Right);

  void Type(std::string_view text);     // into the selected field
  void PressKey(std::string_view key);  // "Enter", "Backspace", "Left", …

  void LoseController(Hand hand);
  void FindController(Hand hand);
  void TakeOff();
  void PutOn();

  void RunFrames(int count);
  void Wait(float seconds);  // of game time
  // Time-outs are in real seconds. `what` completes "waited 5 s for …".
  void WaitFor(std::string_view what, const std::function<bool()>& condition, float seconds = 5);
  void WaitUntilShown(std::string_view target, float seconds = 5);
  void WaitUntilGone(std::string_view target, float seconds = 5);
  bool IsShown(std::string_view target) const;

  // Where pictures go and how large they are.
  void SetPictures(std::filesystem::path folder, Int2 size);
  // What the person sees now, as NAME.png. Returns the file.
  std::filesystem::path TakePicture(std::string_view name);

  // Head and hands take this long to reach a new target: for people who watch. 0 for tests.
  void SetGlide(float seconds) { glide_ = seconds; }

  std::string DescribeTree(std::string_view target = {}, int depth = 100);  // of everything, or below the target
  std::string DescribeScreen() const;                                             // the texts and widgets in view
  std::string DescribeTimes() const;  // milliseconds by phase, since the last call of ResetTimes
  void ResetTimes();

  // Saves what is seen, and throws.
  [[noreturn]] void Fail(std::string_view reason);

 private:
  struct Aim {
    Ref<SceneObject> target;
    std::optional<Vec3> point;
  };

  SceneObject& Require(std::string_view target);
  void Frame();
  void Glide(const std::function<void(float)>& move);
  void TurnHands();
  void SetButton(Button button, Hand hand, bool isDown);
  bool IsPointedAt(const SceneObject& target) const;
  std::string WhatIsInFront() const;

  SimulatedDevice& device_;
  std::function<bool()> runFrame_;
  Aim aims_[2];
  float floor_ = 0;  // below the feet, in the tracking space
  float glide_ = 0;
  bool hasEnded_ = false;
  std::filesystem::path pictures_ = "pictures";
  Int2 pictureSize_{1280, 720};
  int frames_ = 0;
  std::vector<double> phaseSums_, phaseWorst_;
};

}  // namespace engine
