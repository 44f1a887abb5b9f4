#pragma once

#include <functional>

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"
#include "shell/CallQueue.h"

namespace brindlow {

// Hands calls from any thread to engine::OnMainThread, which new code uses directly. In each frame those that carry an
// argument run first, then those without, and calls queued meanwhile in the same pass. A failing call is logged.
class MainThreadDispatcher : public engine::Component {
  RECORD(MainThreadDispatcher);

 public:
  static inline engine::Ref<MainThreadDispatcher> Instance;

  template <class T>
  static void Call(std::function<void(T)> function, T parameter) {
    Queue(WithArgument(), [function = std::move(function), parameter = std::move(parameter)] { function(parameter); });
  }
  static void Call(std::function<void()> function) { Queue(WithoutArgument(), std::move(function)); }

 protected:
  void OnWake() override { Instance = this; }

 private:
  // Never destroyed: workers may hand over calls while the program ends.
  static CallQueue& WithArgument();
  static CallQueue& WithoutArgument();
  static void Queue(CallQueue& queue, std::function<void()> call);
};

}  // namespace brindlow
