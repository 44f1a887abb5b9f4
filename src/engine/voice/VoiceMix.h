#pragma once

#include <atomic>
#include <map>
#include <mutex>
#include <vector>

#include "engine/net/Transport.h"
#include "engine/sound/SoundStream.h"
#include "engine/voice/JitterBuffer.h"

namespace engine {

// The voices of all others as one stream. Packets are decoded as the sound thread reads it.
class VoiceMix : public SoundStream {
 public:
  void Add(ClientId speaker, VoicePacket packet);  // any thread
  void Read(std::span<float> stereo) override;

  double LongestLossSeconds() const { return static_cast<double>(longestLoss_) / Sound::kRate; }  // of any speaker

 private:
  struct Speaker {
    JitterBuffer buffer;
    size_t samplesSincePacket = 0;
  };

  std::mutex inboxMutex_;
  std::vector<std::pair<ClientId, VoicePacket>> inbox_;
  std::map<ClientId, Speaker> speakers_;
  std::vector<float> mono_;
  std::atomic<int> longestLoss_ = 0;
};

}  // namespace engine
