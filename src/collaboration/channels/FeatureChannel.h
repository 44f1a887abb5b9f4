#pragma once

#include "collaboration/channels/Channel.h"
#include "shell/ApplicationManager.h"

namespace brindlow {

// A channel between a feature's two interfaces: it is the Listener to which the feature reports its own edits, and it
// calls the Handler with those of the presenter.
template <class Listener, class Handler>
class FeatureChannel : public Channel, public Listener {
 public:
  void SetActionHandler(Handler* handler) override {
    Bind(handler);
    if (handler) handler->SetActiveState(isActive_);
  }

  void SetActiveState(bool isActive) override {
    isActive_ = isActive;
    if (actionHandler_) actionHandler_->SetActiveState(isActive);
  }

 protected:
  using Relay = NetworkedBehaviourManager;
  explicit FeatureChannel(NetworkedActionType type) : Channel(type) {}

  void OnDestroy() override {
    if (actionHandler_) actionHandler_->SetActiveState(false);
  }

  bool HasHandler() const override { return actionHandler_; }
  void Bind(Handler* handler) {
    if (actionHandler_ != handler) AbandonReplay();
    actionHandler_ = handler;
    PhaseChanged();
  }

  // Calls the handler now, if there is one.
  template <class Operation, class... Args>
  void Call(Operation operation, const Args&... args) const {
    if (Handler* handler = actionHandler_) (handler->*operation)(args...);
  }
  // The same for a live edit, which may be held back.
  template <class Operation, class... Args>
  void Pass(Operation operation, const Args&... args) {
    Deliver([=, this] { Call(operation, args...); });
  }

  engine::Ref<Handler> actionHandler_;
  bool isActive_ = true;  // this user presents
};

}  // namespace brindlow
