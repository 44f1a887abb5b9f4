#pragma once

#include <functional>
#include <set>

#include "engine/devices/SimulatedDevice.h"
#include "engine/devices/WindowEvent.h"

namespace engine {

// A headset and two controllers for a person at a desk: the window is the view, mouse and keys move
// the head and the hands.
class DesktopDevice : public SimulatedDevice {
 public:
  // What the keys do, in one line. What the controller's buttons do is up to the program, and may be nothing.
  static constexpr const char* kHelp =
      "Right mouse: look   W A S D: walk   Q E: down, up   F1: hide this   |   Controller buttons:   "
      "Click: trigger   G: grip   M: menu   R: rotate   Arrows: thumbstick   X: its click   Ctrl: left hand";

  std::string HeadsetName() const override { return "Desktop"; }
  std::string RuntimeName() const override { return "Desktop view"; }
  std::string ControllerName(Hand) const override { return "Desktop controller"; }
  bool HasPassthrough() const override { return false; }

  // `takesKeys` is false while they go to a text field.
  void Handle(const WindowEvent& event, bool takesKeys);
  void Update() override;
  void Move(float seconds);  // Update's step, by the time given

  // The view's upright angle and its width by height: they tell where the mouse points.
  void SetView(float fieldOfView, float aspect);
  // Gives the distance of what a ray in the tracking space meets, or infinity: hand and mouse point at one thing.
  void SetMeasure(std::function<float(const Ray&)> measure) { measure_ = std::move(measure); }

  // While a script plays, the person's mouse and keys do nothing.
  void SetScripted(bool isScripted);
  bool IsLooking() const { return buttons_.contains(WindowEvent::kRight); }  // the mouse turns the head

 private:
  bool IsDown(std::string_view key) const { return keys_.contains(key) || newKeys_.contains(key); }
  bool IsDown(int button) const { return buttons_.contains(button) || newButtons_.contains(button); }
  void LetGo();
  bool IsPressing() const;      // with what takes hold of things
  bool HoldsAnyButton() const;  // or pushes the thumbstick
  void ChooseHand();
  void Turn(Vec2 pixels);
  void Walk(float seconds);
  void Aim();
  Pose PointFrom(Vec3 place);
  void PressButtons();

  std::set<std::string, std::less<>> keys_;
  std::set<int> buttons_;
  // Pressed since the last frame: they count in the next one even when they are up again by then.
  std::set<std::string, std::less<>> newKeys_;
  std::set<int> newButtons_;
  Hand hand_ = Hand::Right;  // the one that the mouse moves
  Vec2 mouse_{0.5f};
  Vec2 wheel_{0};
  Vec2 angles_{0};  // of the head, degrees: down, right
  Vec3 speed_{0};
  float viewSlope_ = 0.577f;  // tangent of half the upright angle
  float aspect_ = 1.6f;
  bool isScripted_ = false;
  bool isPressing_ = false;  // since an earlier frame
  bool pointsFromEye_ = false;
  std::function<float(const Ray&)> measure_;
  std::chrono::steady_clock::time_point last_{};
};

}  // namespace engine
