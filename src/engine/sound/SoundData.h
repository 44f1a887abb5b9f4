#pragma once

#include <cstdint>
#include <filesystem>
#include <span>
#include <string>
#include <vector>

namespace engine {

// Recorded sound in memory. Any thread.
struct SoundData {
  int rate = 0;  // samples a second for each channel
  int channels = 1;
  std::vector<float> samples;  // -1 to 1, the channels interleaved

  // WAV, MP3, Ogg and what else the sound library reads. Empty when it can't be read; `fault` then says why.
  static SoundData Load(const std::filesystem::path& file, std::string* fault = nullptr);
  static SoundData Decode(std::span<const uint8_t> bytes, std::string* fault = nullptr);
  std::vector<uint8_t> EncodeWav() const;  // 16 bits a sample

  enum class Ends { Both, Last };
  // Removes the samples below `threshold` in magnitude before the first louder one, or only after the last.
  void TrimSilence(float threshold, Ends ends);

  size_t Length() const { return samples.size() / channels; }  // in samples of one channel
  bool IsEmpty() const { return samples.empty(); }
};

}  // namespace engine
