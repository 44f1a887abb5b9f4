#pragma once

#include <memory>
#include <string>

#include "engine/render/GraphicsContext.h"

namespace engine {

class XrDevice;
namespace openxr {
class Instance;
}

// The program's connection to the machine's OpenXR run-time, through which it finds a headset. Making the connection
// can start the run-time, so it is kept between looks and when a headset is lost.
class HeadsetConnection {
 public:
  explicit HeadsetConnection(const GraphicsContext& context);
  ~HeadsetConnection();

  // The headset; none without one, or without a run-time. `reason` then says which. Main thread. The device, and all
  // that it draws with the context, must be gone before the connection.
  std::unique_ptr<XrDevice> Open(std::string& reason);

  // These take a while: for workers, one at a time, and only without an open headset.
  std::string Look();     // why there is no headset; empty when there is one. Connects if need be.
  void LetGoIfClosing();  // a run-time can't close while a program holds on to it

  bool IsConnected() const { return instance_ != nullptr; }
  int TimesClosed() const { return timesClosed_; }  // how often the run-time has gone away

 private:
  bool Connect(std::string& reason);

  const GraphicsContext& context_;
  const GraphicsContext::Handles handles_;  // only the main thread can ask for them
  std::unique_ptr<openxr::Instance> instance_;
  int timesClosed_ = 0;
};

}  // namespace engine
