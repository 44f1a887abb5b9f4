/*
 * Checks the order in which events call their handlers, and what happens when the list changes, a
 * subscriber dies or a handler throws in the middle of a call. Listeners write to one shared list,
 * which the tests compare with the expected sequence. Callback and SharedEvent, the single-handler
 * and the threaded kind, follow at the end.
 */
#include "engine/core/Event.h"

#include <gmock/gmock.h>

#include "LoggedLines.h"

using namespace engine;
using testing::ElementsAre;

namespace {

std::vector<std::string> heard;
std::vector<std::string> TakeHeard() {
  return std::exchange(heard, {});
}

struct Listener : Object {
  explicit Listener(std::string called) : name(std::move(called)) {}
  void Hear(int value) {
    heard.push_back(name + std::to_string(value));
    // The action is cleared before it runs, so an action that raises the event again isn't entered
    // a second time.
    if (then) std::exchange(then, nullptr)();
  }
  std::string name;
  std::function<void()> then;
};

class Events : public testing::Test {
 protected:
  Events() {
    heard.clear();
    for (Listener* listener : {&a, &b, &c}) event.Add(listener, &Listener::Hear);
  }
  Event<int> event;
  Listener a{"a"}, b{"b"}, c{"c"};
};

TEST_F(Events, CallInOrderAsOftenAsSubscribed) {
  event.Add(&a, &Listener::Hear);
  event(1);
  EXPECT_THAT(TakeHeard(), ElementsAre("a1", "b1", "c1", "a1"));
  // Removes one subscription, the latest: a keeps its place before c. The second removal of b
  // finds nothing and does no harm.
  event.Remove(&a, &Listener::Hear);
  event.Remove(&b, &Listener::Hear);
  event.Remove(&b, &Listener::Hear);
  event(2);
  EXPECT_THAT(TakeHeard(), ElementsAre("a2", "c2"));
}

TEST_F(Events, MayChangeWhileRaised) {
  a.then = [&] {
    event.Remove(&b, &Listener::Hear);
    event.Add(&a, &Listener::Hear);
    event(2);
  };
  // During the outer call a removes b, adds itself and raises 2, which reaches a, c and the new a.
  // The outer call then goes on to c alone: b is gone, and a handler added meanwhile waits for the
  // next call.
  event(1);
  EXPECT_THAT(TakeHeard(), ElementsAre("a1", "a2", "c2", "a2", "c1"));
  b.then = a.then = [&] { event.Clear(); };
  event(3);
  EXPECT_THAT(TakeHeard(), ElementsAre("a3"));
}

TEST_F(Events, EndWithTheirSubscriber) {
  auto gone = std::make_unique<Listener>("gone");
  event.Add(gone.get(), &Listener::Hear);
  event.Add(gone.get(), [](int) { heard.push_back("lambda"); });
  // Three listeners plus two handlers of the same owner. Both end with it, even though it dies
  // while the event is being raised.
  EXPECT_EQ(event.Count(), 5);
  a.then = [&] { gone.reset(); };
  event(1);
  EXPECT_THAT(TakeHeard(), ElementsAre("a1", "b1", "c1"));
  EXPECT_EQ(event.Count(), 3);
}

TEST_F(Events, ListsCanBeTakenOffAndPutBack) {
  auto outer = event.Take();
  event.Add(&c, &Listener::Hear);
  auto inner = event.Take();
  event(1);
  event.Put(inner);
  event(2);
  // Put replaces the current list instead of adding to it, so c hears 3 only once.
  event.Put(outer);
  event(3);
  EXPECT_THAT(TakeHeard(), ElementsAre("c2", "a3", "b3", "c3"));
}

TEST_F(Events, FailingHandlerEndsAlone) {
  LoggedLines log;
  a.then = [] { throw std::runtime_error("no luck"); };
  event(1);
  EXPECT_THAT(heard, ElementsAre("a1", "b1", "c1"));
  EXPECT_THAT(log.lines, ElementsAre(testing::HasSubstr("no luck")));
}

TEST(Callback, ReadsEmptyOnceItsOwnerIsGone) {
  TakeHeard();
  Callback<int> callback;
  auto owner = std::make_unique<Listener>("x");
  // The lambda reaches its owner through the unique_ptr, which is null after the reset; a call
  // that still got through would use a null pointer.
  callback.Set(owner.get(), [&](int value) { owner->Hear(value); });
  callback(1);
  EXPECT_TRUE(callback);
  owner.reset();
  EXPECT_FALSE(callback);
  callback(2);
  EXPECT_THAT(TakeHeard(), ElementsAre("x1"));
}

TEST(SharedEvent, TakesHandlersFromAnyThread) {
  SharedEvent<int> event;
  std::atomic<int> sum = 0;
  std::vector<std::thread> threads;
  for (int i = 0; i < 4; ++i)
    threads.emplace_back([&] {
      for (int j = 0; j < 200; ++j) {
        const uint64_t subscription = event.Add([&](int value) { sum += value; });
        event(1);
        event.Remove(subscription);
      }
    });
  for (std::thread& thread : threads) thread.join();
  // Four threads raise 200 times each, and a raise reaches at least the thread's own handler.
  // Handlers of other threads may hear it too, so 800 is the minimum.
  EXPECT_GE(sum, 800);
  const int before = sum;
  event(1);
  EXPECT_EQ(sum, before);
}

}  // namespace
