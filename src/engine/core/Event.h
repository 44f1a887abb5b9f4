#pragma once

#include <array>
#include <cstdint>
#include <cstring>
#include <functional>
#include <memory>
#include <mutex>
#include <vector>

#include "engine/core/Ref.h"

namespace engine {

namespace detail {
uint64_t NextSubscription();
// To be called while an exception is being handled.
void LogHandlerFailure(const Object* subscriber);
}  // namespace detail

// Handlers run in subscription order; a subscription ends with its subscriber. Adding, removing and
// raising again inside a raise are safe: a raise calls those that were there when it began, less
// those removed since. A handler that throws is logged and the rest still run. Main thread only;
// see SharedEvent for the others.
template <class... Args>
class Event {
  struct Subscription;
  using List = std::vector<Subscription>;

 public:
  using Handler = std::function<void(Args...)>;
  // An opaque list, see Take.
  class Subscriptions {
    friend class Event;
    std::shared_ptr<List> list_;
  };

  Event() = default;
  Event(const Event&) = delete;
  Event& operator=(const Event&) = delete;

  template <class T, class Base>
    requires std::derived_from<T, Base>
  void Add(T* subscriber, void (Base::*method)(Args...)) {
    Subscription added = For(subscriber, method);
    added.call = [](const Subscription& subscription, Args&... args) {
      void (Base::*stored)(Args...);
      std::memcpy(&stored, &subscription.method, sizeof(stored));
      (static_cast<Base*>(subscription.target)->*stored)(args...);
    };
    Append(std::move(added));
  }
  // Removed with RemoveAll(subscriber) or the subscriber's end; without a subscriber it stays.
  void Add(Object* subscriber, Handler handler) {
    Subscription added;
    added.subscriber = subscriber;
    added.handler = std::make_shared<const Handler>(std::move(handler));
    added.call = [](const Subscription& subscription, Args&... args) { (*subscription.handler)(args...); };
    Append(std::move(added));
  }
  // The latest such subscription; harmless if there is none.
  template <class T, class Base>
    requires std::derived_from<T, Base>
  void Remove(T* subscriber, void (Base::*method)(Args...)) {
    if (!list_) return;
    const Subscription wanted = For(subscriber, method);
    for (size_t i = list_->size(); i-- > 0;) {
      const Subscription& found = (*list_)[i];
      if (found.target != wanted.target || found.method != wanted.method ||
          found.subscriber.Key() != wanted.subscriber.Key())
        continue;
      List& list = Writable();
      list.erase(list.begin() + static_cast<ptrdiff_t>(i));
      return;
    }
  }
  void RemoveAll(const Object* subscriber) {
    if (!list_ || !subscriber) return;
    std::erase_if(Writable(), [&](const Subscription& s) { return s.subscriber.Key() == subscriber->Key(); });
  }
  void Clear() { list_.reset(); }

  void operator()(Args... args) const {
    if (!list_) return;
    const std::shared_ptr<List> list = list_;
    for (const Subscription& subscription : *list) {
      if (!subscription.IsLive() || (list_ != list && !Has(subscription.number))) continue;
      try {
        subscription.call(subscription, args...);
      } catch (...) {
        detail::LogHandlerFailure(subscription.subscriber);
      }
    }
  }
  int Count() const {  // live subscriptions
    int count = 0;
    if (list_)
      for (const Subscription& subscription : *list_) count += subscription.IsLive();
    return count;
  }

  // Removes and returns all subscriptions. Put restores them in place of the present ones.
  Subscriptions Take() {
    Subscriptions taken;
    taken.list_ = std::move(list_);
    list_.reset();
    return taken;
  }
  void Put(Subscriptions subscriptions) { list_ = std::move(subscriptions.list_); }
  // Appends them to the present ones.
  void Join(Subscriptions subscriptions) {
    if (!subscriptions.list_) return;
    for (const Subscription& subscription : *subscriptions.list_) Append(subscription);
  }

 private:
  struct Subscription {
    bool IsLive() const { return subscriber.Key() == 0 || subscriber; }

