/*
 * Lists the microphones in a dropdown, passes the user's choice to the linked voice chat client
 * and shows the local voice level on a slider. Initialise publishes Instance, through which the
 * client finds the panel, links itself and then enables it. The client also calls
 * GetAvailableMicrophones after each poll, so the list is refreshed without the panel asking the
 * system itself.
 */
#include "collaboration/sessions/voice/MicrophonePickerPanel.h"

#include "collaboration/sessions/voice/VoiceChatClient.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Slider.h"
#include "ui/menu/OverlayMenuManager.h"

namespace brindlow {

COMPONENT(MicrophonePickerPanel, FIELD(devicesDropdown_).Required(), FIELD(amplitudeIndicatorSlider_).Required(),
          FIELD(noMicrophonesBlockingPanel_).Required(), METHOD(OnDeviceDropdownValueChanged), METHOD(ClientMicPoll))

void MicrophonePickerPanel::Initialise() {
  if (std::exchange(hasInitialised_, true)) return;
  Instance = this;
  devicesDropdown_->ClearOptions();
  SetEnabledState(false);
  if (OverlayMenuManager* menu = OverlayMenuManager::Instance)
    menu->OverlayMenuActiveStateChanged.Add(this, &MicrophonePickerPanel::OnOverlayMenuActiveStateChanged);
}

void MicrophonePickerPanel::LinkVoiceChatClient(VoiceChatClient* client) {
  linkedVoiceChatClient_ = client;
}

void MicrophonePickerPanel::SetEnabledState(bool isEnabled) {
  // Without a linked client there is nothing to list, so the page stays hidden even when it is
  // asked to show.
  const bool isShown = isEnabled && linkedVoiceChatClient_;
  if (isShown) GetAvailableMicrophones();
  Owner().SetActive(isShown);
}

void MicrophonePickerPanel::OnOverlayMenuActiveStateChanged(bool isActive) {
  if (isActive && linkedVoiceChatClient_) GetAvailableMicrophones();
}

void MicrophonePickerPanel::GetAvailableMicrophones() {
  if (!linkedVoiceChatClient_)
    return engine::Log::Error("No Linked VoiceChat Client when attempting GetAvailableMicrophones");
  std::vector<std::string> devices = linkedVoiceChatClient_->Microphones();
  noMicrophonesBlockingPanel_->SetActive(devices.empty());
  devices.insert(devices.begin(), "Default Device");
  // Both counts include the default entry. The first list has at least 1 entry against 0 at the
  // start, so the first call fills the dropdown even if there is no microphone.
  if (devices.size() == availableMicDevices_.size()) return;
  availableMicDevices_ = std::move(devices);
  devicesDropdown_->SetOptions(availableMicDevices_);
  SelectMicrophoneInUse();
}

// The default device stands in for one that was unplugged.
void MicrophonePickerPanel::SelectMicrophoneInUse() {
  const engine::VoiceComms* comms = linkedVoiceChatClient_->VoiceComms();
  const auto inUse = std::ranges::find(availableMicDevices_, comms ? comms->MicrophoneName() : "");
  const bool isListed = inUse != availableMicDevices_.end();
  // List and dropdown have the same order: with the default entry, A and B, a microphone B in use
  // gives 2.
  devicesDropdown_->SetValueQuietly(isListed ? static_cast<int>(inUse - availableMicDevices_.begin()) : 0);
}

void MicrophonePickerPanel::OnDeviceDropdownValueChanged(int index) {
  if (!linkedVoiceChatClient_ || index < 0 || index >= std::ssize(availableMicDevices_)) return;
  // Entry 0 is only the label that GetAvailableMicrophones puts in front, so its text must not be
  // passed on as a device name.
  linkedVoiceChatClient_->SetMicrophone(index == 0 ? "" : availableMicDevices_[index]);
}

void MicrophonePickerPanel::OnUpdate() {
  const engine::VoiceComms* comms = linkedVoiceChatClient_ ? linkedVoiceChatClient_->VoiceComms() : nullptr;
  if (!comms) return;
  const engine::VoicePlayerState state = comms->LocalPlayerState();
  const float step = engine::Clock::Step();
  // The level rises at once but falls gradually, twice as fast in silence. From 0.8 with a step of
  // 0.1, speech at amplitude 0.3 gives 0.7, and silence gives 0.6.
  const float level = state.isSpeaking ? std::max(state.amplitude, voiceIntensity_ - step) : voiceIntensity_ - 2 * step;
  voiceIntensity_ = std::clamp(level, 0.f, 1.f);
  amplitudeIndicatorSlider_->SetValueQuietly(voiceIntensity_);
}

}  // namespace brindlow
