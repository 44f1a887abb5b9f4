#pragma once

#include "input/gestures/GestureManager.h"

namespace brindlow {

// Switches gestures off while it lives, as during a load, or a save before leaving: what is changed then would be lost.
// They are on again when the last of several has ended. Dialogs that may open meanwhile have an
// InactiveGestureUIOverrideBehaviour.
class GesturesOff {
 public:
  GesturesOff() { Begin(); }
  ~GesturesOff() { End(); }
  GesturesOff(const GesturesOff&) = delete;
  GesturesOff& operator=(const GesturesOff&) = delete;

  // For who can't hold an object. Each beginning has one end.
  static void Begin() {
    if (count_++ == 0 && GestureManager::Instance) GestureManager::Instance->SetActive(false);
  }
  static void End() {
    if (--count_ == 0 && GestureManager::Instance) GestureManager::Instance->SetActive(true);
  }

 private:
  static inline int count_ = 0;
};

}  // namespace brindlow
