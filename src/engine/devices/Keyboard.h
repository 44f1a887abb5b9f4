#pragma once

#include <set>
#include <string>
#include <string_view>

namespace engine {

struct WindowEvent;

// The keys of the desk's keyboard, with or without a headset. Main thread.
class Keyboard {
 public:
  static Keyboard& Get();

  bool IsHeld(std::string_view key) const { return held_.contains(key); }
  bool WentDown(std::string_view key) const { return pressed_.contains(key); }  // in this frame

  // Buttons by what they do: "Fullscreen Toggle" (F11), "Fullscreen Toggle Alt" and "Fullscreen Toggle Enter".
  bool IsButtonHeld(std::string_view button) const;
  bool ButtonWentDown(std::string_view button) const;

  void BeginFrame() { pressed_.clear(); }
  void Handle(const WindowEvent& event);

 private:
  std::set<std::string, std::less<>> held_;
  std::set<std::string, std::less<>> pressed_;
};

}  // namespace engine
