/*
 * Wraps SDL's audio devices for playing and recording. Open starts a device whose thread then
 * calls the given block with float samples until Close. The functions that list, query, open or
 * close devices share one lock, and those that need the audio system start it on first use.
 */
#include "engine/sound/AudioDevices.h"

#include <SDL2/SDL.h>

#include "engine/core/Log.h"
#include "engine/sound/Sound.h"

namespace engine {
namespace {

std::mutex mutex;  // devices can't be opened and closed on several threads at once

bool Start() {
  // Tried once for the whole run: a failure is logged a single time, and later calls get the same
  // answer.
  static const bool isStarted = [] {
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) return true;
    Log::Warning("[Sound] No sound system: {}", SDL_GetError());
    return false;
  }();
  return isStarted;
}

// SDL counts in bytes: 512 samples of one channel come as 2048 bytes and are handed on as 512
// floats, in place.
void HandOver(void* block, uint8_t* bytes, int size) {
  (*static_cast<const AudioDevices::Block*>(block))({reinterpret_cast<float*>(bytes), size / sizeof(float)});
}

}  // namespace

std::vector<std::string> AudioDevices::Names(Kind kind) {
  std::lock_guard lock(mutex);
  std::vector<std::string> names;
  if (!Start()) return names;
  int isMicrophone = kind == Kind::Microphone;
  for (int i = 0; i < SDL_GetNumAudioDevices(isMicrophone); ++i)
    if (const char* name = SDL_GetAudioDeviceName(i, isMicrophone)) names.emplace_back(name);
  return names;
}

int AudioDevices::DefaultRate(Kind kind) {
  std::lock_guard lock(mutex);
  SDL_AudioSpec spec{};
  return Start() && SDL_GetDefaultAudioInfo(nullptr, &spec, kind == Kind::Microphone) == 0 ? spec.freq : 0;
}

uint32_t AudioDevices::Open(Kind kind, const std::string& name, int channels, const Block* block) {
  std::lock_guard lock(mutex);
  if (!Start()) return 0;
  SDL_AudioSpec wanted{};
  wanted.freq = Sound::kRate;
  wanted.format = AUDIO_F32SYS;
  wanted.channels = static_cast<uint8_t>(channels);
  wanted.samples = 512;  // 11 ms: clicks are heard with the press
  wanted.callback = HandOver;
  wanted.userdata = const_cast<Block*>(block);
  const char* wantedName = name.empty() ? nullptr : name.c_str();
  // Allowing no changes (the last 0) makes SDL convert, so the block gets Sound::kRate floats
  // whatever the hardware runs at. SDL opens devices paused; a successful one is started below.
  SDL_AudioDeviceID device = SDL_OpenAudioDevice(wantedName, kind == Kind::Microphone, &wanted, nullptr, 0);
  if (device == 0)
    Log::Warning("[Sound] The device \"{}\" can't be opened: {}", name.empty() ? "default" : name, SDL_GetError());
  else
    SDL_PauseAudioDevice(device, 0);
  return device;
}

bool AudioDevices::IsLost(uint32_t device) {
  return SDL_GetAudioDeviceStatus(device) == SDL_AUDIO_STOPPED;
}

void AudioDevices::Close(uint32_t device) {
  // SDL waits here for the device's thread to end, so a block must not close its own device.
  std::lock_guard lock(mutex);
  if (device) SDL_CloseAudioDevice(device);
}

}  // namespace engine
