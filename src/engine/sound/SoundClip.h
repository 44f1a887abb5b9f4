#pragma once

#include <memory>

#include "engine/core/Object.h"
#include "engine/sound/SoundData.h"

namespace engine {

// A sound that any number of sources play.
class SoundClip : public Object {
 public:
  explicit SoundClip(SoundData data) : data_(std::make_shared<SoundData>(std::move(data))) {}

  const SoundData& Data() const { return *data_; }
  const std::shared_ptr<const SoundData>& SharedData() const { return data_; }  // for other threads
  int Length() const { return static_cast<int>(data_->Length()); }              // in samples of one channel
  float Seconds() const { return data_->rate > 0 ? static_cast<float>(Length()) / data_->rate : 0; }

 private:
  std::shared_ptr<const SoundData> data_;
};

}  // namespace engine
