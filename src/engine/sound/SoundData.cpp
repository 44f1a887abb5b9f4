/*
 * Reads and writes sound files through libsndfile, with the file's bytes in memory. Load reads a
 * file and leaves the rest to Decode, which opens a MemoryFile over the bytes and collects floats
 * in ReadAll. EncodeWav uses the same callbacks in the other direction, and TrimSilence works on
 * the samples alone. Faults are returned as text instead of thrown.
 */
#include "engine/sound/SoundData.h"

#include <sndfile.h>

#include "engine/data/DataError.h"
#include "engine/data/File.h"

namespace engine {
namespace {

constexpr size_t kMaxSamples = 200'000'000;  // 35 minutes in stereo: no file may fill the memory
constexpr int kMaxChannels = 8;

// A file in memory for the sound library.
struct MemoryFile {
  std::span<const uint8_t> input;
  std::vector<uint8_t> output;
  bool writes = false;
  sf_count_t position = 0;

  sf_count_t Size() const { return static_cast<sf_count_t>(writes ? output.size() : input.size()); }

  static MemoryFile& From(void* file) { return *static_cast<MemoryFile*>(file); }
  static sf_count_t GetLength(void* file) { return From(file).Size(); }
  static sf_count_t Tell(void* file) { return From(file).position; }
  static sf_count_t Seek(sf_count_t offset, int from, void* file) {
    MemoryFile& self = From(file);
    sf_count_t start = from == SEEK_SET ? 0 : from == SEEK_CUR ? self.position : self.Size();
    // Kept within the file: in 100 bytes, -8 from the end gives 92, and 20 past the end gives 100.
    return self.position = std::clamp<sf_count_t>(start + offset, 0, self.Size());
  }
  static sf_count_t Read(void* bytes, sf_count_t count, void* file) {
    MemoryFile& self = From(file);
    // A short count at the end is how the library learns that nothing is left: with 10 bytes to
    // go, asking for 16 gives 10.
    count = std::clamp<sf_count_t>(self.Size() - self.position, 0, count);
    if (count > 0) std::memcpy(bytes, self.input.data() + self.position, count);
    self.position += count;
    return count;
  }
  static sf_count_t Write(const void* bytes, sf_count_t count, void* file) {
    MemoryFile& self = From(file);
    // Grows but never shrinks, as the library goes back to complete the header: 44 bytes written
    // at 0 into 1044 leave the size at 1044.
    self.output.resize(std::max<size_t>(self.output.size(), self.position + count));
    std::memcpy(self.output.data() + self.position, bytes, count);
    self.position += count;
    return count;
  }
};

SF_VIRTUAL_IO kMemoryCalls{&MemoryFile::GetLength, &MemoryFile::Seek, &MemoryFile::Read, &MemoryFile::Write,
                           &MemoryFile::Tell};

using OpenSound = std::unique_ptr<SNDFILE, int (*)(SNDFILE*)>;

SoundData ReadAll(SNDFILE* file, const SF_INFO& info, std::string& fault) {
  // Checked first, since the block's size and all later divisions by the channels or the rate rely
  // on it.
  if (info.channels < 1 || info.channels > kMaxChannels || info.samplerate < 1) {
    fault = fmt::format("{} channels at {} samples a second", info.channels, info.samplerate);
    return {};
  }
  SoundData sound{info.samplerate, info.channels, {}};
  // A multiple of the channels, which sf_read_float requires.
  std::vector<float> block(size_t{16384} * info.channels);
  // To its end, whatever length the header claims.
  while (sf_count_t count = sf_read_float(file, block.data(), static_cast<sf_count_t>(block.size()))) {
    sound.samples.insert(sound.samples.end(), block.begin(), block.begin() + count);
    // Checked after each block, so the limit is passed by one block at most before the sound is
    // given up.
    if (sound.samples.size() <= kMaxSamples) continue;
    fault = "it is too long";
    return {};
  }
  if (sound.IsEmpty()) fault = "it holds no sound";
  return sound;
}

}  // namespace

SoundData SoundData::Load(const std::filesystem::path& file, std::string* fault) {
  try {
    const std::string bytes = ReadFile(file);
    return Decode({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()}, fault);
  } catch (const DataError& error) {
    if (fault) *fault = error.what();
    return {};
  }
}

SoundData SoundData::Decode(std::span<const uint8_t> bytes, std::string* fault) {
  // Declared before `file`, so that it is still there when the sound is closed.
  MemoryFile memory{bytes, {}};
  SF_INFO info{};
  OpenSound file(sf_open_virtual(&kMemoryCalls, SFM_READ, &info, &memory), &sf_close);
  std::string problem;
  SoundData sound;
  if (file)
    sound = ReadAll(file.get(), info, problem);
  else
    problem = sf_strerror(nullptr);
  // Written on success too, which clears an old text: callers may test it for being empty.
  if (fault) *fault = problem;
  return sound;
}

std::vector<uint8_t> SoundData::EncodeWav() const {
  MemoryFile memory;
  memory.writes = true;
  SF_INFO info{};
  info.samplerate = rate;
  info.channels = channels;
  info.format = SF_FORMAT_WAV | SF_FORMAT_PCM_16;
  OpenSound file(sf_open_virtual(&kMemoryCalls, SFM_WRITE, &info, &memory), &sf_close);
  if (!file) return {};
  // Samples beyond -1 to 1 are held at the limits instead of wrapping around in 16 bits.
  sf_command(file.get(), SFC_SET_CLIPPING, nullptr, SF_TRUE);
  sf_write_float(file.get(), samples.data(), static_cast<sf_count_t>(samples.size()));
  // Closing completes the header's lengths, so it has to come before the output is taken.
  file.reset();
  return std::move(memory.output);
}

void SoundData::TrimSilence(float threshold, Ends ends) {
  const auto isLoud = [threshold](float sample) { return std::abs(sample) >= threshold; };
  // One past the last loud sample, rounded up to whole frames: in stereo, a last loud index of 4
  // gives 5, then 6. With nothing loud it is 0, and all is removed.
  const auto end = std::find_if(samples.rbegin(), samples.rend(), isLoud).base() - samples.begin();
  samples.resize((end + channels - 1) / channels * channels);
  if (ends == Ends::Last) return;
  const auto first = std::find_if(samples.begin(), samples.end(), isLoud) - samples.begin();
  // Rounded down, so that the channels stay in step: in stereo, a first loud index of 3 removes 2
  // samples.
  samples.erase(samples.begin(), samples.begin() + first / channels * channels);
}

}  // namespace engine
