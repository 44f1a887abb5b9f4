#pragma once

#include <functional>
#include <span>
#include <string>
#include <vector>

namespace engine {

// Sound devices of the system, on any thread. A device's number is 0 when there is none.
class AudioDevices {
 public:
  enum class Kind { Speaker, Microphone };
  using Block = std::function<void(std::span<float>)>;  // to fill or to read, on the device's own thread

  static std::vector<std::string> Names(Kind kind);
  static int DefaultRate(Kind kind);  // of the system's choice; 0 when it does not tell
  // An empty name: the system's choice. `block` stays in use until Close has returned.
  static uint32_t Open(Kind kind, const std::string& name, int channels, const Block* block);
  static bool IsLost(uint32_t device);
  static void Close(uint32_t device);
};

}  // namespace engine
