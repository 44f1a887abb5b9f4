#pragma once

#include <deque>
#include <functional>

#include "protocol/BaseNetworkedBehaviour.h"
#include "protocol/NetworkedActionType.h"
#include "protocol/NetworkedBehaviourManager.h"
#include "protocol/StateReader.h"
#include "shell/SessionState.h"

namespace brindlow {

// What the client's channel controllers share: sending, and the order of state and live edits.
//
// After each load a client asks for the state, which sums up every edit relayed before the answer. So live edits are
// held back until the state has been replayed: those from before the answer are then dropped, and the later ones
// applied in order. Each edit counts once, and none is overwritten by an older one.
class Channel : public BaseNetworkedBehaviour {
 public:
  void ClearState() override;  // a model is being loaded: forgets what was held, and expects a state
  void ReceiveStateAlert(int numberSegments) override;
  void SetState(const engine::Bytes& state) override;
  virtual bool IsUpToDate() const { return phase_ == Phase::UpToDate; }  // holds nothing back
  bool HasAnswer() const { return phase_ >= Phase::Pending; }            // the server has answered, with or without it
  virtual bool HasHandler() const = 0;
  void ExpectStateSoon();   // or never: the server has answered for others, or should have done so long ago
  void ExpectStateAgain();  // forgets what has arrived, except what no state will tell

  // Only the relay's owner may send. Features also report what they do on behalf of the presenter, and the owner may
  // still be catching up with the presenter before.
  static bool MaySend(const NetworkedBehaviourManager* relay) {
    return relay && relay->IsOwner() && SessionState::Instance().IsSharing();
  }

 protected:
  static constexpr double kSliceMilliseconds = 3;
  enum class InState { Yes, No, Stored };  // Stored: with it, the stored layout has all that came before

  explicit Channel(NetworkedActionType type) : type_(type) {}
  void OnWake() override;

  template <class Call, class... Payload>
  void Send(Call NetworkedBehaviourManager::*call, int modelRef, ActionNumber actionId, const Payload&... payload) {
    if (MaySend(relay_)) (relay_.Get()->*call)(type_, modelRef, actionId, payload...);
  }
  void Deliver(std::function<void()> edit, InState inState = InState::Yes);  // now, or after the replay

  bool IsProcessingState() const { return phase_ != Phase::Expecting && phase_ != Phase::UpToDate; }
  void AbandonReplay();                                  // when the handler is destroyed during the replay
  const engine::Bytes& State() const { return state_; }  // until it has been replayed

  // By default when all is there that records may name: the model, and a layout with the components added since.
  virtual bool IsReadyForReplay() const;
  virtual engine::Task<> LoadState(StateReader& reader) = 0;
  virtual void StateLoaded() {}  // after the held edits; also when the state could not be read to its end
  virtual void PhaseChanged() {}

 private:
  enum class Phase { Expecting, Receiving, Pending, Replaying, UpToDate };
  struct HeldEdit {
    std::function<void()> apply;
    InState inState;
  };

  void SetPhase(Phase phase);
  void AnswerArrived();
  engine::Routine GoOnWithoutState();
  void StartReplay(engine::Bytes state);
  engine::Routine Replay();
  engine::Task<> ApplyAll(std::deque<HeldEdit>& edits);

  NetworkedActionType type_;
  engine::Ref<NetworkedBehaviourManager> relay_;
  Phase phase_ = Phase::Expecting;
  bool hasOwnEditsOnly_ = false;  // this user has presented since the load, so the state tells nothing new
  engine::Bytes state_;
  std::deque<HeldEdit> held_;
  std::deque<HeldEdit> beforeState_;  // arrived before the answer; a state can't contain them
  engine::RoutineHandle replay_, withoutState_;
};

}  // namespace brindlow
