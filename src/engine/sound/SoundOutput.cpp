/*
 * Draws the mix through a single callback, fill_, which is handed to the device or, without one,
 * called by MixSilently. Update moves from no device to a pending opening_ to an open device_, and
 * back when that is lost. Close must run before fill_ goes away, since the job and the device were
 * given its address.
 */
#include "engine/sound/SoundOutput.h"

#include "engine/core/Log.h"
#include "engine/sound/Sound.h"

namespace engine {
namespace {

constexpr double kSecondsBetweenTries = 3;
constexpr size_t kBlock = 512;

}  // namespace

void SoundOutput::Use(bool on) {
  isUsed_ = on;
  hasTried_ = false;
  if (!on) Close();
}

void SoundOutput::Update(double seconds) {
  bool isFirstTry = isUsed_ && !hasTried_;
  if (isFirstTry || (isUsed_ && !device_ && !opening_ && sinceTry_.Seconds() > kSecondsBetweenTries)) Open();
  if (opening_ && opening_->IsComplete()) {
    device_ = opening_->Result();
    opening_.reset();
  }
  if (device_ && AudioDevices::IsLost(device_)) {
    Log::Warning("[Sound] The sound device is gone");
    Close();
    Open();
  }
  // What begins meanwhile is heard whole, unless the sound server hangs.
  bool isAboutToOpen = opening_ && sinceTry_.Seconds() < 1;
  if (!device_ && !isAboutToOpen) MixSilently(seconds);
}

// On a worker: the system's sound server may take its time.
void SoundOutput::Open() {
  hasTried_ = true;
  sinceTry_.Restart();
  auto open = [fill = &fill_]() -> uint32_t {
    if (AudioDevices::Names(AudioDevices::Kind::Speaker).empty()) return 0;
    return AudioDevices::Open(AudioDevices::Kind::Speaker, {}, 2, fill);
  };
  opening_ = StartJob(std::move(open));
}

void SoundOutput::Close() {
  // A device that is still being opened has to be collected first, or it would stay open with
  // nobody holding its number.
  if (opening_) device_ = opening_->Result();
  opening_.reset();
  AudioDevices::Close(std::exchange(device_, 0));
}

void SoundOutput::MixSilently(double seconds) {
  // Owes at most one second, so that a long frame doesn't cause a burst of mixing.
  owed_ = std::min(owed_ + seconds * Sound::kRate, double{Sound::kRate});
  dropped_.resize(kBlock * 2);
  // The rest waits for the next frame: of 1,300 samples owed, two blocks are mixed and 276 stay.
  for (; owed_ >= kBlock; owed_ -= kBlock) fill_(dropped_);
}

}  // namespace engine
