#pragma once

#include <functional>

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"
#include "shell/CallQueue.h"

namespace brindlow {

// Runs calls queued by any thread on the main thread, every 0.01 s of game time: first all that carry
// an argument, then those without. Calls queued meanwhile run in the same pass. The queues outlive
// the component. A failing call is logged and not run again.
class MainThreadDispatcher : public engine::Component {
  RECORD(MainThreadDispatcher);

 public:
  static inline engine::Ref<MainThreadDispatcher> Instance;

  template <class T>
  static void Call(std::function<void(T)> function, T parameter) {
    WithArgument().Add([function = std::move(function), parameter = std::move(parameter)] { function(parameter); });
  }
  static void Call(std::function<void()> function) { WithoutArgument().Add(std::move(function)); }

 protected:
  void OnWake() override;
  void OnEnable() override;

 private:
  // Never destroyed: workers may hand over calls while the program ends.
  static CallQueue& WithArgument();
  static CallQueue& WithoutArgument();

  engine::Routine Executer();
  engine::RoutineHandle executer_;
};

}  // namespace brindlow
