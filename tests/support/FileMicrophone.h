#pragma once

#include <cmath>
#include <cstdlib>
#include <vector>

#include "engine/data/File.h"
#include "engine/sound/Sound.h"
#include "TempFolder.h"

// A tone between two silences, one channel at the engine's rate.
inline std::vector<float> ToneAfter(double silence, double length) {
  std::vector<float> samples(static_cast<size_t>(silence * engine::Sound::kRate));
  for (int i = 0; i < length * engine::Sound::kRate; ++i)
    samples.push_back(0.5f * std::sin(6.2831853f * 440 * static_cast<float>(i) / engine::Sound::kRate));
  return samples;
}

// Makes SDL play these samples as the microphone, each time it is opened, and silence after them. SDL reads its
// settings once in a process, so all tests of a program that use sound devices must choose this driver.
class FileMicrophone {
 public:
  explicit FileMicrophone(const std::vector<float>& samples) {
    engine::WriteFile(folder_ / "in", {reinterpret_cast<const char*>(samples.data()), samples.size() * sizeof(float)});
    Choose();
  }

  void Choose() const {
    setenv("SDL_AUDIODRIVER", "disk", 1);
    setenv("SDL_DISKAUDIOFILE", "/dev/null", 1);
    setenv("SDL_DISKAUDIOFILEIN", (folder_ / "in").c_str(), 1);
  }

 private:
  TempFolder folder_;
};
