#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "engine/core/Ref.h"
#include "engine/core/SceneObject.h"
#include "engine/devices/SimulatedDevice.h"
#include "engine/driver/FrameMeter.h"
#include "engine/driver/LogWatch.h"

namespace engine {

class DeskUser;
class DesktopDevice;
struct WindowEvent;

// What a command of the Driver throws when it can't be done. `what` also tells what was on screen
// and where its picture is.
struct DriverFailure : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// What every command throws once the program has ended.
struct ProgramEnded : DriverFailure {
  using DriverFailure::DriverFailure;
};

// Simulates a user: looks, points, presses, types, waits and checks. Tests and scripts use the same commands, each of
// which runs the frames it needs. Call it between frames. docs/driver.md explains targets and time-outs.
class Driver {
 public:
  enum class Button { Trigger, Grip, Menu, Rotate, Thumbstick };
  enum class State { On, Off, Enabled, Disabled };
  using Place = std::variant<std::string, Vec3>;  // a target, or a point in the world
  static constexpr float kTimeout = 5;            // seconds

  // `runFrame` returns false once the program ends. `fixedStep`: the seconds of each frame, when the program runs on
  // its own clock.
  Driver(SimulatedDevice& device, std::function<bool()> runFrame, std::optional<double> fixedStep);
  ~Driver();
  // Makes SetAtDesk possible. `desk` is the same device; `handle` takes what mouse and keys do.
  void ProvideDesk(DesktopDevice& desk, std::function<void(const WindowEvent&)> handle);

  // Waits for the target to show.
  SceneObject& Require(std::string_view target);

  // Head and hands ---------------------------------------------------------------------------------

  void LookAt(std::string_view target);
  void LookAt(Vec3 point);
  void StandAt(Vec3 feet);  // walks there at once
  // The hand follows the target until it points at something else, moves, or presses what is no panel.
  void PointAt(std::string_view target, Hand hand = Hand::Right);
  void PointAt(Vec3 point, Hand hand = Hand::Right);
  // These take several frames, as a real hand does, and keep the buttons as they are.
  void MoveHandTo(const Place& place, Hand hand = Hand::Right);
  void MoveHandBy(Vec3 metres, Hand hand = Hand::Right);  // along the world's axes
  void Twist(Vec3 degrees, Hand hand = Hand::Right);      // about the hand's own axes; z rolls it
  void Raise(Hand hand);                                  // before the eyes, to see what it carries
  void Rest(Hand hand);                                   // back beside the body

  // Buttons ----------------------------------------------------------------------------------------

  void Press(Button button, Hand hand = Hand::Right);  // down and up
  void Hold(Button button, Hand hand = Hand::Right);
  void Release(Button button, Hand hand = Hand::Right);
  void HoldBoth(Button button);  // in the same frame
  void ReleaseBoth(Button button);
  void PushThumbstick(Vec2 value, Hand hand = Hand::Right);  // until it is pushed again
  // Waits until it is enabled, points at it and presses the trigger.
  void Click(std::string_view target, Hand hand = Hand::Right);
  // Points at `from`, holds the button, turns the ray to `to` and releases.
  void Drag(const Place& from, const Place& to, Button button = Button::Trigger, Hand hand = Hand::Right);
  // Drags a slider's handle to a fraction of its track, from the left or the bottom.
  void Slide(std::string_view slider, float fraction, Hand hand = Hand::Right);
  void Scroll(Vec2 lines, Hand hand = Hand::Right);
  void ScrollTo(std::string_view target);  // its list, until it shows

  void Type(std::string_view text);                          // into the selected field
  void Fill(std::string_view field, std::string_view text);  // clicks it and replaces its text
  void PressKey(std::string_view key);                       // "Enter", "Backspace", "Left", …

  // From here on the person sits at a desk, and uses head, hands and buttons with mouse and keys: one hand points.
  void SetAtDesk(bool on);
  void HoldKey(const std::string& key);  // any of the keyboard: "F", "Left Shift"
  void ReleaseKey(const std::string& key);

  void LoseController(Hand hand);
  void FindController(Hand hand);
  void TakeOff();
  void PutOn();

  // Waiting ----------------------------------------------------------------------------------------

  void RunFrames(int count);
  void Wait(float seconds);  // of game time
  // `what` completes "waited 5 s for …". Time in which background jobs run doesn't count against `seconds`.
  void WaitFor(std::string_view what, const std::function<bool()>& condition, float seconds = kTimeout);
  void WaitUntilShown(std::string_view target, float seconds = kTimeout);
  void WaitUntilGone(std::string_view target, float seconds = kTimeout);
  void WaitUntilIdle();  // until no background job has run for a moment
  bool IsShown(std::string_view target) const;
  // Keeps the program's own clock from running ahead of real time: for sound, video and other programs.
  void SetRealTime(bool on);
  bool IsRealTime() const { return !fixedStep_ || isRealTime_; }
  // On its own clock the program runs in lockstep: a frame waits for the background jobs, and time slices are counted
  // in steps. So a script takes the same course on every machine. Off to measure, or to act while a job runs.
  void SetLockstep(bool on);
  // The program: from then on every command throws ProgramEnded.
  bool HasEnded() const { return hasEnded_; }

