#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/core/Ref.h"

namespace engine {

// Handlers run in subscription order; a subscription ends with its subscriber. Adding, removing and
// raising again inside a raise are safe: a raise calls those that were there when it began, less
// those removed since. A handler that throws is logged and the rest still run. Main thread only;
// see SharedEvent for the others.
template <class... Args>
class Event {
 public:
  using Handler = std::function<void(Args...)>;
  struct Subscriptions;  // an opaque list, see Take

  template <class T, class Base>
    requires std::derived_from<T, Base>
  void Add(T* subscriber, void (Base::*method)(Args...));
  void Add(Object* subscriber, Handler handler);  // removed with RemoveAll(subscriber) or the subscriber's end
  template <class T, class Base>
    requires std::derived_from<T, Base>
  void Remove(T* subscriber, void (Base::*method)(Args...));  // the latest such subscription; harmless if none
  void RemoveAll(const Object* subscriber);
  void Clear();

  void operator()(Args... args) const;
  int Count() const;  // live subscriptions

  // Takes the whole list off, and puts it back in order in place of what is there.
  Subscriptions Take();
  void Put(Subscriptions subscriptions);
};

// A slot with one owner: assigned and cleared. Reads empty once the owner is gone.
template <class... Args>
class Callback {
 public:
  void Set(Object* owner, std::function<void(Args...)> handler);
  void Clear();
  explicit operator bool() const;
  void operator()(Args... args) const;  // does nothing when empty
};

// An event that may be subscribed to and raised from any thread; handlers run on the raising one.
template <class... Args>
class SharedEvent {
 public:
  using Handler = std::function<void(Args...)>;
  uint64_t Add(Handler handler);
  void Remove(uint64_t subscription);
  void operator()(Args... args) const;
};

}  // namespace engine
