#pragma once

#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <unordered_map>

#include "engine/net/Transport.h"

struct _ENetEvent;
struct _ENetHost;
struct _ENetPeer;

namespace engine {

// The transport over UDP and IPv4 (ENet). A thread of its own serves the socket, so a long frame neither delays
// acknowledgements nor looks like a lost peer.
class UdpTransport : public Transport {
 public:
  // None when the port is taken or the address isn't this machine's. Port 0 takes a free one.
  static std::unique_ptr<UdpTransport> Listen(const std::string& address, uint16_t port);
  // None unless the address is numeric: looking a name up may take long, and is the caller's to do in the background.
  static std::unique_ptr<UdpTransport> Connect(const std::string& address, uint16_t port);
  ~UdpTransport() override;

  uint16_t Port() const { return port_; }  // of a listening one

  std::vector<Event> Poll() override;
  void Send(ClientId peer, Lane lane, Bytes packet) override;
  void Disconnect(ClientId peer) override;
  bool HasDelivered() const override;

 private:
  struct Order {
    ClientId peer;
    Lane lane = Lane::Reliable;
    Bytes packet;
    bool disconnects = false;
  };

  UdpTransport(_ENetHost* host, ClientId firstPeer);
  void Post(Order order);
  void Wake() const;

  // On the transport's thread.
  void Serve(std::stop_token stop);
  void CarryOut(const Order& order);
  void Take(const _ENetEvent& event);
  bool Report(Event event);  // false when too much is waiting to be polled
  void Drop(ClientId peer);

  _ENetHost* host_;
  uint16_t port_;
  int wakeUp_;  // an eventfd
  ClientId nextPeer_;
  std::unordered_map<ClientId, _ENetPeer*> peers_;

  mutable std::mutex mutex_;  // of the next four
  std::vector<Order> orders_;
  bool isDelivering_ = false;
  std::vector<Event> events_;
  size_t waitingBytes_ = 0;

  std::jthread thread_;
};

}  // namespace engine
