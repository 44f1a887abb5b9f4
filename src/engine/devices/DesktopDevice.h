#pragma once

#include <deque>
#include <functional>
#include <limits>
#include <optional>
#include <set>

#include "engine/devices/SimulatedDevice.h"
#include "engine/devices/WindowEvent.h"

namespace engine {

// A headset and two controllers simulated by mouse and keyboard, for users without a headset: the window is the view.
// DesktopHelp lists the keys.
class DesktopDevice : public SimulatedDevice {
 public:
  // What a ray in the tracking space meets.
  struct Sight {
    float distance = std::numeric_limits<float>::infinity();
    // Of a panel: where other rays meet its surface, also beyond its edge.
    std::function<std::optional<float>(const Ray&)> surface;
  };

  std::string HeadsetName() const override { return isScripted_ ? SimulatedDevice::HeadsetName() : "Desktop"; }
  std::string RuntimeName() const override { return isScripted_ ? SimulatedDevice::RuntimeName() : "Desktop view"; }
  std::string ControllerName(Hand hand) const override {
    return isScripted_ ? SimulatedDevice::ControllerName(hand) : "Desktop controller";
  }

  // `takesKeys` is false while they go to a text field or a dialog. Events take effect in order, and a press or
  // release has a frame to itself: it happens where the mouse was then, however slow the frames are.
  void Handle(const WindowEvent& event, bool takesKeys);
  void ReleaseKeys() { keys_.clear(); }
  void Update() override;
  void Move(float seconds);  // Update's step, by the time given

  // The view's vertical field of view and its aspect ratio, which tell where the mouse points.
  void SetView(float fieldOfView, float aspect);
  // `measure` finds what a ray meets, so that the hand can point at what is under the mouse.
  void SetMeasure(std::function<Sight(const Ray&)> measure) { measure_ = std::move(measure); }
  // Until the button is released, the hand goes on pointing at what is under the mouse instead of holding a distance.
  void TraceUntilRelease() { isTracing_ = isPressing_; }
  bool IsHolding() const { return isPressing_ && !isTracing_ && !sight_.surface; }  // the wheel pushes and pulls

  // While a script moves head and hands itself, mouse and keys do nothing.
  void SetScripted(bool isScripted);
  bool IsScripted() const { return isScripted_; }

  // For scripts that use mouse and keys.
  bool HasEvents() const { return !events_.empty(); }  // that wait for a frame of their own
  Hand HandInUse() const { return hand_; }
  bool RaisesOtherHand() const { return raisesOtherHand_; }
  void LookAlong(Vec3 direction);                       // in the tracking space, as the right mouse button does
  std::optional<Vec2> PlaceInWindow(Vec3 point) const;  // of a point in the tracking space; none out of view
  bool IsLooking() const { return IsDown(WindowEvent::kRight) || IsDown(WindowEvent::kMiddle); }  // it turns the head
  bool IsTwisting() const { return IsDown("T"); }                                                 // or the hand

 private:
  // A hand that keeps its place relative to the head while the mouse moves the other one.
  struct Parked {
    Hand hand;
    Pose pose;
    ControllerState state;
  };

  bool IsDown(std::string_view key) const { return keys_.contains(key); }
  bool IsDown(int button) const { return buttons_.contains(button); }
  float Axis(std::string_view forth, std::string_view back) const { return float(IsDown(forth)) - float(IsDown(back)); }
  void LetGo();
  void TakeEvents();
  bool ChangesButtons(const WindowEvent& event) const;
  void Apply(const WindowEvent& event);
  void OnKeyDown(std::string_view key);
  void Park();
  bool IsPressing() const;      // with what takes hold of things
  bool HoldsAnyButton() const;  // or pushes the thumbstick
  void ChooseHand();
  void Turn(Vec2 pixels);
  void Twist(Vec3 degrees);
  void Walk(float seconds);
  float Rise(float eyes, float way);
  float Sink(float eyes, float way);
  Ray MouseRay() const;
  Sight Measure(const Ray& ray) const { return measure_ ? measure_(ray) : Sight(); }
  void AimFreely(const Ray& seen, Vec3 shoulder);
  void AimHeld(const Ray& seen, Vec3 shoulder);
  void MoveHandInUse();
  void MoveOtherHand();
  void PressButtons();

  std::deque<WindowEvent> events_;
  std::set<std::string, std::less<>> keys_;
  std::set<int> buttons_;
  Vec2 mouse_{0.5f};
  Vec2 wheel_{0};
  Vec2 angles_{0};  // of the head, degrees: down, right
  Vec3 speed_{0};
  float viewSlope_ = 0.577f;  // tangent of half the vertical field of view
  float aspect_ = 1.6f;
  bool isScripted_ = false;
  std::function<Sight(const Ray&)> measure_;

  // The hand that the mouse moves. Its ray goes from its shoulder through `target_`, which is under the mouse.
  Hand hand_ = Hand::Right;
  bool isPressing_ = false;  // since an earlier frame
  bool isTracing_ = false;
  bool pointsFromEye_ = false;
  float behindEye_ = 0;  // where it is then, in metres; before the eye if negative
  Sight sight_;  // while pressing: what the press began on
  Vec3 target_{0};
  float targetDistance_ = 1;  // from the shoulder
  float rayLength_ = 1;       // from the hand to the target
  Quat twist_ = kNoRotation;  // about the target

  std::optional<Parked> parked_;
  bool raisesOtherHand_ = false;
};

}  // namespace engine
