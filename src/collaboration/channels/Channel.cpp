/*
 * Puts a channel's state and its live edits into one order. ClearState starts the wait for an
 * answer; the answer leads through Receiving and Pending to the Replay coroutine, which applies
 * the edits that the state can't contain, then the state, then the edits held since, and ends in
 * UpToDate. Deliver runs an edit at once only in that last phase and queues it in the others.
 * Comparisons such as phase_ < Phase::Replaying depend on the order in which the enum lists the
 * phases.
 */
#include "collaboration/channels/Channel.h"

#include "engine/core/SceneObject.h"
#include "layoutmodel/LayoutState.h"
#include "shell/ApplicationManager.h"

namespace brindlow {

using engine::Log;

void Channel::OnWake() {
  relay_ = Owner().Get<NetworkedBehaviourManager>();
}

void Channel::ClearState() {
  replay_.Stop();
  withoutState_.Stop();
  held_.clear();
  beforeState_.clear();
  hasOwnEditsOnly_ = SessionState::Instance().IsPresenter();
  SetPhase(Phase::Expecting);
}

// Walks the older queue first, so that a Stored edit wipes the InState::No edits before it but not
// those after it: of No a, Stored b, No c only c is kept. ClearState empties both queues, so the
// result can go into held_ only afterwards.
void Channel::ExpectStateAgain() {
  std::deque<HeldEdit> untold;
  for (std::deque<HeldEdit>* edits : {&beforeState_, &held_}) {
    for (HeldEdit& edit : *edits) {
      if (edit.inState == InState::Stored) untold.clear();
      if (edit.inState == InState::No) untold.push_back(std::move(edit));
    }
  }
  ClearState();
  held_ = std::move(untold);
}

void Channel::SetPhase(Phase phase) {
  phase_ = phase;
  PhaseChanged();
}

void Channel::Deliver(std::function<void()> edit, InState inState) {
  if (phase_ == Phase::UpToDate) return edit();
  // An edit that arrives before the answer means that the state may tell something new, so
  // SetState must not swap it for an empty one.
  if (phase_ == Phase::Expecting) hasOwnEditsOnly_ = false;
  held_.push_back({std::move(edit), inState});
}

// Receiving the state ---------------------------------------------------------------------------------

void Channel::ReceiveStateAlert(int numberSegments) {
  if (phase_ < Phase::Replaying) AnswerArrived();
  BaseNetworkedBehaviour::ReceiveStateAlert(numberSegments);
}

// Two loads in quick succession bring two states. The second replaces the first while that waits to be replayed. Later
// it is ignored, because all that it adds has arrived as live edits.
void Channel::SetState(const engine::Bytes& state) {
  if (phase_ == Phase::UpToDate && HasHandler()) StateLoaded();
  if (phase_ >= Phase::Replaying) return;
  // After an alert the phase is Receiving already. A second AnswerArrived would drop the edits
  // held since the alert.
  if (phase_ != Phase::Receiving) AnswerArrived();
  StartReplay(hasOwnEditsOnly_ ? engine::Bytes() : state);
}

void Channel::AnswerArrived() {
  replay_.Stop();
  for (HeldEdit& edit : std::exchange(held_, {}))
    if (edit.inState == InState::No) beforeState_.push_back(std::move(edit));
  SetPhase(Phase::Receiving);
  for (Channel* other : Owner().GetAllBelow<Channel>()) other->ExpectStateSoon();
}

void Channel::ExpectStateSoon() {
  if (phase_ == Phase::Expecting && !withoutState_) withoutState_ = StartRoutine(GoOnWithoutState());
}

// A server may send no state for a channel. As it answers for all at once, a channel that still has none shortly after
// goes on without.
engine::Routine Channel::GoOnWithoutState() {
  constexpr double kGraceSeconds = 1;
  co_await engine::RealSeconds(kGraceSeconds);
  co_await engine::NextFrame();
  if (phase_ == Phase::Expecting) StartReplay({});
}

// Replaying it ----------------------------------------------------------------------------------------

bool Channel::IsReadyForReplay() const {
  return ApplicationManager::Instance().IsEverythingLoaded() &&
         !SessionState::Instance().IsReplaying(SessionState::Replay::Layout) && !LayoutState::Instance().IsLoading();
}

void Channel::StartReplay(engine::Bytes state) {
  state_ = std::move(state);
  SetPhase(Phase::Pending);
  replay_ = StartRoutine(Replay());
}

engine::Routine Channel::Replay() {
  co_await engine::Until([this] { return HasHandler() && IsReadyForReplay(); });
  SetPhase(Phase::Replaying);
  // These are older than the state, so they go first and the state can overwrite them.
  co_await ApplyAll(beforeState_);
  try {
    StateReader reader(state_);
    co_await LoadState(reader);
  } catch (...) {
    // Whatever was applied before the failure stays, and the held edits still follow.
    Log::Failure(fmt::format("Replaying the state of channel {}", static_cast<int>(type_)));
  }
  state_ = {};
  co_await ApplyAll(held_);
  SetPhase(Phase::UpToDate);
  if (HasHandler()) StateLoaded();
}

// Includes edits that are added meanwhile.
engine::Task<> Channel::ApplyAll(std::deque<HeldEdit>& edits) {
  for (engine::TimeSlice slice(kSliceMilliseconds); !edits.empty(); co_await slice) {
    const HeldEdit edit = std::move(edits.front());
    edits.pop_front();
    try {
      edit.apply();
    } catch (...) {
      Log::Failure(fmt::format("An edit of channel {}", static_cast<int>(type_)));
    }
  }
}

void Channel::AbandonReplay() {
  // A replay that is still Pending only waits for a handler, so the next one can get the whole
  // state.
  if (phase_ != Phase::Replaying) return;
  replay_.Stop();
  held_.clear();
  beforeState_.clear();
  SetPhase(Phase::UpToDate);
}

}  // namespace brindlow
