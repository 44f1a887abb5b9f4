/*
 * Adds up all playing voices into one block of interleaved stereo. Start puts a voice on the list;
 * each Mix lets MixVoice or MixStream add its part and drops the voices that report being done.
 * The voices carry position and gain from block to block, under the mixer's lock. The clamped sum
 * then goes to the listeners of Played.
 */
#include "engine/sound/SoundMixer.h"

#include "engine/sound/Sound.h"

namespace engine {
namespace {

using Voice = SoundMixer::Voice;

// A smooth curve through the neighbouring samples.
float SampleAt(const Voice& voice, double position, int channel) {
  const SoundData& sound = *voice.sound;
  auto length = static_cast<int64_t>(sound.Length());
  auto whole = static_cast<int64_t>(position);
  auto at = [&](int64_t index) {
    // The curve reaches one sample back and two ahead. In a loop of 100, index -1 is 99 and 101 is
    // 1; otherwise the end samples are repeated.
    index = voice.loops ? (index + length) % length : std::clamp<int64_t>(index, 0, length - 1);
    return sound.samples[index * sound.channels + channel];
  };
  auto part = static_cast<float>(position - static_cast<double>(whole));
  float a = at(whole - 1), b = at(whole), c = at(whole + 1), d = at(whole + 2);
  // A Catmull-Rom cubic: it passes through b at part 0 and c at part 1. For 0, 0, 1, 1 the middle
  // gives 0.5.
  float slope = (c - a) * 0.5f;
  float bend = a - 2.5f * b + 2 * c - 0.5f * d;
  float twist = 0.5f * (d - a) + 1.5f * (b - c);
  return ((twist * part + bend) * part + slope) * part + b;
}

// The gain is interpolated over the block, so that changes and stops don't click. Gives false when nothing is left to
// play.
bool MixVoice(Voice& voice, std::span<float> stereo) {
  size_t count = stereo.size() / 2;
  auto length = static_cast<double>(voice.sound->Length());
  // In source samples for each output sample: a sound at 24000 advances by 0.5.
  double step = static_cast<double>(voice.sound->rate) / Sound::kRate;
  double position = voice.plays ? voice.position : voice.heardUpTo;  // a stopped one fades from where it was
  float wanted[2], change[2];
  for (int ear = 0; ear < 2; ++ear) {
    wanted[ear] = voice.plays ? voice.loudness[ear] : 0;
    // Before the first block there is nothing to fade from, so the sound starts at its full
    // loudness and keeps its attack.
    if (voice.heard[ear] < 0) voice.heard[ear] = wanted[ear];
    change[ear] = (wanted[ear] - voice.heard[ear]) / static_cast<float>(count);
  }
  int channels = voice.sound->channels;
  for (size_t i = 0; i < count; ++i, position += step) {
    if (position >= length) {
      if (!voice.loops) break;
      // fmod also copes with a step longer than the whole loop.
      position = std::fmod(position, length);
    }
    float ears[2] = {0, 0};
    if (voice.isStereo) {
      // A mono sound gives both ears channel 0; channels after the second are not heard.
      for (int ear = 0; ear < 2; ++ear) ears[ear] = SampleAt(voice, position, std::min(ear, channels - 1));
    } else {
      for (int channel = 0; channel < channels; ++channel) ears[0] += SampleAt(voice, position, channel);
      ears[0] = ears[1] = ears[0] / static_cast<float>(channels);
    }
    for (int ear = 0; ear < 2; ++ear)
      stereo[i * 2 + ear] += ears[ear] * (voice.heard[ear] + change[ear] * static_cast<float>(i));
  }
  std::copy(wanted, wanted + 2, voice.heard);
  // A stopped voice has faded to 0 in this block and can go. Its `position` is left as it was set,
  // for the next start.
  if (!voice.plays) return false;
  voice.position = voice.heardUpTo = position;
  if (position < length || voice.loops) return true;
  // Played to its end: rewound, so that another Start begins at the front.
  voice.position = 0;
  return voice.plays = false;
}

// A stream that runs dry is silent and plays on.
bool MixStream(Voice& voice, std::span<float> stereo, std::vector<float>& block) {
  if (!voice.plays) return false;
  block.resize(stereo.size());
  voice.stream->Read(block);
  size_t count = stereo.size() / 2;
  for (int ear = 0; ear < 2; ++ear) {
    // Unlike a clip, a new stream fades in from silence over its first block.
    float from = std::max(voice.heard[ear], 0.f);
    float change = (voice.loudness[ear] - from) / static_cast<float>(count);
    for (size_t i = 0; i < count; ++i) {
      float sample = voice.isStereo ? block[i * 2 + ear] : (block[i * 2] + block[i * 2 + 1]) / 2;
      stereo[i * 2 + ear] += sample * (from + change * static_cast<float>(i));
    }
    voice.heard[ear] = voice.loudness[ear];
  }
  return true;
}

}  // namespace

void SoundMixer::Start(const std::shared_ptr<Voice>& voice) {
  voice->plays = true;
  // A voice that is still listed keeps its `heard`, so a restart goes on from the present gain.
  // Listing it twice would mix it twice.
  if (std::find(voices_.begin(), voices_.end(), voice) != voices_.end()) return;
  voice->heard[0] = voice->heard[1] = -1;
  voices_.push_back(voice);
}

void SoundMixer::Mix(std::span<float> stereo) {
  std::fill(stereo.begin(), stereo.end(), 0.f);
  auto mixUntilDone = [&](const std::shared_ptr<Voice>& voice) {
    return !(voice->stream ? MixStream(*voice, stereo, streamed_) : MixVoice(*voice, stereo));
  };
  // The predicate does the mixing: erase_if calls it exactly once for each voice. Played is raised
  // after the lock is released, so its listeners may use Locked.
  Locked([&] { std::erase_if(voices_, mixUntilDone); });
  for (float& sample : stereo) sample = std::clamp(sample, -1.f, 1.f);
  Played(stereo);
}

}  // namespace engine
