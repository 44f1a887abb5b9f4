#pragma once

#include "engine/core/Ref.h"

namespace brindlow {

// What the recorders and the menu ask of a session's voice chat. There is no Instance outside a session.
class IVoiceChat {
 public:
  static inline engine::Ref<IVoiceChat> Instance;
  virtual ~IVoiceChat() = default;

  virtual void SetMicrophoneMuted(bool isMuted) = 0;
  // Stops sending and listening, and mutes the microphone.
  virtual void DisableVoiceChat() = 0;
  // Listens and captures again. The microphone stays muted until it is unmuted.
  virtual void EnableVoiceChat() = 0;
};

}  // namespace brindlow
