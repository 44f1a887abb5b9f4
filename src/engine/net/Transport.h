#pragma once

#include <cstdint>
#include <vector>

#include "engine/data/Bytes.h"

namespace engine {

// Names a peer for as long as the server runs; never used twice.
using ClientId = uint64_t;
inline constexpr ClientId kServerClientId = 0;

enum class Lane : uint8_t { Reliable, Unreliable };  // the first is also ordered

// Carries packets between a server and its clients. No call waits for the network. Encryption would be another
// Transport around the one that has the socket.
class Transport {
 public:
  static constexpr size_t kMaxPacketSize = 16 << 20;

  struct Event {
    enum class Kind { Connected, Received, Disconnected, Failed };
    Kind kind;
    ClientId peer = kServerClientId;
    Lane lane = Lane::Reliable;
    Bytes packet;
  };

  virtual ~Transport() = default;         // disconnects; packets that have not been sent yet are dropped
  virtual std::vector<Event> Poll() = 0;  // what has happened since the last call
  virtual void Send(ClientId peer, Lane lane, Bytes packet) = 0;
  virtual void Disconnect(ClientId peer) = 0;         // no Disconnected event need follow
  virtual bool HasDelivered() const { return true; }  // all reliable packets sent so far have arrived at their peers
};

}  // namespace engine
