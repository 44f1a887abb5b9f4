/*
 * Tests reading and writing sounds, playing them from sources in a world, and real devices. Tone
 * makes a sine whose samples and loudness can be calculated, and Loudness measures what comes out.
 * The fixture turns the device off and listens to Sound::Played(), so running frames of the world
 * yields the mix, and Pass collects it for a stretch of time. The last test gives up that listener
 * and plays through a device that is backed by files.
 */
#include <gmock/gmock.h>
#include <sndfile.h>

#include <fstream>

#include "engine/core/World.h"
#include "engine/sound/Microphone.h"
#include "engine/sound/Sound.h"
#include "engine/sound/SoundSource.h"

using namespace engine;

namespace {

// Samples are interleaved, and the channels of a frame get the same value. A quarter of a second
// at a rate of 24000 gives 6000 frames.
SoundData Tone(float seconds, int rate = 48000, int channels = 1, float height = 0.5f) {
  SoundData sound{rate, channels, {}};
  for (int i = 0; i < static_cast<int>(seconds * rate); ++i)
    for (int channel = 0; channel < channels; ++channel)
      sound.samples.push_back(height * std::sin(6.2831853f * 440 * i / rate));
  return sound;
}

// The root mean square of one channel.
float Loudness(std::span<const float> samples, int channel = 0, int channels = 1) {
  double sum = 0;
  for (size_t i = channel; i < samples.size(); i += channels) sum += samples[i] * samples[i];
  // The sum covers samples.size() / channels values, so multiplying by channels makes this their
  // mean. The lower bound of 1 gives 0 for an empty span instead of dividing by zero.
  return static_cast<float>(std::sqrt(sum * channels / std::max<size_t>(samples.size(), 1)));
}

TEST(SoundData, ReadsWavMp3AndOgg) {
  SoundData tone = Tone(0.5f, 44100, 2);
  // The path has no extension and serves all three formats in turn, so Load has to tell them apart
  // by content. The process number keeps parallel runs from sharing a file.
  const std::string path = testing::TempDir() + "/sound-" + std::to_string(getpid());
  for (int format : {SF_FORMAT_WAV | SF_FORMAT_PCM_24, SF_FORMAT_OGG | SF_FORMAT_VORBIS,
                     SF_FORMAT_MPEG | SF_FORMAT_MPEG_LAYER_III}) {
    SF_INFO info{.samplerate = tone.rate, .channels = tone.channels, .format = format};
    SNDFILE* file = sf_open(path.c_str(), SFM_WRITE, &info);
    ASSERT_TRUE(file) << sf_strerror(nullptr);
    // This call counts single samples, not frames: 22050 frames of two channels are 44100.
    sf_write_float(file, tone.samples.data(), static_cast<sf_count_t>(tone.samples.size()));
    sf_close(file);

    std::string fault;
    const SoundData read = SoundData::Load(path, &fault);
    EXPECT_EQ(fault, "");
    EXPECT_EQ(read.rate, 44100);
    EXPECT_EQ(read.channels, 2);
    EXPECT_NEAR(static_cast<double>(read.Length()), 22050, 2400);  // MP3 pads with silence
    // Both channels are alike and can be measured as one. A sine of height 0.5 has a root mean
    // square of about 0.354.
    EXPECT_NEAR(Loudness(read.samples), 0.5f * std::sqrt(0.5f), 0.02f);
  }
  std::filesystem::remove(path);
}

TEST(SoundData, DamagedFilesAreNamedAndNothingMore) {
  std::vector<uint8_t> wav = Tone(0.1f).EncodeWav();
  std::string fault;
  EXPECT_TRUE(SoundData::Decode(std::span(wav).first(20), &fault).IsEmpty());
  EXPECT_NE(fault, "");
  EXPECT_TRUE(SoundData::Load("no such file", &fault).IsEmpty());
  EXPECT_NE(fault, "");
  // Cut in the middle of its samples, a file still yields what is there. With a header of 44 bytes
  // and 4800 samples of 2 bytes it has 9644 bytes; half is 4822, which leaves 4778 bytes or 2389
  // samples.
  EXPECT_EQ(SoundData::Decode(std::span(wav).first(wav.size() / 2)).Length(), (wav.size() / 2 - 44) / 2);
  std::fill(wav.begin() + 40, wav.begin() + 44, 0xff);  // claims to be far longer than it is
  EXPECT_LE(SoundData::Decode(wav).Length(), 4800u);
}

class SoundTest : public testing::Test {
 protected:
  void SetUp() override {
    Sound::UseDevice(false);
    // The handler captures this and Played() outlives the fixture, so TearDown has to remove it.
    listener =
        Sound::Played().Add([this](std::span<const float> mix) { heard.insert(heard.end(), mix.begin(), mix.end()); });
  }
  void TearDown() override { Sound::Played().Remove(listener); }

