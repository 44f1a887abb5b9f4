#pragma once

#include <string>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "ui/menu/IOverlayPage.h"

namespace engine {
class Dropdown;
class Slider;
}  // namespace engine

namespace brindlow {

class VoiceChatClient;

// The overlay menu's page for choosing a microphone and seeing one's own level. It shows only in a session.
class MicrophonePickerPanel : public engine::Component, public IOverlayPage {
  RECORD(MicrophonePickerPanel);

 public:
  static inline engine::Ref<MicrophonePickerPanel> Instance;

  void Initialise() override;
  void LinkVoiceChatClient(VoiceChatClient* client);
  void SetEnabledState(bool isEnabled);
  void GetAvailableMicrophones();  // rebuilds the list only when the number of microphones has changed
  void ClientMicPoll() { GetAvailableMicrophones(); }
  void OnOverlayMenuActiveStateChanged(bool isActive);
  void OnDeviceDropdownValueChanged(int index);

 protected:
  void OnUpdate() override;

 private:
  void SelectMicrophoneInUse();

  engine::Ref<engine::Dropdown> devicesDropdown_;
  engine::Ref<engine::Slider> amplitudeIndicatorSlider_;
  engine::Ref<engine::SceneObject> noMicrophonesBlockingPanel_;

  engine::Ref<VoiceChatClient> linkedVoiceChatClient_;
  std::vector<std::string> availableMicDevices_;
  float voiceIntensity_ = 0;
  bool hasInitialised_ = false;
};

}  // namespace brindlow
