/*
 * Starts coroutines, resumes them frame by frame and ends them. Start gives a routine a record and
 * runs it to its first wait, which files the record's key under the next frame, the end of the
 * frame, a timer or another routine's end. BeginFrame has to come before RunFrame, as it moves the
 * waits for the next frame among those due; RunEndOfFrame works through its own list. These lists
 * hold keys instead of pointers, so a key left behind by an ended routine finds no record and is
 * skipped.
 */
#include "engine/core/Routines.h"

#include "engine/core/Clock.h"
#include "engine/core/Event.h"
#include "engine/core/Log.h"
#include "engine/core/Pool.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Tasks.h"

namespace engine {
namespace {

// A key is the number of the start, so that keys sort by start order, above the place of the record.
constexpr int kPlaceBits = 24;
// The third start, put at place 5, has the key 3 << 24 | 5 = 50331653.
constexpr uint64_t kPlaceMask = (1u << kPlaceBits) - 1;
constexpr size_t kRecordsInBlock = 256;

struct Timer {
  double due;
  uint64_t key;
  friend bool operator<(const Timer& a, const Timer& b) { return a.due > b.due; }  // the earliest on top of a heap
};

}  // namespace

// Coroutine frames point at their record through PromiseBase::state, so a record must not move
// while in use. A key of 0 marks a free one.
struct Routines::Record : detail::RoutineState {
  std::coroutine_handle<Routine::promise_type> root;
  Component* component = nullptr;
  SceneObject* object = nullptr;
  Record* previous = nullptr;  // of the same object
  Record* following = nullptr;
  // Lies in the suspended coroutine's frame, so it is valid only during that wait; Run clears it
  // before resuming.
  detail::UntilWait* test = nullptr;
  std::vector<uint64_t> waiting;  // routines that wait for this one's end
  Until until = Until::OwnerDestroyed;
  // Code of the frame is on the stack now, so the frame must not be destroyed yet.
  bool isStepping = false;
  bool isStopped = false;
};

struct Routines::State {
  std::vector<std::unique_ptr<Record[]>> blocks;
  std::vector<uint32_t> freePlaces;
  uint64_t starts = 0;

  std::vector<uint64_t> nextFrame;  // since the beginning of this frame
  std::vector<uint64_t> due;        // in this one
  std::vector<uint64_t> endOfFrame;
  std::vector<Timer> timers;  // heaps
  std::vector<Timer> realTimers;
  std::deque<uint64_t> woken;
  std::unordered_map<const SceneObject*, Record*> byObject;

