/*
 * Tests the path of speech from capture to playback: echo removal, deciding what to send, and the
 * jitter buffer that smooths uneven arrival. The jitter buffer tests encode a synthetic vowel,
 * schedule its packets by arrival time in milliseconds, and let Listen play them in simulated
 * time. The capture and echo tests use recorded speech, looped to the needed length. Random
 * numbers come from generators with fixed seeds, so a run can be repeated.
 */
#include <random>

#include "engine/sound/SoundData.h"
#include "engine/voice/JitterBuffer.h"
#include "engine/voice/VoiceCapture.h"

using namespace engine;

namespace {

constexpr int kFrame = VoicePacket::kSamples, kMillisecond = Sound::kRate / 1000;
using Samples = std::vector<float>;

// The sum of squares. The starting value 0.0 makes the sum a double, since a float total would
// lose precision over many samples.
double Energy(std::span<const float> samples) {
  return std::inner_product(samples.begin(), samples.end(), samples.begin(), 0.0);
}

// A sung vowel, which has no pauses of its own. Its numbers wrap around on the way.
std::vector<VoicePacket> Vowel(int frames) {
  VoiceEncoder encoder;
  std::vector<VoicePacket> packets;
  std::array<float, kFrame> frame;
  double phase = 0;
  for (int i = 0; i < frames; ++i) {
    for (float& sample : frame) {
      // The phase carries on from frame to frame, so the tone has no clicks at packet borders
      // while its pitch sways between 120 and 160 Hz.
      phase += 6.2831853 * (140 + 20 * std::sin(i * 0.2)) / Sound::kRate;
      sample = static_cast<float>(0.2 * std::sin(phase) + 0.15 * std::sin(3 * phase) + 0.1 * std::sin(5 * phase));
    }
    packets.push_back(encoder.Encode(frame));
    // 65000 + 536 is 65536, so packet 536 gets number 0. Only runs longer than that cross the
    // wrap.
    packets.back().sequence = static_cast<uint16_t>(65000 + i);
  }
  packets.back().endsTalkSpurt = true;
  return packets;
}

struct Heard {
  int longestGap = 0, end = 0;  // milliseconds
};

// Plays in blocks of 10 ms what arrives at the given milliseconds.
Heard Listen(JitterBuffer& buffer, std::multimap<int, VoicePacket> arrivals) {
  Heard heard;
  // Plays on for a second after the last arrival, so that what is still buffered can come out.
  // There must be at least one arrival.
  const int end = arrivals.rbegin()->first + 1000;
  for (int now = 0; now < end; now += 10) {
    while (!arrivals.empty() && arrivals.begin()->first <= now) buffer.Add(arrivals.extract(arrivals.begin()).mapped());
    Samples block(10 * kMillisecond);
    buffer.MixInto(block);
    // Blocks with a root mean square below 0.02 count as silence. The vowel itself lies near 0.19.
    if (std::sqrt(Energy(block) / static_cast<double>(block.size())) < 0.02) continue;
    // Silence before the first sound is delay, not a gap, so it is left out. Adjoining audible
    // blocks give a gap of 0.
    if (heard.end > 0) heard.longestGap = std::max(heard.longestGap, now - heard.end);
    heard.end = now + 10;
  }
  return heard;
}

TEST(JitterBuffer, KeepsSpeechWholeAndPromptOnBadNetworks) {
  struct Network {
    const char* name;
    double loss;
    int jitter, stall, longestGap, delayAtEnd;  // milliseconds
  };
  const std::vector<VoicePacket> packets = Vowel(1500);
  for (const Network& network :
       {Network{"perfect", 0, 0, 0, 0, 60}, Network{"lossy", 0.1, 15, 0, 60, 120},
        Network{"reordering", 0, 90, 0, 60, 220}, Network{"stalling once", 0, 0, 400, 400, 60}}) {
    // Started afresh for each network, so that one case's draws don't depend on the cases before
    // it.
    std::mt19937 dice(1);
    std::multimap<int, VoicePacket> arrivals;
    for (int i = 0; i < std::ssize(packets); ++i) {
      // Packets are 20 ms apart, so a jitter of 90 lets later ones overtake earlier ones. A packet
      // due between 5000 and 5400 in the stalling case waits until 5400 and arrives in one burst
      // with the others.
      const int time = i * 20 + static_cast<int>(dice() % (network.jitter + 1));
      if (dice() % 1000 >= network.loss * 1000)
        arrivals.emplace(time < 5000 ? time : std::max(time, 5000 + network.stall), packets[i]);
    }
    JitterBuffer buffer;
    const Heard heard = Listen(buffer, arrivals);
    EXPECT_LE(heard.longestGap, network.longestGap) << network.name;
    // 1500 packets of 20 ms are 30000 ms of speech, so the difference is the delay left at the
    // end. After the 400 ms stall it must be back within 60.
    EXPECT_THAT(heard.end - 30000, testing::AllOf(testing::Ge(0), testing::Le(network.delayAtEnd))) << network.name;
  }
}

TEST(JitterBuffer, TellsOfLossItCannotRepair) {
  std::multimap<int, VoicePacket> arrivals;
  for (int i = 0; const VoicePacket& packet : Vowel(100))
    if (++i <= 50 || i > 54) arrivals.emplace(i * 20, packet);
  JitterBuffer buffer;
  Listen(buffer, arrivals);
  // Packets 51 to 54 never arrive, four frames in a row. The buffer may bridge part of the loss,
  // but at least three frames must be reported, in samples.
  EXPECT_THAT(buffer.LongestLoss(), testing::AllOf(testing::Ge(3 * kFrame), testing::Le(4 * kFrame)));
}

TEST(JitterBuffer, SpeechGoesOnAmongDamagedPackets) {
  std::mt19937 dice(1);
  std::multimap<int, VoicePacket> arrivals;
  for (int i = 0; const VoicePacket& packet : Vowel(500)) {
    Bytes bytes = packet.Write();
    // Damages one packet in five: up to eight bytes are overwritten, then the length becomes
    // anything from 0 to just under double. Those that Read still accepts go on to the buffer.
    if (++i % 5 == 3) {
      for (int hits = 0; hits < 8; ++hits) bytes[dice() % bytes.size()] = static_cast<uint8_t>(dice());
      bytes.resize(dice() % (2 * bytes.size()));
    }
    if (const auto read = VoicePacket::Read(bytes)) arrivals.emplace(i * 20, *read);
  }
  JitterBuffer buffer;
  const Heard heard = Listen(buffer, arrivals);
  EXPECT_LE(heard.longestGap, 60);
  EXPECT_GE(heard.end, 10000);
}

Samples Speech(const std::string& name, int seconds) {
  const Samples once = SoundData::Load(SOURCE_FOLDER "/assets/tours/sounds/" + name + ".ogg").samples;
  Samples samples(seconds * Sound::kRate);
  // Repeats the recording from its start until the wanted length is filled, a little quieter than
  // it was recorded.
  for (size_t i = 0; i < samples.size(); ++i) samples[i] = 0.7f * once.at(i % once.size());
  return samples;
}

TEST(VoiceCapture, SendsSpeechButNeitherSilenceNorAnythingWhileMuted) {
  VoiceCapture capture;
  const Samples speech = Speech("question", 3), silence(Sound::kRate);
  capture.SetSending(true);
  capture.AddHeard(silence);
  EXPECT_TRUE(capture.TakePackets().empty());
  capture.AddHeard(speech);
  EXPECT_TRUE(capture.State().isSpeaking);
  // The pause after the speech is what closes the talk spurt, so the last packet carries the end
  // mark.
  capture.AddHeard(silence);
  const std::vector<VoicePacket> packets = capture.TakePackets();
  ASSERT_FALSE(packets.empty());
  EXPECT_TRUE(packets.back().endsTalkSpurt);
  EXPECT_FALSE(capture.State().isSpeaking);

  capture.AddHeard(speech);
  // Muting also discards the packets of the speech just heard, which nobody has taken yet.
  capture.SetSending(false);
  capture.AddHeard(speech);
  capture.SetSending(true);
  EXPECT_TRUE(capture.TakePackets().empty());
}

// The energy that leaves the canceller in the last ten of twenty seconds. `own` begins after the first ten.
double Cleaned(const Samples& played, float echo, const Samples& own) {
  // The echo reaches the microphone 60 ms after it was played.
  constexpr size_t kEchoDelay = 60 * kMillisecond;
  EchoCanceller canceller;
  std::minstd_rand noise;
  double energy = 0;
  // Needs a played length that is a multiple of kBlock and at most twice that of own, or the
  // indices below run past the ends.
  for (size_t at = 0; at < played.size(); at += EchoCanceller::kBlock) {
    std::array<float, EchoCanceller::kBlock> block;
    Samples stereo;
    for (size_t i = at; float& sample : block) {
      stereo.insert(stereo.end(), 2, played[i]);
      sample = (i >= kEchoDelay ? echo * played[i - kEchoDelay] : 0) + (i >= own.size() ? own[i - own.size()] : 0) +
               static_cast<float>(noise() % 200) * 1e-6f;
      ++i;
    }
    // The canceller must know what was played before it cleans the microphone block of the same
    // moment.
    canceller.AddPlayed(stereo);
    canceller.Clean(block);
    // The first half is left out, as it gives the canceller time to learn the echo.
    if (at >= own.size()) energy += Energy(block);
  }
  return energy;
}

TEST(EchoCanceller, RemovesTheEchoAndKeepsOnesOwnVoiceWhileBothTalk) {
  const Samples other = Speech("question", 20), own = Speech("answer", 10), nobody(own.size());
  constexpr float kEcho = 0.3f;
  const double alone = Cleaned(Samples(other.size()), 0, own);
  // The echo's energy before cleaning is 0.3 squared times that of the played speech, halved
  // because Cleaned counts only the second half. The square root turns the ratio of energies into
  // one of amplitudes.
  const double echo = std::sqrt(Cleaned(other, kEcho, nobody) / (kEcho * kEcho * Energy(other) / 2));
  const double withSpeakers = std::sqrt(Cleaned(other, kEcho, own) / alone);
  // With headphones the other voice is played but none of it reaches the microphone, so one's own
  // voice must come through almost whole.
  const double withHeadphones = std::sqrt(Cleaned(other, 0, own) / alone);
  fmt::print("amplitude left: echo {:.3f}, own voice {:.2f} with speakers, {:.2f} with headphones\n", echo,
             withSpeakers, withHeadphones);
  EXPECT_LT(echo, 0.05);
  EXPECT_GT(withSpeakers, 0.75);  // the suppressor alone leaves a third
  EXPECT_GT(withHeadphones, 0.9);
}

}  // namespace
