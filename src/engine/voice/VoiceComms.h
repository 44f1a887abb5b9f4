#pragma once

#include <memory>
#include <random>
#include <string>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/net/Transport.h"
#include "engine/sound/SoundSource.h"
#include "engine/voice/VoiceCapture.h"

namespace engine {

class NetworkManager;
class VoiceMix;

// Voice chat over a session's unreliable lane: sends what the microphone hears, and plays the others.
class VoiceComms : public Component {
  RECORD(VoiceComms);

 public:
  using Requires = Companions<SoundSource>;
  static inline Ref<VoiceComms> Current;  // the one that is enabled

  bool IsMuted() const { return isMuted_; }  // nothing is sent
  void SetMuted(bool isMuted);
  bool IsDeafened() const { return isDeafened_; }  // nothing is played
  void SetDeafened(bool isDeafened);

  // Empty: the system's default, which also stands in while the named one is missing.
  const std::string& MicrophoneName() const { return microphoneName_; }
  void SetMicrophoneName(std::string name);
  bool IsCapturing() const { return isCapturing_; }  // also while it waits for a microphone
  void RestartCapture();
  void StopCapture();
  VoicePlayerState LocalPlayerState() const;  // also while muted

  // For trying out a bad network: drops this fraction of the packets that arrive.
  void SimulateLoss(float fraction) { simulatedLoss_ = fraction; }
  double LongestLossSeconds() const;  // of the others' speech, since it last began to listen

 protected:
  void OnEnable() override;
  void OnDisable() override;
  void OnUpdate() override;

 private:
  class Input;
  Routine KeepMicrophoneOpen();
  void CloseMicrophone();
  void ApplySending();
  void ApplyListening();
  void Receive(ClientId speaker, std::span<const uint8_t> bytes);

  Ref<NetworkManager> network_;  // that of its own object when none is given
  bool isMuted_ = false;
  bool isDeafened_ = false;
  bool isCapturing_ = false;
  std::string microphoneName_;

  std::shared_ptr<VoiceCapture> capture_;  // made in the background, with the first microphone
  std::shared_ptr<Input> input_;
  RoutineHandle opening_;
  std::shared_ptr<VoiceMix> mix_;
  float simulatedLoss_ = 0;
  std::mt19937 lossDice_;
};

}  // namespace engine
