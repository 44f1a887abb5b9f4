/*
 * Joins one microphone capture and one mix of received voices to the network. A routine looks for
 * the best microphone on workers, OnUpdate sends the packets that the capture has ready, and
 * Receive hands parsed packets to the mix that the SoundSource plays. Capturing and listening are
 * switched apart from each other: capture_ is kept across restarts, while ApplyListening replaces
 * the mix each time.
 */
#include "engine/voice/VoiceComms.h"

#include "engine/core/Tasks.h"
#include "engine/data/Fields.h"
#include "engine/net/NetworkManager.h"
#include "engine/sound/Microphone.h"
#include "engine/voice/VoiceMix.h"

namespace engine {

COMPONENT(VoiceComms, FIELD(network_))

// Feeds a capture with an open microphone and with the played mix. Made and destroyed on workers.
class VoiceComms::Input {
 public:
  Input(std::shared_ptr<Microphone> microphone, std::string name, const std::shared_ptr<VoiceCapture>& capture)
      : microphone_(std::move(microphone)),
        name_(std::move(name)),
        heard_(microphone_->Heard.Add([capture](auto samples) { capture->AddHeard(samples); })),
        played_(Sound::Played().Add([capture](auto samples) { capture->AddPlayed(samples); })) {}
  ~Input() {
    microphone_->Heard.Remove(heard_);
    Sound::Played().Remove(played_);
  }

  // `present` itself while that works and is the best there is; none without a microphone.
  static std::shared_ptr<Input> Best(std::shared_ptr<Input> present, const std::string& wanted,
                                     const std::shared_ptr<VoiceCapture>& capture) {
    const std::vector<std::string> names = Microphone::Names();
    // A wanted name that isn't listed turns into the empty one, and that is what the Input
    // remembers. When the wanted microphone is plugged in again, the names differ and it takes
    // over from the default.
    const std::string name = std::ranges::count(names, wanted) ? wanted : "";
    if (present && present->name_ == name && !present->microphone_->IsLost()) return present;
    std::shared_ptr<Microphone> microphone = names.empty() ? nullptr : Microphone::Open(name);
    return microphone ? std::make_shared<Input>(std::move(microphone), name, capture) : nullptr;
  }

 private:
  // Declared before heard_, because members are initialised in this order and heard_ is obtained
  // through the microphone.
  const std::shared_ptr<Microphone> microphone_;
  const std::string name_;
  const uint64_t heard_, played_;
};

void VoiceComms::OnEnable() {
  Current = this;
  if (!network_) network_ = Owner().Get<NetworkManager>();
  if (network_) network_->UnreliableReceived.Add(this, &VoiceComms::Receive);
  ApplyListening();
  RestartCapture();
}

void VoiceComms::OnDisable() {
  if (Current == this) Current = nullptr;
  if (network_) network_->UnreliableReceived.RemoveAll(this);
  StopCapture();
}

// Sending ------------------------------------------------------------------------------------

void VoiceComms::SetMuted(bool isMuted) {
  isMuted_ = isMuted;
  ApplySending();
}

void VoiceComms::SetMicrophoneName(std::string name) {
  microphoneName_ = std::move(name);
  if (isCapturing_) RestartCapture();
}

// Stops first, so that a second routine never runs beside the old one. While the component is
// disabled it stays stopped, and OnEnable calls this again.
void VoiceComms::RestartCapture() {
  StopCapture();
  if (!IsActiveAndEnabled()) return;
  isCapturing_ = true;
  opening_ = StartRoutine(KeepMicrophoneOpen());
}

void VoiceComms::StopCapture() {
  // Cleared before ApplySending, which reads it to turn the capture off.
  isCapturing_ = false;
  opening_.Stop();
  ApplySending();
  CloseMicrophone();
}

void VoiceComms::CloseMicrophone() {
  // The move empties input_ at once, and the job then gives up the reference on a worker. The
  // lambda is mutable because it changes its own copy.
  if (input_) StartJob([input = std::move(input_)]() mutable { input.reset(); });
}

Routine VoiceComms::KeepMicrophoneOpen() {
  constexpr float kSecondsBetweenChecks = 2;
  const auto makeCapture = [] { return std::make_shared<VoiceCapture>(); };
  if (!capture_) capture_ = co_await StartJob(makeCapture);
  ApplySending();
  while (true) {
    // The job gets copies of the members, so a worker never reads them while this thread changes
    // them.
    auto choose = [present = input_, name = microphoneName_, capture = capture_]() mutable {
      return Input::Best(std::move(present), name, capture);
    };
    std::shared_ptr<Input> best = co_await StartJob(std::move(choose));
    // Must come before the assignment, which would otherwise release the old Input here instead of
    // on a worker.
    if (best != input_) CloseMicrophone();
    input_ = std::move(best);
    co_await Seconds(kSecondsBetweenChecks);
  }
}

void VoiceComms::ApplySending() {
  if (capture_) capture_->SetSending(isCapturing_ && !isMuted_);
}

VoicePlayerState VoiceComms::LocalPlayerState() const {
  // input_ is only ever set once capture_ exists, so testing it covers both.
  return input_ ? capture_->State() : VoicePlayerState{};
}

void VoiceComms::OnUpdate() {
  if (!capture_ || !network_) return;
  for (const VoicePacket& packet : capture_->TakePackets()) network_->SendUnreliable(packet.Write());
}

// Listening ----------------------------------------------------------------------------------

void VoiceComms::SetDeafened(bool isDeafened) {
  // Acts on a real change only, as ApplyListening would cut off the voices that are playing. While
  // disabled the flag is just stored, and OnEnable applies it.
  if (std::exchange(isDeafened_, isDeafened) != isDeafened && IsActiveAndEnabled()) ApplyListening();
}

void VoiceComms::ApplyListening() {
  SoundSource& source = *Owner().Get<SoundSource>();
  source.Stop();
  // A new mix starts without old speakers or waiting packets, and with its longest loss at 0.
  mix_ = isDeafened_ ? nullptr : std::make_shared<VoiceMix>();
  if (!mix_) return;
  source.SetInSpace(false);
  source.SetStream(mix_);
  source.Play();
}

void VoiceComms::Receive(ClientId speaker, std::span<const uint8_t> bytes) {
  // A fraction of 0.1 drops about one packet in ten. At 0 the dice aren't rolled. Values above 1
  // are outside what the distribution accepts.
  if (!mix_ || (simulatedLoss_ > 0 && std::bernoulli_distribution(simulatedLoss_)(lossDice_))) return;
  if (std::optional<VoicePacket> packet = VoicePacket::Read(bytes)) mix_->Add(speaker, std::move(*packet));
}

double VoiceComms::LongestLossSeconds() const {
  return mix_ ? mix_->LongestLossSeconds() : 0;
}

}  // namespace engine
