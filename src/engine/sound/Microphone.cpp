/*
 * Shares open microphones by name and passes their samples to the listeners of Heard. Open hands
 * out the living microphone of a name or opens a new one; the destructor closes the device.
 * Simulated samples, shared by all microphones, replace the real ones in Hear.
 */
#include "engine/sound/Microphone.h"

#include <thread>

#include "engine/core/Clock.h"

namespace engine {
namespace {

std::mutex simulationMutex;
std::vector<float> simulated;
std::atomic<int> devicesOpen = 0;

// Some drivers open a device only once, whatever it is called, and another worker may be about to close it.
uint32_t OpenDevice(const std::string& name, const AudioDevices::Block* block) {
  constexpr double kSecondsForClosing = 5;
  // Counted before the first try, so that a close during that try already shows as a change and
  // ends the wait at once.
  const int others = devicesOpen;
  uint32_t device = AudioDevices::Open(AudioDevices::Kind::Microphone, name, 1, block);
  if (!device && others > 0) {
    for (const Stopwatch waited; devicesOpen == others && waited.Seconds() < kSecondsForClosing;)
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
    device = AudioDevices::Open(AudioDevices::Kind::Microphone, name, 1, block);
  }
  if (device) ++devicesOpen;
  return device;
}

}  // namespace

std::vector<std::string> Microphone::Names() {
  return AudioDevices::Names(AudioDevices::Kind::Microphone);
}

std::shared_ptr<Microphone> Microphone::Open(const std::string& name) {
  // Weak, so that the map itself keeps no device open. A lost microphone is replaced here, while
  // its other holders keep the old one.
  static std::map<std::string, std::weak_ptr<Microphone>> open;
  static std::mutex mutex;
  std::lock_guard lock(mutex);
  std::shared_ptr<Microphone> microphone = open[name].lock();
  if (microphone && !microphone->IsLost()) return microphone;
  microphone.reset(new Microphone());
  microphone->device_ = OpenDevice(name, &microphone->hear_);
  if (!microphone->device_) return nullptr;
  open[name] = microphone;
  return microphone;
}

void Microphone::Simulate(std::vector<float> samples) {
  std::lock_guard lock(simulationMutex);
  simulated = std::move(samples);
}

void Microphone::Hear(std::span<float> samples) {
  // The count runs on across blocks, so the loop has no seams: with 3 simulated samples, the fifth
  // heard is number 4 % 3 = 1. The lock is released before Heard is raised.
  if (std::lock_guard lock(simulationMutex); !simulated.empty())
    for (float& sample : samples) sample = simulated[samplesSimulated_++ % simulated.size()];
  Heard(samples);
}

Microphone::~Microphone() {
  // Closed before it is counted down: OpenDevice takes a lower count as the sign that it can try
  // again.
  AudioDevices::Close(device_);
  if (device_) --devicesOpen;
}

}  // namespace engine
