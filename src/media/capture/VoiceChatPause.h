#pragma once

namespace brindlow {

// Voice chat is off while any of these exists: the others do not hear a recording being made, nor end up in it.
class VoiceChatPause {
 public:
  VoiceChatPause();
  ~VoiceChatPause();
  VoiceChatPause(const VoiceChatPause&) = delete;
  VoiceChatPause& operator=(const VoiceChatPause&) = delete;
};

}  // namespace brindlow
