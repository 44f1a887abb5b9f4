/*
 * Waits in a routine until the network reports a connected client, then activates the voice chat
 * objects once.
 */
#include "collaboration/sessions/voice/VoiceChatManager.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/net/NetworkManager.h"
#include "shell/TrueOrFalse.h"

namespace brindlow {

COMPONENT(VoiceChatManager, FIELD(network_).Required(), FIELD(voiceChatSetup_).Required())

engine::Routine VoiceChatManager::ActivateWhenConnected() {
  engine::Log::Info("[VoiceChatManager] waiting for client to connect... ({}, {})", TrueOrFalse(network_->IsClient()),
                    TrueOrFalse(network_->IsConnectedClient()));
  // While network_ is null the condition is simply false and the wait goes on.
  co_await engine::Until([this] { return network_ && network_->IsConnectedClient(); });
  engine::Log::Info("[VoiceChatManager] activating voicechat");
  if (voiceChatSetup_) voiceChatSetup_->SetActive(true);
}

}  // namespace brindlow
