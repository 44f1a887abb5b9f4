#include "engine/sound/Microphone.h"

namespace engine {

std::vector<std::string> Microphone::Names() {
  return AudioDevices::Names(AudioDevices::Kind::Microphone);
}

std::shared_ptr<Microphone> Microphone::Open(const std::string& name) {
  static std::map<std::string, std::weak_ptr<Microphone>> open;
  static std::mutex mutex;
  std::lock_guard lock(mutex);
  std::shared_ptr<Microphone> microphone = open[name].lock();
  if (microphone && !microphone->IsLost()) return microphone;
  microphone.reset(new Microphone());
  microphone->device_ = AudioDevices::Open(AudioDevices::Kind::Microphone, name, 1, &microphone->hear_);
  if (!microphone->device_) return nullptr;
  open[name] = microphone;
  return microphone;
}

Microphone::~Microphone() {
  AudioDevices::Close(device_);
}

}  // namespace engine
