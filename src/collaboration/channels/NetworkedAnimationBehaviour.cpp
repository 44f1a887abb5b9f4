/*
 * Links the animation feature to the relay in both directions. The feature's reports go out
 * through Send, which drops them unless this user may send. Relayed edits come in through the
 * Perform methods and may be held back by Pass, while LoadState calls the handler directly.
 */
#include "collaboration/channels/NetworkedAnimationBehaviour.h"

#include "protocol/records/Overloaded.h"
#include "protocol/records/StateRecords.h"

namespace brindlow {

using Handler = IAnimationActionHandler;

void NetworkedAnimationBehaviour::OnWake() {
  Channel::OnWake();
  // Registered after the base class has looked up the relay, as Send drops what is reported
  // without one.
  ApplicationManager::Instance().SetAnimationActionListener(this);
}

void NetworkedAnimationBehaviour::PlayAnimation(int instanceId, int command, int frameNumber, bool loop) {
  Send(&Relay::IntBoolActionServerRpc, instanceId, command, frameNumber, loop);
}

void NetworkedAnimationBehaviour::ChangeAnimation(int instanceId, int definitionIndex, int framesetIndex) {
  // The action id is a mere 0 here, and the receiving side ignores it.
  Send(&Relay::IntIntActionServerRpc, instanceId, 0, definitionIndex, framesetIndex);
}

void NetworkedAnimationBehaviour::RemoveAnimation(int instanceId) {
  Send(&Relay::BoolActionServerRpc, instanceId, 0, false);
}

// Receiving -------------------------------------------------------------------------------------------

void NetworkedAnimationBehaviour::PerformIntBoolAction(int instance, int command, int frame, bool loop) {
  Pass(&Handler::NetworkedCommand, instance, command, frame, loop);
}

void NetworkedAnimationBehaviour::PerformIntIntAction(int instance, int, int definition, int animation) {
  Pass(&Handler::ChangeAnimation, instance, definition, animation);
}

engine::Task<> NetworkedAnimationBehaviour::LoadState(StateReader& reader) {
  const Overloaded apply{[this](const AnimationSelectionRecord& chosen) {
                           // Call is needed instead of Pass: during the replay Pass would queue
                           // the record behind the live edits, which are newer.
                           Call(&Handler::ChangeAnimation, chosen.instance, chosen.definition, chosen.animation);
                         },
                         [this](const AnimationPlaybackRecord& play) {
                           Call(&Handler::NetworkedCommand, play.instance, play.command, play.frame, play.loop);
                         }};
  while (!reader.IsAtEnd()) {
    // A record that can't be read is skipped, and the others still count. At most one is applied
    // per frame.
    if (const auto record = reader.ReadTyped<AnimationRecord>()) std::visit(apply, *record);
    co_await engine::NextFrame();
  }
}

}  // namespace brindlow
