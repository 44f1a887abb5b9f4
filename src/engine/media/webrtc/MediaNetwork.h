#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <thread>
#include <vector>

#include "engine/render/Image.h"

namespace engine {

// One-way video by WebRTC: a server sends its frames to the peers that connect to its address, a name that both give
// to a signalling service. It works on a thread of its own; only its destructor waits, so leave that to a worker.
class MediaNetwork {
 public:
  struct Settings {
    std::string signallingUrl;  // "ws://HOST:PORT/PATH"
    std::string iceServer;      // "stun:HOST:PORT"
    std::string address;
    bool isServer = false;
    Int2 size{0};  // of a server's frames
    int frameRate = 30;
    int mostPeers = 2;           // a server turns further ones away
    double timeoutSeconds = 30;  // for reaching the service, and for reaching a peer
  };

  struct Event {
    enum class Kind {
      ServerInitialised,
      ServerInitFailed,
      ServerClosed,
      NewConnection,
      ConnectionFailed,
      Disconnected
    };
    Kind kind;
    int connection = 0;
  };

  explicit MediaNetwork(Settings settings);
  ~MediaNetwork();

  std::vector<Event> TakeEvents();
  // To all peers. `frame` is called on the network's thread, unless a newer one comes first.
  void SendFrame(std::function<Image()> frame);
  std::optional<Image> TakeFrame();  // the latest that has arrived since the last call

 private:
  struct Shared;
  class Worker;
  std::unique_ptr<Shared> shared_;
  std::jthread thread_;
};

}  // namespace engine
