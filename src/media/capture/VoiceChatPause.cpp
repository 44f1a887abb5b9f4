#include "media/capture/VoiceChatPause.h"

#include "media/IVoiceChat.h"

namespace brindlow {
namespace {
int pauses = 0;
}

VoiceChatPause::VoiceChatPause() {
  if (IVoiceChat* chat = IVoiceChat::Instance) chat->DisableVoiceChat();
  ++pauses;
}

VoiceChatPause::~VoiceChatPause() {
  if (IVoiceChat* chat = IVoiceChat::Instance; --pauses == 0 && chat) chat->EnableVoiceChat();
}

}  // namespace brindlow
