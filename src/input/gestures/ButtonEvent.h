#pragma once

#include <vector>

#include "engine/core/Event.h"

namespace brindlow {

// An event that a tool can take over for a while: until it is restored, only the tool and those that
// subscribe meanwhile are called. Take-overs nest and may end in any order; one also ends with its owner.
class ButtonEvent {
 public:
  template <class T, class Base>
  void Add(T* subscriber, void (Base::*method)()) {
    Top().Add(subscriber, method);
  }
  void Add(engine::Object* subscriber, std::function<void()> handler) { Top().Add(subscriber, std::move(handler)); }

  // Also removes a subscriber that a take-over has set aside.
  template <class T, class Base>
  void Remove(T* subscriber, void (Base::*method)()) {
    for (size_t i = layers_.size(); i-- > 0;)
      if (RemoveFrom(i, subscriber, method)) return;
  }
  void RemoveAll(const engine::Object* subscriber) {
    for (const auto& layer : layers_) layer->event.RemoveAll(subscriber);
  }

  void operator()() const;
  int Count() const { return const_cast<ButtonEvent*>(this)->Top().Count(); }  // those that would be called

  template <class T, class Base>
  void Replace(T* owner, void (Base::*method)()) {
    Silence(owner);
    Top().Add(owner, method);
  }
  // A take-over without a handler: the event calls nobody.
  void Silence(engine::Object* owner);

  // Harmless when the event was not taken over.
  template <class T, class Base>
  void Restore(T* owner, void (Base::*method)()) {
    for (size_t i = layers_.size(); i-- > 0;) {
      if (!RemoveFrom(i, owner, method)) continue;
      if (i > 0 && layers_[i]->owner.Key() == static_cast<engine::Object*>(owner)->Key()) End(i);
      return;
    }
  }
  void EndSilence(const engine::Object* owner);

  ButtonEvent();

 private:
  struct Layer {
    engine::Event<> event;
    engine::Ref<engine::Object> owner;
  };

  template <class T, class Base>
  bool RemoveFrom(size_t index, T* subscriber, void (Base::*method)()) {
    engine::Event<>& event = layers_[index]->event;
    const int before = event.Count();
    event.Remove(subscriber, method);
    return event.Count() < before;
  }
  engine::Event<>& Top();
  void End(size_t index);

  std::vector<std::shared_ptr<Layer>> layers_;  // the first one has no owner
};

}  // namespace brindlow
