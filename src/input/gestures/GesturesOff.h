#pragma once

#include "input/gestures/GestureManager.h"

namespace brindlow {

// Switches gestures off while it lives: what is changed while a save before leaving runs would be lost. Dialogs that
// may open meanwhile have an InactiveGestureUIOverrideBehaviour.
class GesturesOff {
 public:
  GesturesOff() {
    if (count_++ > 0) return;
    wereActive_ = GestureManager::Instance && GestureManager::Instance->IsActive();
    if (wereActive_) GestureManager::Instance->SetActive(false);
  }
  ~GesturesOff() {
    if (--count_ == 0 && wereActive_ && GestureManager::Instance) GestureManager::Instance->SetActive(true);
  }
  GesturesOff(const GesturesOff&) = delete;
  GesturesOff& operator=(const GesturesOff&) = delete;

 private:
  static inline int count_ = 0;  // one may begin before another ends
  static inline bool wereActive_ = false;
};

}  // namespace brindlow
