/*
 * Cleans microphone blocks of 10 ms in stages. AddPlayed queues playback as mono; Clean takes
 * whole blocks of it as the reference for both a Speex filter and WebRTC's suppressor. A second
 * processor without a reference runs alongside, and the output fades between the two. mutex_
 * guards just played_; the rest belongs to the thread that calls Clean, where filters, energies
 * and bypassShare_ carry over from block to block.
 */
#include "engine/voice/EchoCanceller.h"

#include <speex/speex_echo.h>

#include <numeric>

#define WEBRTC_POSIX
#define WEBRTC_AUDIO_PROCESSING_ONLY_BUILD
#include <webrtc/modules/audio_processing/include/audio_processing.h>

namespace engine {
namespace {

constexpr size_t kMostPlayed = Sound::kRate / 2;
constexpr int kDeviceDelayMilliseconds = 20;  // a first guess: the canceller finds the real delay
constexpr int kLongestEcho = Sound::kRate / 5;
constexpr int kMostReferenceBlocks = 5;  // a longer queue would bring the reference after its echo
constexpr float kFullScale = 32767;
const webrtc::StreamConfig kMono(Sound::kRate, 1);

int16_t ToInteger(float sample) {
  return static_cast<int16_t>(sample * kFullScale);
}

float Energy(std::span<const float> block) {
  return std::inner_product(block.begin(), block.end(), block.begin(), 0.f);
}

std::unique_ptr<webrtc::AudioProcessing> MakeProcessing() {
  webrtc::Config config;
  config.Set(new webrtc::DelayAgnostic(true));
  std::unique_ptr<webrtc::AudioProcessing> processing(webrtc::AudioProcessing::Create(config));
  processing->high_pass_filter()->Enable(true);
  processing->echo_cancellation()->set_suppression_level(webrtc::EchoCancellation::kLowSuppression);
  processing->echo_cancellation()->Enable(true);
  processing->noise_suppression()->set_level(webrtc::NoiseSuppression::kLow);
  processing->noise_suppression()->Enable(true);
  processing->voice_detection()->set_likelihood(webrtc::VoiceDetection::kLowLikelihood);
  processing->voice_detection()->Enable(true);
  return processing;
}

void Process(webrtc::AudioProcessing& processing, float* block) {
  // WebRTC wants the delay set anew before each block while echo cancellation is on.
  processing.set_stream_delay_ms(kDeviceDelayMilliseconds);
  processing.ProcessStream(&block, kMono, kMono, &block);
}

}  // namespace

EchoCanceller::EchoCanceller()
    : filter_(speex_echo_state_init(kBlock, kLongestEcho), speex_echo_state_destroy),
      processing_(MakeProcessing()),
      bypass_(MakeProcessing()) {
  // Speex assumes 8000 Hz unless told; the call takes a pointer, hence the variable.
  int rate = Sound::kRate;
  speex_echo_ctl(filter_.get(), SPEEX_ECHO_SET_SAMPLING_RATE, &rate);
}

EchoCanceller::~EchoCanceller() = default;

void EchoCanceller::AddPlayed(std::span<const float> stereo) {
  const std::lock_guard lock(mutex_);
  if (played_.size() > kMostPlayed) played_.clear();  // no microphone is running
  for (size_t i = 0; i + 1 < stereo.size(); i += 2) played_.push_back((stereo[i] + stereo[i + 1]) / 2);
}

void EchoCanceller::AnalysePlayed() {
  std::unique_lock lock(mutex_);
  // Leaves a block that is not yet full for the next call: of 2.3 blocks waiting, two are taken.
  const auto end = played_.end() - std::ssize(played_) % kBlock;
  std::vector<float> blocks(played_.begin(), end);
  played_.erase(played_.begin(), end);
  // Unlocked before the analysis, so that AddPlayed isn't held up by it.
  lock.unlock();
  std::ranges::transform(blocks, std::back_inserter(reference_), ToInteger);
  for (size_t at = 0; at < blocks.size(); at += kBlock) {
    float* channel = &blocks[at];
    processing_->ProcessReverseStream(&channel, kMono, kMono, &channel);
  }
}

void EchoCanceller::SubtractEcho(std::span<float, kBlock> block) {
  // Drops all but the newest block, so six waiting blocks become one.
  if (reference_.size() > kMostReferenceBlocks * kBlock)
    reference_.erase(reference_.begin(), reference_.end() - kBlock);
  // With nothing played the filter gets silence as its reference.
  if (reference_.empty()) reference_.resize(kBlock);
  std::array<int16_t, kBlock> heard, cleaned;
  std::ranges::transform(block, heard.begin(), ToInteger);
  speex_echo_cancellation(filter_.get(), heard.data(), reference_.data(), cleaned.data());
  std::ranges::transform(cleaned, block.begin(), [](int16_t sample) { return sample / kFullScale; });
  reference_.erase(reference_.begin(), reference_.begin() + kBlock);
}

// Echo alone leaves the suppressor far weaker than it came; the user's voice doesn't.
bool EchoCanceller::ShouldBypass(float heard, float filtered, float suppressed, float unsuppressed) {
  // The energy of a block at a constant level of 0.01, as Energy adds up squares.
  constexpr float kQuietestVoice = kBlock * 0.01f * 0.01f;
  constexpr float kLeastKeptOfVoice = 0.3f, kMostLeftByFilter = 0.05f, kMemory = 0.99f;
  constexpr int kHangoverBlocks = 30;
  if (suppressed > kQuietestVoice && suppressed > kLeastKeptOfVoice * unsuppressed) {
    ownVoiceBlocks_ = kHangoverBlocks;
  } else if (ownVoiceBlocks_ > 0) {
    // While the voice may linger, the echo sums stay as they are, so it can't spoil them.
    --ownVoiceBlocks_;
  } else if (heard > kQuietestVoice) {
    echoHeard_ = kMemory * echoHeard_ + heard;
    echoFiltered_ = kMemory * echoFiltered_ + filtered;
  }
  // The filter must leave less than 5% of the echo: 0.04 of 1 will do, 0.06 won't. Before any echo
  // was heard both sums are 0, so nothing is bypassed.
  return ownVoiceBlocks_ > 0 && echoFiltered_ < kMostLeftByFilter * echoHeard_;
}

bool EchoCanceller::Clean(std::span<float, kBlock> block) {
  AnalysePlayed();
  const float heard = Energy(block);
  SubtractEcho(block);
  const float filtered = Energy(block);
  std::array<float, kBlock> unsuppressed;
  std::ranges::copy(block, unsuppressed.begin());
  Process(*processing_, block.data());
  // Runs on every block, even when unheard, to keep its state in step and to give ShouldBypass its
  // comparison.
  Process(*bypass_, unsuppressed.data());

  const float share = ShouldBypass(heard, filtered, Energy(block), Energy(unsuppressed)) ? 1 : 0;
  // Ramps from the last share to the new one, so a switch doesn't click; from 0 to 1 the middle
  // sample gets half of each.
  for (size_t i = 0; i < block.size(); ++i)
    block[i] = std::lerp(block[i], unsuppressed[i], std::lerp(bypassShare_, share, static_cast<float>(i) / kBlock));
  bypassShare_ = share;
  return processing_->voice_detection()->stream_has_voice();
}

}  // namespace engine
