#pragma once

#include <string>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/voice/VoiceComms.h"
#include "media/IVoiceChat.h"

namespace brindlow {

class InteractionMenuToggle;

// The application's handle on voice chat: muting, listening, the choice of microphone. It keeps the menu's microphone
// toggle usable only while there is a microphone.
class VoiceChatClient : public engine::Component, public IVoiceChat {
  RECORD(VoiceChatClient);

 public:
  using Requires = engine::Companions<engine::VoiceComms>;
  static inline engine::Ref<VoiceChatClient> Instance;

  engine::VoiceComms* VoiceComms() const { return Owner().Get<engine::VoiceComms>(); }
  bool IsAvailable() const { return isAvailable_; }
  bool IsMuted() const { return !VoiceComms() || VoiceComms()->IsMuted(); }
  const std::vector<std::string>& Microphones() const { return microphones_; }  // as of the last poll

  void InitialiseChat() { isAvailable_ = true; }
  void SetMicrophoneMuted(bool isMuted) override;
  void SetIsListening(bool isListening);
  void SetMicrophone(const std::string& name);  // empty: the system's default
  void SetHasMicrophone(bool hasMicrophone);
  void DisableVoiceChat() override;
  void EnableVoiceChat() override;

  // No caller yet.
  bool HasMicrophone() const { return hasMicrophone_; }

 protected:
  void OnWake() override;
  void OnStart() override;
  void OnDestroy() override;

 private:
  void LinkPicker();
  engine::Routine PollMicrophones();

  float micPollTime_ = 1;  // seconds
  engine::Ref<InteractionMenuToggle> enableMicToggle_;
  std::vector<std::string> microphones_;
  bool isAvailable_ = false;
  bool hasMicrophone_ = false;
};

}  // namespace brindlow