  Record& At(uint32_t place) { return blocks[place / kRecordsInBlock][place % kRecordsInBlock]; }
};

Routines::State& Routines::TheState() {
  static auto& state = *new State;
  return state;
}

// The low bits lead to the place, then the whole key has to match: a place used again has a higher
// start number, so old keys find nothing. Places aren't checked for range; a key must be 0 or come
// from Start.
Routines::Record* Routines::Find(uint64_t key) {
  if (!key) return nullptr;
  Record& record = TheState().At(key & kPlaceMask);
  return record.key == key ? &record : nullptr;
}

RoutineHandle Routines::Start(Routine routine, Component* owner, Until until) {
  if (owner && owner->HasExpired()) return {};  // started by a destructor while the owner is being destroyed
  State& state = TheState();
  if (state.freePlaces.empty()) {
    const auto first = static_cast<uint32_t>(state.blocks.size() * kRecordsInBlock);
    if (first > kPlaceMask) throw std::length_error("too many routines at a time");
    state.blocks.push_back(std::make_unique<Record[]>(kRecordsInBlock));
    // Pushed from the highest down, so that the lowest place is taken first.
    for (uint32_t i = kRecordsInBlock; i-- > 0;) state.freePlaces.push_back(first + i);
  }
  const uint32_t place = state.freePlaces.back();
  state.freePlaces.pop_back();

  Record& record = state.At(place);
  record.key = ++state.starts << kPlaceBits | place;
  // The record owns the frame from here on, and End destroys it.
  record.root = std::exchange(routine.frame_, nullptr);
  record.next = record.root;
  record.self = &record.root.promise().self;
  record.root.promise().state = &record;
  record.component = owner;
  record.object = owner ? &owner->Owner() : nullptr;
  record.until = until;
  if (record.object) {
    Record*& first = state.byObject[record.object];
    record.following = first;
    if (first) first->previous = &record;
    first = &record;
    record.object->hasRoutines_ = true;
  }
  // The key is copied before Run, which may reach the routine's end and clear the record.
  RoutineHandle handle;
  handle.key_ = record.key;
  Run(record);
  return handle;
}

// Awaiting a task, or finishing one, only changes `next` and returns to this loop, so nested tasks
// don't resume each other on the stack. The loop leaves at a wait, a stop, a dead object or the
// end of the root, whose caller is null. `next` is tested before IsOrphan because `self` is null
// too after the root's end.
void Routines::Run(Record& record) {
  record.waits = false;
  record.test = nullptr;
  record.isStepping = true;
  while (record.next && !record.waits && !record.isStopped && !IsOrphan(record)) record.next.resume();
  record.isStepping = false;
  if (!record.waits || record.isStopped) End(record);
}

// Looks at the innermost task only. A `self` of 0 belongs to a coroutine that isn't a member of an
// Object, and is never an orphan.
bool Routines::IsOrphan(const Record& record) {
  const uint64_t self = *record.self;
  return self && detail::GenerationOf(static_cast<uint32_t>(self)) != self >> 32;
}

void Routines::End(Record& record) {
  State& state = TheState();
  if (record.object) {
    if (record.following) record.following->previous = record.previous;
    if (record.previous) {
      record.previous->following = record.following;
    } else if (record.following) {
      state.byObject[record.object] = record.following;
    } else {
      state.byObject.erase(record.object);
      record.object->hasRoutines_ = false;
    }
  }
  // With no `next` the root ran to its end, so its error is one that nothing caught.
  if (record.root.promise().error && !record.next) LogFailure(record);

  // Destructors in the coroutine's frame may start, stop and wake routines, so this record must be free by then.
  const auto place = static_cast<uint32_t>(record.key & kPlaceMask);
  const auto frame = record.root;
  const std::vector<uint64_t> waiting = std::move(record.waiting);
  record = Record();
  frame.destroy();
  state.freePlaces.push_back(place);
  // Only queued here: the waiting routines resume in a later RunWoken, not inside whatever call
  // ended this one.
  for (const uint64_t key : waiting) Wake(key);
}

void Routines::LogFailure(const Record& record) {
  std::string origin = "outside of the scene";
  if (record.component) origin = fmt::format("of {} on '{}'", record.component->Class().Name(), record.object->Name());
  try {
    std::rethrow_exception(record.root.promise().error);
  } catch (const Cancelled&) {
    // An end like any other.
  } catch (...) {
    Log::Failure("[Routine] A routine " + origin);
  }
}

bool Routines::IsRunning(uint64_t key) {
  const Record* record = Find(key);
  return record && !record->isStopped;
}

// Ends a suspended routine within this call, destructors of its frame included. One that is
// stepping is only marked, and counts as not running from then on.
void Routines::Stop(uint64_t key) {
  Record* record = Find(key);
  if (!record) return;
  record->isStopped = true;
  if (!record->isStepping) End(*record);  // else at its next wait
}

template <class Test>
void Routines::StopOn(const SceneObject& object, Test test) {
  const auto& byObject = TheState().byObject;
  const auto found = byObject.find(&object);
  if (found == byObject.end()) return;
  std::vector<uint64_t> keys;  // destructors in a routine's frame may stop others of the list
  for (const Record* record = found->second; record; record = record->following)
    if (test(*record)) keys.push_back(record->key);
  // The object's list has the newest first; sorting stops them in the order of their starts.
  std::sort(keys.begin(), keys.end());
  for (const uint64_t key : keys) Stop(key);
}

void Routines::StopOf(const Component& component) {
  StopOn(component.Owner(), [&](const Record& record) { return record.component == &component; });
}

void Routines::StopOf(const SceneObject& object) {
  StopOn(object, [](const Record&) { return true; });
}

// Passes over routines that last until the owner is destroyed, such as those of CallEvery and
// CallAfter.
void Routines::StopInactive(const SceneObject& object) {
  StopOn(object, [](const Record& record) { return record.until == Until::OwnerInactive; });
}

void Routines::StopOrphans() {
  State& state = TheState();
  // The size is read anew each time, as destructors in an ended frame may start routines and add a
  // block. A free record has no `self`, so its key is tested first.
  for (size_t place = 0; place < state.blocks.size() * kRecordsInBlock; ++place)
    if (const Record& record = state.At(static_cast<uint32_t>(place)); record.key && IsOrphan(record)) Stop(record.key);
}

void Routines::StopAll() {
  State& state = TheState();
  for (size_t place = 0; place < state.blocks.size() * kRecordsInBlock; ++place)
    Stop(state.At(static_cast<uint32_t>(place)).key);
  state.woken.clear();
}

// Waits for the next frame made after this call stay in `nextFrame` until the next BeginFrame,
// even when RunFrame is still to come.
void Routines::BeginFrame() {
  State& state = TheState();
  state.due.insert(state.due.end(), state.nextFrame.begin(), state.nextFrame.end());
  state.nextFrame.clear();
}

void Routines::Wake(uint64_t key) {
  if (Find(key)) TheState().woken.push_back(key);
}

void Routines::RunWoken() {
  State& state = TheState();
  // Also takes what gets woken during the loop, so a chain of routines that wait for each other's
  // ends can finish in one call.
  while (!state.woken.empty()) {
    const uint64_t key = state.woken.front();
    state.woken.pop_front();
    if (Record* record = Find(key)) Run(*record);
  }
}

void Routines::RunFrame() {
  State& state = TheState();
  RunWoken();
  const auto takeDue = [&](std::vector<Timer>& timers, double now) {
    while (!timers.empty() && timers.front().due <= now) {
      state.due.push_back(timers.front().key);
      std::pop_heap(timers.begin(), timers.end());
      timers.pop_back();
    }
  };
  takeDue(state.timers, Clock::Now());
  takeDue(state.realTimers, Clock::RealNow());
  // Sorted keys make routines run in start order, whether a timer or the last frame made them due.
  if (!std::is_sorted(state.due.begin(), state.due.end())) std::sort(state.due.begin(), state.due.end());

  std::vector<uint64_t> due;
  due.swap(state.due);
  for (const uint64_t key : due) {
    Record* record = Find(key);
    if (!record) continue;
    // An orphan goes to Run without its test, which might use the dead object; Run then ends it
    // without resuming it. A test that doesn't hold files the key again, hence one test a frame.
    if (!record->test || IsOrphan(*record) || TestHolds(*record))
      Run(*record);
    else if (record->isStopped)
      End(*record);
    else
      state.nextFrame.push_back(key);
    RunWoken();
  }
  due.clear();
  if (state.due.empty()) state.due.swap(due);  // keeps the memory
}

// A test that throws counts as holding: the routine resumes, and the wait rethrows the error
// inside it. False after a stop, so that RunFrame ends the routine.
bool Routines::TestHolds(Record& record) {
  record.isStepping = true;  // the test may stop its own routine, and lives in its frame
  bool holds = true;
  try {
    holds = record.test->test();
  } catch (...) {
    record.test->error = std::current_exception();
  }
  record.isStepping = false;
  return holds && !record.isStopped;
}

void Routines::RunEndOfFrame() {
  std::vector<uint64_t> due;
  // Taken out first, so a routine that awaits EndOfFrame again from here on waits for the end of
  // the next frame.
  due.swap(TheState().endOfFrame);
  std::sort(due.begin(), due.end());
  RunWoken();
  for (const uint64_t key : due) {
    if (Record* record = Find(key)) Run(*record);
    RunWoken();
  }
}

bool RoutineHandle::IsRunning() const {
  return Routines::IsRunning(key_);
}
void RoutineHandle::Stop() {
  Routines::Stop(key_);
}
RoutineHandle StartRoutine(Routine routine) {
  return Routines::Start(std::move(routine), nullptr, Routines::Until::OwnerDestroyed);
}
detail::Wait Finished(RoutineHandle routine) {
  return {detail::WaitKind::Finished, 0, Routines::KeyOf(routine)};
}

namespace detail {

void WakeRoutine(uint64_t key) {
  Routines::Wake(key);
}

// The pool derives the alignment from the size, and unlike a type's size a frame's need not be a multiple of its
// alignment.
static size_t PaddedFrameSize(size_t size) {
  // With an alignment of 16, a frame of 40 bytes takes 48. For 40 the pool would cut from the
  // block's end, where only multiples of 8 are certain.
  return (size + alignof(std::max_align_t) - 1) & ~(alignof(std::max_align_t) - 1);
}

void* PromiseBase::operator new(size_t size) {
  return Pool::Allocate(PaddedFrameSize(size));
}
// Has to pad as operator new does, because the pool files freed pieces by size.
void PromiseBase::operator delete(void* memory, size_t size) {
  Pool::Free(memory, PaddedFrameSize(size));
}

void Wait::Suspend(RoutineState& state) const {
  Routines::State& all = Routines::TheState();
  const auto addTimer = [&](std::vector<Timer>& timers, double now) {
    timers.push_back({now + seconds, state.key});
    std::push_heap(timers.begin(), timers.end());
  };
  state.waits = true;
  if (kind == WaitKind::EndOfFrame) {
    all.endOfFrame.push_back(state.key);
  } else if (kind == WaitKind::Finished) {
    Routines::Record* awaited = Routines::Find(routine);
    // If the awaited routine has already ended, `waits` is taken back and the loop in Run resumes
    // the caller at once.
    if (awaited)
      awaited->waiting.push_back(state.key);
    else
      state.waits = false;
  } else if (kind == WaitKind::Seconds && seconds > 0) {
    addTimer(all.timers, Clock::Now());
  } else if (kind == WaitKind::RealSeconds && seconds > 0) {
    addTimer(all.realTimers, Clock::RealNow());
  } else {
    all.nextFrame.push_back(state.key);
  }
}

void UntilWait::Suspend(RoutineState& state) {
  state.waits = true;
  // The cast holds because Start points the root's state at a Record, and each awaited task takes
  // over its caller's state.
  static_cast<Routines::Record&>(state).test = this;
  Routines::TheState().nextFrame.push_back(state.key);
}

}  // namespace detail

// Component -----------------------------------------------------------------------------------

namespace {

// Hands control to the loop that runs the routine, which ends it if it was stopped meanwhile.
struct EndIfStopped {
  bool await_ready() const { return false; }
  void await_suspend(std::coroutine_handle<>) const {}
  void await_resume() const {}
};

Routine Repeat(std::function<void()> call, double first, double interval, Ref<Component> owner) {
  double due = Clock::Now() + first;
  while (true) {
    co_await Seconds(due - Clock::Now());
    do {
      try {
        call();
      } catch (...) {
        // Caught here so that the repetition goes on; in CallLater an exception ends the routine,
        // and End logs it.
        detail::LogHandlerFailure(owner);
      }
      co_await EndIfStopped();
      due += interval;
    } while (interval > 0 && due <= Clock::Now());
  }
}

Routine CallLater(std::function<void()> call, double seconds) {
  co_await Seconds(seconds);
  call();
}

}  // namespace

// On an inactive object the routine is destroyed without having run, and the handle is empty.
RoutineHandle Component::StartRoutine(Routine routine) {
  if (!owner_->IsActiveInHierarchy()) {
    Log::Error("[Routine] {} on '{}' is inactive and can't start a routine", class_->Name(), owner_->Name());
    return {};
  }
  return Routines::Start(std::move(routine), this, Routines::Until::OwnerInactive);
}
// Includes the calls set up with CallEvery and CallAfter. A routine that calls this on its own
// component runs on to its next suspension.
void Component::StopAllRoutines() {
  Routines::StopOf(*this);
}

// Goes on while the owner is inactive. The first call is never made in here: even with `first` at
// 0 it waits for the next frame.
RoutineHandle Component::CallEvery(float interval, std::function<void()> call, float first) {
  return Routines::Start(Repeat(std::move(call), first, interval, this), this, Routines::Until::OwnerDestroyed);
}
RoutineHandle Component::CallAfter(float seconds, std::function<void()> call) {
  return Routines::Start(CallLater(std::move(call), seconds), this, Routines::Until::OwnerDestroyed);
}

}  // namespace engine
