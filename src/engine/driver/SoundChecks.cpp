/*
 * Feeds speech into a simulated microphone and measures the sound that the program plays. An
 * expectation creates a SoundMeter, which counts from that moment on, and lets the driver wait
 * until its count reaches the seconds asked for. The voice commands first wait until there is a
 * voice chat.
 */
#include "engine/driver/SoundChecks.h"

#include "engine/driver/Driver.h"
#include "engine/scene/Assets.h"
#include "engine/sound/Microphone.h"
#include "engine/sound/Sound.h"
#include "engine/voice/VoiceComms.h"

namespace engine {
namespace {

constexpr float kAudible = 0.02f;
constexpr float kTimeoutSeconds = 60;

// Measures the program's sound output from its construction on.
class SoundMeter {
 public:
  ~SoundMeter() { Sound::Played().Remove(subscription_); }
  double SecondsOfSound() const { return static_cast<double>(counts_->sound) / Sound::kRate; }
  double SecondsSinceSound() const { return static_cast<double>(counts_->sinceSound) / Sound::kRate; }

 private:
  // Shared with the callback, which holds its own reference, so the counts live as long as either
  // needs them.
  struct Counts {
    std::atomic<size_t> sound = 0, sinceSound = 0;
  };
  const std::shared_ptr<Counts> counts_ = std::make_shared<Counts>();
  // Must stay declared after counts_: members are initialised in that order, and the callback
  // copies the pointer.
  const uint64_t subscription_ = Sound::Played().Add([counts = counts_](std::span<const float> stereo) {
    // A block counts as a whole, and one loud sample makes all of it sound. Two samples make a
    // stereo frame, so 960 samples add 480.
    const bool isAudible = std::ranges::any_of(stereo, [](float sample) { return std::abs(sample) > kAudible; });
    (isAudible ? counts->sound : counts->sinceSound) += stereo.size() / 2;
    if (isAudible) counts->sinceSound = 0;
  });
};

VoiceComms& AwaitVoiceChat(Driver& driver) {
  driver.WaitFor("voice chat", [] { return VoiceComms::Current.Get() != nullptr; });
  return *VoiceComms::Current;
}

}  // namespace

void SoundChecks::Speak(Driver& driver, const std::string& name) {
  // Stands for a file that loads but has the wrong rate or channels; Load can put its own reason
  // here.
  std::string fault = "it must have one channel at 48 kHz";
  SoundData speech = SoundData::Load(Assets::Folder() / "tours/sounds" / (name + ".ogg"), &fault);
  if (speech.IsEmpty() || speech.rate != Sound::kRate || speech.channels != 1)
    driver.Fail(fmt::format("\"{}\" can't be spoken: {}", name, fault));
  Microphone::Simulate(std::move(speech.samples));
}

void SoundChecks::StopSpeaking(Driver&) {
  Microphone::Simulate({});
}

void SoundChecks::ExpectSound(Driver& driver, float seconds) {
  const SoundMeter meter;
  driver.WaitFor(
      "sound", [&] { return meter.SecondsOfSound() >= seconds; }, kTimeoutSeconds);
}

void SoundChecks::ExpectSilence(Driver& driver, float seconds) {
  const SoundMeter meter;
  driver.WaitFor(
      "silence", [&] { return meter.SecondsSinceSound() >= seconds; }, kTimeoutSeconds);
}

void SoundChecks::DropVoicePackets(Driver& driver, float percent) {
  // 25 percent becomes 0.25, and values outside 0 to 100 are moved to the nearer end.
  AwaitVoiceChat(driver).SimulateLoss(std::clamp(percent / 100, 0.f, 1.f));
}

void SoundChecks::ExpectVoiceGaps(Driver& driver, float mostMilliseconds) {
  // Both sides are rounded to whole milliseconds, so a gap of 40.4 ms still passes a limit of 40.
  const long longest = std::lround(AwaitVoiceChat(driver).LongestLossSeconds() * 1000);
  if (longest > std::lround(mostMilliseconds)) driver.Fail(fmt::format("{} ms of speech were lost on end", longest));
}

}  // namespace engine
