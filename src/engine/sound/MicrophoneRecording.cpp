/*
 * Records from the default microphone into a Tape at the wanted rate. The constructor makes the
 * tape at once and opens the microphone in a job, so Take works even before the device is there.
 * From then on the microphone's thread adds samples until the tape is full or taken.
 */
#include "engine/sound/MicrophoneRecording.h"

#include <SDL2/SDL_audio.h>

#include "engine/core/Tasks.h"
#include "engine/sound/Microphone.h"
#include "engine/sound/Sound.h"

namespace engine {
namespace {

// Resamples on the microphone's thread, so that the end of a recording costs nothing.
class Tape {
 public:
  // The room is counted in output samples: 2 seconds at 16000 leave room for 32000. A negative
  // length counts as 0 and records nothing.
  Tape(int rate, double seconds)
      : resampler_(SDL_NewAudioStream(AUDIO_F32SYS, 1, Sound::kRate, AUDIO_F32SYS, 1, rate), SDL_FreeAudioStream),
        room_(static_cast<size_t>(std::max(seconds, 0.0) * rate)),
        sound_{.rate = rate} {}

  void Add(std::span<const float> samples) {
    std::lock_guard lock(mutex_);
    if (room_ == 0 || !resampler_) return;
    SDL_AudioStreamPut(resampler_.get(), samples.data(), static_cast<int>(samples.size_bytes()));
    // The resampler may hold samples back, so a block can yield none yet. What exceeds the room is
    // cut off.
    const size_t count = std::min(SDL_AudioStreamAvailable(resampler_.get()) / sizeof(float), room_);
    if (count == 0) return;
    const size_t end = sound_.samples.size();
    sound_.samples.resize(end + count);
    SDL_AudioStreamGet(resampler_.get(), &sound_.samples[end], static_cast<int>(count * sizeof(float)));
    room_ -= count;
  }

  SoundData Take() {
    std::lock_guard lock(mutex_);
    // Without room, Add drops whatever the microphone still sends. A second Take finds no samples.
    room_ = 0;
    return std::move(sound_);
  }

 private:
  std::mutex mutex_;
  std::unique_ptr<SDL_AudioStream, void (*)(SDL_AudioStream*)> resampler_;
  size_t room_;
  SoundData sound_;
};

}  // namespace

struct MicrophoneRecording::State {
  ~State() {
    if (microphone) microphone->Heard.Remove(subscription);
  }
  std::shared_ptr<Tape> tape;
  std::shared_ptr<Microphone> microphone;
  uint64_t subscription = 0;
};

MicrophoneRecording::MicrophoneRecording(int rate, double longestSeconds) : state_(std::make_shared<State>()) {
  state_->tape = std::make_shared<Tape>(rate, longestSeconds);
  StartJob([state = state_] {
    state->microphone = Microphone::Open();
    if (!state->microphone) return;
    // The listener holds the tape, not the state: the state owns the microphone, and a circle
    // would keep the device open.
    state->subscription = state->microphone->Heard.Add([tape = state->tape](auto samples) { tape->Add(samples); });
  });
}

MicrophoneRecording::~MicrophoneRecording() {
  // The job takes over this reference, so that the state, and with it the device, is not released
  // on the caller's thread. If the opening job still runs, the state lives until both are done.
  StartJob([state = std::move(state_)] {});
}

SoundData MicrophoneRecording::Take() {
  return state_->tape->Take();
}

}  // namespace engine