  SoundSource* MakeSource(const SoundData& sound, Vec3 position = Vec3(0)) {
    SceneObject* object = world.Create("source");
    object->SetPosition(position);
    auto* source = object->Add<SoundSource>();
    source->SetClip(std::make_shared<SoundClip>(sound));
    return source;
  }
  // What is played meanwhile.
  std::vector<float> Pass(double seconds) {
    // Drops what was heard earlier, so the result covers these ten frames alone. The exchange
    // leaves heard empty for the next call.
    heard.clear();
    for (int i = 0; i < 10; ++i) world.RunFrame(seconds / 10);
    return std::exchange(heard, {});
  }
  World world;
  std::vector<float> heard;
  uint64_t listener = 0;
};

TEST_F(SoundTest, PlaysToTheEnd) {
  SoundSource* source = MakeSource(Tone(0.25f, 24000));
  source->SetInSpace(false);
  EXPECT_EQ(Loudness(Pass(0.1)), 0);
  source->Play();
  const std::vector<float> mix = Pass(0.1);
  EXPECT_TRUE(source->IsPlaying());
  // The position counts the clip's own frames: 0.1 seconds at 24000 are 2400, although the mix
  // runs at 48000.
  EXPECT_NEAR(source->Position(), 2400, 300);
  ASSERT_GT(mix.size(), 4000u);
  for (size_t i = 4; i < 2000; ++i)
    EXPECT_NEAR(mix[i], 0.5f * std::sin(6.2831853f * 440 * (i / 2) / 48000), 0.002f) << i;  // both ears alike
  // 0.15 seconds of the clip are left, so it ends within this pass and the position returns to the
  // start.
  Pass(0.2);
  EXPECT_FALSE(source->IsPlaying());
  EXPECT_EQ(source->Position(), 0);
  EXPECT_EQ(Loudness(Pass(0.1)), 0);
}

TEST_F(SoundTest, PausesLoopsAndStops) {
  SoundSource* source = MakeSource(Tone(0.1f));
  source->Play();
  Pass(0.05);
  source->Pause();
  const int position = source->Position();
  // Twice what is left of the clip, so a source that went on in spite of the pause would reach its
  // end here.
  Pass(0.1);
  EXPECT_EQ(source->Position(), position);
  EXPECT_EQ(Loudness(Pass(0.1)), 0);
  source->SetLoops(true);
  source->Play();
  // From the middle of a clip of 0.1 seconds, this passes its end three times.
  Pass(0.33);
  EXPECT_TRUE(source->IsPlaying());
  EXPECT_GT(Loudness(Pass(0.1)), 0.1f);
  source->Stop();
  EXPECT_EQ(source->Position(), 0);
  source->Play();
  source->Owner().SetActive(false);
  EXPECT_FALSE(source->IsPlaying());
  source->Play();  // while off
  EXPECT_FALSE(source->IsPlaying());
}

TEST_F(SoundTest, IsHeardFromItsPlace) {
  SoundSource* source = MakeSource(Tone(3), {-2, 0, 0});
  source->Play();
  // Gives the loudness at the left ear as x and at the right as y. The first 0.05 seconds are
  // thrown away, so a change of place or volume has time to take effect before the measurement.
  auto ears = [&] {
    Pass(0.05);
    const std::vector<float> mix = Pass(0.1);
    return Vec2(Loudness(mix, 0, 2), Loudness(mix, 1, 2));
  };
  const Vec2 left = ears();
  EXPECT_GT(left.x, left.y * 2);
  source->Owner().SetPosition({2, 0, 0});
  const Vec2 right = ears();
  EXPECT_NEAR(right.y, left.x, 0.01f);
  source->Owner().SetPosition({8, 0, 0});
  // Loudness falls with the distance: 8 is four times as far as 2, so a quarter is left. Half the
  // volume then makes it an eighth.
  EXPECT_NEAR(ears().y, right.y / 4, 0.01f);
  source->SetVolume(0.5f);
  EXPECT_NEAR(ears().y, right.y / 8, 0.01f);
}

// The same through the system's sound library, which here has files for devices.
TEST_F(SoundTest, DevicesPlayAndHear) {
  const std::string folder = testing::TempDir() + "/devices-" + std::to_string(getpid());
  std::filesystem::create_directory(folder);
  const SoundData voice = Tone(0.5f);
  // The stream is a temporary, so the file is closed and complete before a device opens it.
  std::ofstream(folder + "/in").write(reinterpret_cast<const char*>(voice.samples.data()), voice.samples.size() * 4);
  // The library reads these variables when its audio starts, so they have to be set before the
  // first use of a microphone or device.
  setenv("SDL_AUDIODRIVER", "disk", 1);
  setenv("SDL_DISKAUDIOFILE", (folder + "/out").c_str(), 1);
  setenv("SDL_DISKAUDIOFILEIN", (folder + "/in").c_str(), 1);

  EXPECT_FALSE(Microphone::Names().empty());
  auto microphone = Microphone::Open();
  ASSERT_TRUE(microphone);
  EXPECT_EQ(Microphone::Open(), microphone);
  std::mutex mutex;
  std::vector<float> spoken;
  microphone->Heard.Add([&](std::span<const float> samples) {
    std::lock_guard lock(mutex);
    spoken.insert(spoken.end(), samples.begin(), samples.end());
  });

  // The fixture's handler fills heard without a lock, unlike the microphone's handler above.
  // TearDown removes the same listener once more.
  Sound::Played().Remove(listener);
  Sound::UseDevice(true);
  SoundSource* source = MakeSource(Tone(0.1f));
  world.RunFrame(0);  // no time passes for the frames: only a device can play it
  source->Play();
  const Stopwatch watch;
  // Waits in real time, and the limit of ten seconds turns a device that never plays into a
  // failure instead of a hang.
  while (source->IsPlaying() && watch.Seconds() < 10) {
    world.RunFrame(0);
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
  }
  EXPECT_FALSE(source->IsPlaying());
  Sound::UseDevice(false);
  // The handler refers to mutex and spoken, which are declared later than microphone and so are
  // destroyed before it. Letting go here also comes before spoken is read without the lock.
  microphone = nullptr;
  // 0.1 seconds are 4800 frames of two floats, or 38400 bytes.
  EXPECT_GE(std::filesystem::file_size(folder + "/out"), 4800 * 2 * sizeof(float));
  EXPECT_GT(Loudness(spoken), 0.1f);
  std::filesystem::remove_all(folder);
}

}  // namespace