  // Expectations: each waits up to kTimeout for it to come true ---------------------------------------

  void ExpectInView(std::string_view target);
  void ExpectCount(std::string_view target, int count);
  void ExpectText(std::string_view target, std::string_view pattern);  // a field's, or any text on or below it
  void ExpectState(std::string_view control, State state);
  void ExpectValue(std::string_view control, float value, float tolerance);  // of a slider, scroll bar or dropdown
  void ExpectPosition(std::string_view target, Vec3 position, float tolerance);
  void ExpectAngles(std::string_view target, Vec3 degrees, float tolerance);
  void ExpectScale(std::string_view target, float scale, float tolerance);
  void ExpectMaterial(std::string_view target, std::string_view material, int count);  // of meshes at or below it
  void ExpectColor(std::string_view target, Vec3 color, float tolerance);  // the mean of a UiTexture's middle third
  void ExpectNear(std::string_view target, std::string_view other, float metres);
  void Remember(std::string_view target);  // its pose, for the next three
  void ExpectMoved(std::string_view target);
  void ExpectMovedBy(std::string_view target, Vec3 metres, float tolerance);
  void ExpectTurned(std::string_view target, float degrees, float tolerance);
  void ExpectVibration(Hand hand);  // since the last such call
  void ExpectLog(std::string_view part);

  // The log since the driver's making. Errors are announced there.
  LogWatch& GetLog() { return log_; }
  void CheckLog();  // fails when an error was logged that nobody announced

  // Reporting --------------------------------------------------------------------------------------

  // Where pictures go and how large they are.
  void SetPictures(std::filesystem::path folder, Int2 size);
  // What the person sees now, as NAME.png. Returns the file.
  std::filesystem::path TakePicture(std::string_view name);

  // Head and hands take this long to reach a new target: for people who watch. 0 for tests.
  void SetGlide(float seconds) { glide_ = seconds; }

  std::string DescribeTree(std::string_view target = {}, int depth = 100);  // of everything, or below the target
  std::string DescribeScreen() const;                                       // the texts and widgets in view
  std::string DescribePose(std::string_view target);
  FrameMeter& Meter() { return meter_; }

  // Saves what is seen, and throws.
  [[noreturn]] void Fail(std::string_view reason);

 private:
  struct Aim {
    Ref<SceneObject> target;
    Vec3 offset{0};  // from the target's centre to a spot that the ray reaches, in the target's space
    std::optional<Vec3> point;
  };
  struct Remembered {
    Ref<SceneObject> object;
    Pose pose;
  };
  // What is wrong with the object; empty when nothing is.
  using Check = std::function<std::string(SceneObject&)>;

  void Frame();
  void Pace();
  bool IsInLockstep() const { return fixedStep_ && wantsLockstep_ && !isRealTime_; }
  void AwaitJobs();
  bool Await(const std::function<bool()>& condition, float seconds);
  void Glide(float seconds, const std::function<void(float)>& move);
  void TurnHands();
  void TurnHandTo(Vec3 point, Hand hand, float seconds);
  void MoveHand(Hand hand, const Pose& wanted);
  Aim& AimOf(Hand hand) { return aims_[static_cast<int>(hand)]; }
  Pose PoseOf(Hand hand) const { return device_.Controller(hand).grip.pose; }
  Vec3 PointOf(const Place& place, Hand hand);
  Vec3 WhereFrom(Hand hand) const;
  void TurnHead(Quat rotation);
  void RequireHeadset();
  void SetButton(Button button, Hand hand, bool isDown);
  void StopFollowingParts(Hand hand);
  void Expect(std::string_view target, const Check& check);
  void ExpectChange(std::string_view target, const std::function<std::string(const Pose&, const Pose&)>& check);

  SimulatedDevice& device_;
  std::function<bool()> runFrame_;
  std::function<std::unique_ptr<DeskUser>()> sitDown_;
  std::unique_ptr<DeskUser> desk_;  // while the script works at a desk
  std::optional<double> fixedStep_;
  bool isRealTime_ = false;
  bool wantsLockstep_ = true;
  bool isJobOverdue_ = false;
  bool wasBusy_ = false;  // background jobs or sliced work went on during the last frame
  Stopwatch sinceFrame_;
  Aim aims_[2];
  float floor_ = 0;  // below the feet, in the tracking space
  float glide_ = 0;
  bool hasEnded_ = false;
  std::map<std::string, Remembered, std::less<>> remembered_;
  int vibrations_[2] = {};
  std::filesystem::path pictures_ = "pictures";
  Int2 pictureSize_{1280, 720};
  LogWatch log_;
  FrameMeter meter_;
};

}  // namespace engine
