#pragma once

namespace brindlow {

// The group whose indicators a tool shows while the user points at one of its members.
class ShownGroup {
 public:
  void Show(int index);  // in place of the previous group; -1: none

 private:
  int index_ = -1;
};

}  // namespace brindlow
