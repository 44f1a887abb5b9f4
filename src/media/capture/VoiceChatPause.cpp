#include "media/capture/VoiceChatPause.h"

#include "media/IVoiceChat.h"
#include "ui/menu/IMiscellaneousRow.h"

namespace brindlow {
namespace {
int pauses = 0;
}

VoiceChatPause::VoiceChatPause() {
  if (IVoiceChat* chat = IVoiceChat::Instance) chat->DisableVoiceChat();
  ++pauses;
}

VoiceChatPause::~VoiceChatPause() {
  IVoiceChat* chat = IVoiceChat::Instance;
  if (--pauses > 0 || !chat) return;
  chat->EnableVoiceChat();
  // Also after a recording that failed or was discarded, the microphone is as its toggle shows.
  if (IMiscellaneousRow* row = IMiscellaneousRow::Instance) row->ResetMicState();
}

}  // namespace brindlow
