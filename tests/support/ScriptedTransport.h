/*
 * Hands the test's queued events to the code that polls, and gathers the bytes it sends, both
 * through a Wire that the test owns. Receive() fills the queue, and the next Poll() empties it.
 */
#pragma once

#include <utility>

#include "engine/net/Transport.h"

// A transport without a network: the test is the other end.
class ScriptedTransport : public engine::Transport {
 public:
  struct Wire {
    std::vector<Event> incoming;
    engine::Bytes sent;  // every packet, back to back

    void Receive(engine::Bytes packet, engine::ClientId peer = engine::kServerClientId,
                 engine::Lane lane = engine::Lane::Reliable) {
      incoming.push_back({Event::Kind::Received, peer, lane, std::move(packet)});
    }
  };

  explicit ScriptedTransport(Wire& wire) : wire_(wire) {}

  std::vector<Event> Poll() override { return std::exchange(wire_.incoming, {}); }
  void Send(engine::ClientId, engine::Lane, engine::Bytes packet) override {
    wire_.sent.insert(wire_.sent.end(), packet.begin(), packet.end());
  }
  void Disconnect(engine::ClientId) override {}

 private:
  // Held by reference, so the Wire must outlive the transport.
  Wire& wire_;
};