    Ref<Object> subscriber;
    void* target = nullptr;  // the subscriber as the class that declares the method
    std::array<void*, 2> method{};
    void (*call)(const Subscription&, Args&...) = nullptr;
    std::shared_ptr<const Handler> handler;
    uint64_t number = 0;  // rises along the list
  };

  template <class T, class Base>
  static Subscription For(T* subscriber, void (Base::*method)(Args...)) {
    static_assert(sizeof(method) == sizeof(Subscription::method));
    Subscription made;
    if constexpr (std::derived_from<T, Object>) {
      made.subscriber = subscriber;
    } else {
      made.subscriber = dynamic_cast<Object*>(subscriber);
      assert(made.subscriber && "a subscriber must derive from Object");
    }
    made.target = const_cast<std::remove_const_t<Base>*>(static_cast<const Base*>(subscriber));
    std::memcpy(&made.method, &method, sizeof(method));
    return made;
  }

  void Append(Subscription added) {
    added.number = detail::NextSubscription();
    List& list = Writable();
    if (list.size() == list.capacity()) std::erase_if(list, [](const Subscription& s) { return !s.IsLive(); });
    list.push_back(std::move(added));
  }

  // A raise that is under way walks the list it began with: then changes go to a copy.
  List& Writable() {
    if (!list_)
      list_ = std::make_shared<List>();
    else if (list_.use_count() > 1)
      list_ = std::make_shared<List>(*list_);
    return *list_;
  }

  bool Has(uint64_t number) const {
    if (!list_) return false;
    const auto found = std::lower_bound(list_->begin(), list_->end(), number,
                                        [](const Subscription& s, uint64_t wanted) { return s.number < wanted; });
    return found != list_->end() && found->number == number;
  }

  std::shared_ptr<List> list_;
};

// A single handler with an owner, which is set and cleared. Reads empty once the owner is gone.
template <class... Args>
class Callback {
 public:
  void Set(Object* owner, std::function<void(Args...)> handler) {  // without an owner it stays until cleared
    owner_ = owner;
    handler_ = handler ? std::make_shared<const std::function<void(Args...)>>(std::move(handler)) : nullptr;
  }
  void Clear() { handler_.reset(); }
  explicit operator bool() const { return handler_ && (owner_.Key() == 0 || owner_); }
  void operator()(Args... args) const {  // does nothing when empty
    if (!*this) return;
    const auto handler = handler_;  // which may clear or replace itself
    try {
      (*handler)(std::forward<Args>(args)...);
    } catch (...) {
      detail::LogHandlerFailure(owner_);
    }
  }

 private:
  Ref<Object> owner_;
  std::shared_ptr<const std::function<void(Args...)>> handler_;
};

// An event that may be subscribed to and raised from any thread; handlers run on the raising one. A
// handler may still run once after its removal, when another thread is raising meanwhile.
template <class... Args>
class SharedEvent {
 public:
  using Handler = std::function<void(Args...)>;
  uint64_t Add(Handler handler) {
    const uint64_t number = detail::NextSubscription();
    std::lock_guard lock(mutex_);
    auto changed = handlers_ ? std::make_shared<List>(*handlers_) : std::make_shared<List>();
    changed->emplace_back(number, std::move(handler));
    handlers_ = std::move(changed);
    return number;
  }
  void Remove(uint64_t subscription) {
    std::lock_guard lock(mutex_);
    if (!handlers_) return;
    auto changed = std::make_shared<List>(*handlers_);
    std::erase_if(*changed, [&](const auto& entry) { return entry.first == subscription; });
    handlers_ = std::move(changed);
  }
  void operator()(Args... args) const {
    std::shared_ptr<const List> handlers;
    {
      std::lock_guard lock(mutex_);
      handlers = handlers_;
    }
    if (!handlers) return;
    for (const auto& [number, handler] : *handlers) {
      try {
        handler(args...);
      } catch (...) {
        detail::LogHandlerFailure(nullptr);
      }
    }
  }

 private:
  using List = std::vector<std::pair<uint64_t, Handler>>;
  mutable std::mutex mutex_;
  std::shared_ptr<const List> handlers_;
};

}  // namespace engine
