#pragma once

#include <memory>
#include <string>

namespace engine {

class GraphicsContext;
class XrDevice;

// The headset that the machine's OpenXR run-time offers. None without a run-time or headset; `reason`
// then says which. Nothing drawn with the context may outlive it.
std::unique_ptr<XrDevice> OpenHeadset(const GraphicsContext& context, std::string& reason);

// Looks for a headset again and again. It keeps its connection to the run-time between looks, since making one can
// launch the run-time. Must be gone before a headset is opened.
class HeadsetSearch {
 public:
  HeadsetSearch();
  ~HeadsetSearch();
  // Why there is no headset; empty when there is one. Takes a while: for workers, one at a time.
  std::string Look();

 private:
  struct Connection;
  std::unique_ptr<Connection> connection_;
};

}  // namespace engine
