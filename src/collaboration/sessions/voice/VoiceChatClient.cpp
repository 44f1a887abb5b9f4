/*
 * Connects the voice engine with the menu's microphone toggle and with the microphone picker. On
 * waking it takes its first mute state from the toggle and links itself to the picker; from the
 * start on, a routine polls the microphones, keeps their names for the picker and updates the
 * toggle. The setters do nothing while the object has no VoiceComms.
 */
#include "collaboration/sessions/voice/VoiceChatClient.h"

#include "collaboration/sessions/voice/MicrophonePickerPanel.h"
#include "engine/core/Log.h"
#include "engine/core/Tasks.h"
#include "engine/data/Fields.h"
#include "engine/sound/Microphone.h"
#include "shell/TrueOrFalse.h"
#include "ui/menu/InteractionMenuToggle.h"
#include "viewer/menu/MenuRowMiscellaneous.h"

namespace brindlow {

using engine::Log;

COMPONENT(VoiceChatClient, FIELD(micPollTime_))

void VoiceChatClient::OnWake() {
  Instance = this;
  IVoiceChat::Instance = this;
  if (MenuRowMiscellaneous* row = MenuRowMiscellaneous::Instance) enableMicToggle_ = row->EnableMicToggle();
  // Starts muted unless the toggle exists and is on.
  if (VoiceComms()) VoiceComms()->SetMuted(!enableMicToggle_ || !enableMicToggle_->IsOn());
  LinkPicker();
}

void VoiceChatClient::OnStart() {
  InitialiseChat();
  StartRoutine(PollMicrophones());
}

void VoiceChatClient::OnDestroy() {
  if (MicrophonePickerPanel* picker = MicrophonePickerPanel::Instance) picker->SetEnabledState(false);
}

void VoiceChatClient::LinkPicker() {
  MicrophonePickerPanel* picker = MicrophonePickerPanel::Instance;
  // The picker may not be initialised yet; EnableVoiceChat tries the link again.
  if (!picker) return;
  picker->LinkVoiceChatClient(this);
  picker->SetEnabledState(true);
}

// Asks on a worker, because the system's sound server can be slow.
engine::Routine VoiceChatClient::PollMicrophones() {
  for (bool isFirst = true;; isFirst = false) {
    microphones_ = co_await engine::StartJob(&engine::Microphone::Names);
    // The two sides are equal just when the state has changed: a microphone was known (true) and
    // the list is now empty (true). The first pass applies the state regardless, because
    // hasMicrophone_ starts as a mere default.
    if (isFirst || hasMicrophone_ == microphones_.empty()) SetHasMicrophone(!microphones_.empty());
    if (MicrophonePickerPanel* picker = MicrophonePickerPanel::Instance) picker->GetAvailableMicrophones();
    co_await engine::Seconds(micPollTime_);
  }
}

void VoiceChatClient::SetHasMicrophone(bool hasMicrophone) {
  // Returns before the state is recorded, so a microphone found now still counts as a change at
  // the next poll.
  if (!VoiceComms()) return;
  hasMicrophone_ = hasMicrophone;
  if (!enableMicToggle_) return;
  InteractionMenuRow* row = enableMicToggle_->LinkedMenuRow();
  // Gives up the row's quick action before the toggle is disabled, or the row would keep a toggle
  // that can't be used.
  if (!hasMicrophone && row && row->QuickAction() == enableMicToggle_.Get()) row->ResetQuickAction();
  enableMicToggle_->SetInteractable(hasMicrophone);
}

void VoiceChatClient::SetMicrophoneMuted(bool isMuted) {
  if (!VoiceComms()) return;
  Log::Info("VoiceChatClient: IsMuted={}", TrueOrFalse(isMuted));
  VoiceComms()->SetMuted(isMuted);
}

void VoiceChatClient::SetIsListening(bool isListening) {
  if (!VoiceComms()) return;
  VoiceComms()->SetDeafened(!isListening);
  Log::Info("VoiceChatClient: IsDeafened={}", isListening ? "False" : "True");
}

void VoiceChatClient::SetMicrophone(const std::string& name) {
  if (!VoiceComms()) return;
  Log::Info("VoiceChatClient: MicrophoneName = {}", name);
  VoiceComms()->SetMicrophoneName(name);
}

void VoiceChatClient::DisableVoiceChat() {
  if (VoiceComms() && VoiceComms()->IsCapturing()) VoiceComms()->StopCapture();
  if (!IsMuted()) SetMicrophoneMuted(true);
  SetIsListening(false);
}

void VoiceChatClient::EnableVoiceChat() {
  // Undoes the deafening and restarts capture, but doesn't call SetMicrophoneMuted: lifting the
  // mute is left to the caller.
  SetIsListening(true);
  if (VoiceComms()) VoiceComms()->RestartCapture();
  LinkPicker();
  InitialiseChat();
}

}  // namespace brindlow
