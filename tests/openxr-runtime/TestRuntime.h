// An OpenXR run-time for tests: a headset with two controllers that does what the test says.
//
// The program finds it through XR_RUNTIME_JSON like any other and runs its real OpenXR code. The test
// loads the same library and steers it through Control. Time stands still between frames; all calls
// come from one thread.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

namespace testruntime {

// Right-handed, as OpenXR has them: -z is forward.
struct Pose {
  std::array<float, 4> rotation{0, 0, 0, 1};  // x, y, z, w
  std::array<float, 3> position{0, 0, 0};
};

enum class ControllerKind {
  Touch,
  Wand,      // with a trackpad, which counts as its thumbstick below, and the upper button alone
  Simple,    // a trigger and the upper button
  BareHand,  // which pinches for the trigger and grasps for the squeeze
};

struct Controller {
  bool isConnected = true;
  bool isSeen = true;  // by the cameras; a pose is guessed while it is not
  Pose grip;
  Pose aim;
  float trigger = 0, squeeze = 0;
  float thumbstickX = 0, thumbstickY = 0;
  bool thumbstickClick = false, thumbstickTouch = false;
  bool lowerButton = false, upperButton = false;  // a and b, x and y
};

struct Pulse {
  int hand;  // 0 left, 1 right
  float amplitude;
  float frequency;
  double seconds;
};

// A surface of the real room: a rectangle in the xy plane of its pose, facing +z.
struct Plane {
  enum class Kind { Wall, Floor, Ceiling, Table } kind = Kind::Wall;
  Pose pose;
  float width = 1, height = 1;
};

// What the program handed over with the last frame.
struct Frame {
  int count = 0;  // frames ended so far
  int layers = 0;
  bool isTransparent = false;  // the real surroundings show through
  std::array<Pose, 2> eyes;
};

class Control {
 public:
  // Back to the start: a headset being worn, both touch controllers there. No instance may be open.
  virtual void Reset() = 0;

  // Head and hands are where the real room has them, which is where the stage lies until its tracking is corrected.
  virtual void SetHead(const Pose& pose) = 0;
  virtual Controller& Hand(int hand) = 0;
  virtual void SetControllers(ControllerKind kind) = 0;
  virtual std::vector<Pulse> TakePulses() = 0;
  virtual std::vector<Plane>& Room() = 0;  // empty at first; the program sees changes with its next snapshot

  virtual void SetWorn(bool isWorn) = 0;            // taken off: the session goes idle
  virtual void SetSystemMenu(bool isOpen) = 0;      // open: visible, without the input
  virtual void EndSession() = 0;                    // the run-time asks the program to leave
  virtual void LoseSession() = 0;                   // the headset's cable is pulled
  virtual void SetConnected(bool isConnected) = 0;  // whether a headset is found by xrGetSystem
  virtual void CloseRuntime() = 0;                  // it asks programs to let go; a new instance starts it again
  // The next swapchain image is refused because the instance is lost. Later calls tell only of a lost session, and
  // there is no new one until there is a new instance.
  virtual void CrashInNextFrame() = 0;
  virtual void RefuseVibrations() = 0;  // as if the run-time itself had failed
  virtual void LoseEvents() = 0;        // those that the program hasn't read

  virtual void Recentre() = 0;  // as from the run-time's own menu
  // The tracking finds that its stage lies elsewhere in the room: at this pose in the old one. Many run-times keep that
  // to themselves, and announce the change alone.
  virtual void CorrectStage(const Pose& inOldStage, bool tellsPose) = 0;
  virtual void SetStageKnown(bool isKnown) = 0;     // whether anything can be located in it
  virtual void SetPositionKnown(bool isKnown) = 0;  // of the head; its orientation stays known
  virtual void SetHeadKnown(bool isKnown) = 0;      // neither position nor orientation

  virtual void OfferSrgb(bool isOffered) = 0;         // for swapchains, beside plain RGBA8
  virtual void OfferPassthrough(bool isOffered) = 0;  // whether the headset has cameras
  virtual void DropContext(bool drops) = 0;           // calls that may use OpenGL leave no context current
  virtual void Freeze() = 0;                          // xrWaitFrame and xrDestroySession never return
  virtual int InstancesMade() const = 0;
  virtual bool HasInstance() const = 0;  // whether a program holds on to the run-time

  virtual const Frame& LastFrame() const = 0;
  // The submitted picture as RGBA rows from the bottom; needs the program's GL context to be current.
  virtual std::vector<uint8_t> Picture(int eye, int& width, int& height) const = 0;

  // Calls that a real run-time would have refused or hung on, in words. Empty in a correct program.
  virtual std::vector<std::string> TakeFaults() = 0;

 protected:
  ~Control() = default;
};

}  // namespace testruntime

// The one function beside OpenXR's own that the library exports.
extern "C" testruntime::Control* GetTestRuntimeControl();
