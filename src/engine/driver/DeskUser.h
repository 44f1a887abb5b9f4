#pragma once

#include <functional>
#include <string>

#include "engine/devices/DesktopDevice.h"
#include "engine/driver/Driver.h"

namespace engine {

// Does with mouse and keys what a script asks of hands and buttons. docs/devices.md lists the keys.
class DeskUser {
 public:
  // `handle` takes what happens in the window.
  DeskUser(DesktopDevice& device, std::function<void(const WindowEvent&)> handle, std::function<void()> runFrame);
  ~DeskUser();

  void LookAlong(Vec3 direction) { device_.LookAlong(direction); }
  bool Sees(Vec3 point) const { return device_.PlaceInWindow(point).has_value(); }  // in the tracking space
  Hand HandInUse() const { return device_.HandInUse(); }
  void Take(Hand hand);        // the mouse is that hand, with Ctrl held for the left one
  void MoveMouse(Vec3 point);  // onto a point in the tracking space, if the window shows it
  void SetButton(Driver::Button button, Hand hand, bool isDown);
  void PushThumbstick(Vec2 value, Hand hand);
  void TurnWheel(Vec2 lines);
  void SetKey(const std::string& key, bool isDown);
  void Raise(Hand hand, bool isRaised);  // the one that the mouse doesn't move

 private:
  void Do(const WindowEvent& event);

  DesktopDevice& device_;
  const std::function<void(const WindowEvent&)> handle_;
  const std::function<void()> runFrame_;
  Vec2 mouse_{-1};
};

}  // namespace engine
