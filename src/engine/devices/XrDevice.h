#pragma once

#include <optional>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "engine/devices/RoomPlane.h"
#include "engine/math/Types.h"
#include "engine/render/Renderer.h"

namespace engine {

enum class Hand { Left, Right };
inline constexpr Hand kHands[] = {Hand::Left, Hand::Right};

// A pose in the tracking space: metres from its origin on the floor.
struct TrackedPose {
  Pose pose;  // the last known one while a part is not valid
  bool hasPosition = false;
  bool hasRotation = false;
};

// What a controller has for the thumb to push.
enum class ThumbInput {
  None,  // bare hands and simple controllers: their owner can't walk
  Stick,
  Trackpad,  // pushes only while it is pressed
};

struct ControllerState {
  bool isTracked = false;
  ThumbInput thumbInput = ThumbInput::Stick;
  TrackedPose grip;    // the hand around the handle
  TrackedPose aim;     // a ray along z that points where the person does
  float trigger = 0;   // 0..1
  float squeeze = 0;   // 0..1, the grip button
  Vec2 thumbstick{0};  // -1..1, y away from the person
  bool thumbstickClick = false;
  bool thumbstickTouch = false;
  bool menuButton = false;    // the upper one
  bool rotateButton = false;  // the lower one
  Vec2 scroll{0};             // lines turned since the last frame: only a mouse has a wheel
  bool isPointing = true;     // false for the hand that the mouse isn't moving: its ray is to be ignored
};

// The pictures that a headset wants in this frame, one for each eye.
struct HeadsetPictures {
  std::vector<EyeView> eyes;  // in the tracking space
  std::vector<PictureTarget> targets;
};

// A headset with two controllers, or what simulates one: the desktop view, or the scripted device of tests. Main
// thread.
class XrDevice {
 public:
  enum class Presence {
    Absent,   // nobody wears the headset, or the system shows its own menu alone: no input, nothing is drawn
    Visible,  // drawn, but the input goes to the system's menu or another program
    Focused,
    Lost,  // the device has gone for good
  };

  // Where the person should be put in the scene.
  enum class Placement {
    None,
    Recentre,  // the headset is first worn, or its wearer has asked the run-time for it
    Entry,     // back to where they entered
  };

  virtual ~XrDevice() = default;

  virtual std::string HeadsetName() const = 0;
  virtual std::string RuntimeName() const = 0;
  virtual std::string ControllerName(Hand hand) const = 0;  // empty until it is known

  // Waits until the next frame is due, then reads poses and buttons for the moment it will be seen.
  virtual void Update() = 0;

  // Whether it shows pictures of its own. The others are seen through the window alone.
  virtual bool HasDisplay() const { return false; }
  // To be drawn now; empty when nobody would see them. EndPictures hands them over, and always follows.
  virtual const HeadsetPictures& BeginPictures() { return noPictures_; }
  virtual void EndPictures() {}

  Presence GetPresence() const { return presence_; }
  // Of a lost one: false when the person has left the program from within the headset.
  virtual bool MayComeBack() const { return false; }
  Placement TakePlacement() { return std::exchange(placement_, Placement::None); }
  // The tracking has corrected where its space lies in the real room: the new origin, seen from the old one.
  std::optional<Pose> TakeOriginMove() { return std::exchange(originMove_, std::nullopt); }
  const TrackedPose& Head() const { return head_; }
  const ControllerState& Controller(Hand hand) const { return controllers_[static_cast<int>(hand)]; }

  // Amplitude 0..1; a frequency of 0 leaves the choice to the device.
  virtual void Vibrate(Hand hand, float amplitude, float seconds, float frequency) = 0;

  // Shows the real surroundings wherever the picture is transparent.
  virtual bool HasPassthrough() const { return false; }
  virtual void SetPassthrough(bool) {}

  // The planes of the real room that were found while detection is on. Many devices find none.
  virtual void SetPlaneDetection(bool) {}
  virtual std::span<const RoomPlane> Planes() const { return {}; }

 protected:
  ControllerState& EditController(Hand hand) { return controllers_[static_cast<int>(hand)]; }

  Presence presence_ = Presence::Absent;
  Placement placement_ = Placement::None;
  std::optional<Pose> originMove_;
  TrackedPose head_;

 private:
  ControllerState controllers_[2];
  HeadsetPictures noPictures_;
};

}  // namespace engine
