#pragma once

#include "input/gestures/GestureManager.h"

namespace brindlow {

// Switches gestures off while it lives: what is changed while a save before leaving runs would be lost. Dialogs that may
// open meanwhile have an InactiveGestureUIOverrideBehaviour.
class GesturesOff {
 public:
  GesturesOff() : wasActive_(GestureManager::Instance && GestureManager::Instance->IsActive()) {
    if (wasActive_) GestureManager::Instance->SetActive(false);
  }
  ~GesturesOff() {
    if (wasActive_ && GestureManager::Instance) GestureManager::Instance->SetActive(true);
  }
  GesturesOff(const GesturesOff&) = delete;
  GesturesOff& operator=(const GesturesOff&) = delete;

 private:
  const bool wasActive_;
};

}  // namespace brindlow
