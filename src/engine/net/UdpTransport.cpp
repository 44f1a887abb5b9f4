/*
 * Runs an ENet host on a thread of its own and trades work with callers through two queues under
 * one mutex: orders go in, events come out. Send and Disconnect just queue an order and wake the
 * thread. Serve carries the orders out, services the socket and has Take turn what ENet reports
 * into events, which Poll hands over. From its start until the destructor has joined it, the
 * thread alone uses the peers and ENet's functions, so these need no lock.
 */
#include "engine/net/UdpTransport.h"

#include <enet/enet.h>
#include <fcntl.h>
#include <poll.h>
#include <sys/eventfd.h>
#include <unistd.h>

#include <algorithm>

namespace engine {
namespace {

constexpr size_t kMaxClients = 256;
// One ENet channel for each Lane: a lane's value is its channel number.
constexpr size_t kLanes = 2;
constexpr size_t kMaxWaitingBytes = 256 << 20;
constexpr int kResendCheckMilliseconds = 10;
constexpr int kSilenceMilliseconds = 8000;  // a peer that answers nothing for so long counts as lost

// ENet doubles the wait for a datagram each time it is lost, and gives the peer up when that wait has grown long: on a
// bad link one unlucky datagram would end a session that is otherwise alive.
void LimitResendWaits(ENetPeer& peer) {
  // In milliseconds. A round trip of 40 with a variance of 10 gives 80, so the floor of 500
  // applies; 300 with 100 gives 700.
  const enet_uint32 longest = std::max(500u, peer.roundTripTime + 4 * peer.roundTripTimeVariance);
  ENetList* sent = &peer.sentReliableCommands;
  for (ENetListIterator node = enet_list_begin(sent); node != enet_list_end(sent); node = enet_list_next(node)) {
    auto* command = reinterpret_cast<ENetOutgoingCommand*>(node);
    command->roundTripTimeout = std::min(command->roundTripTimeout, longest);
  }
}

bool HasUnacknowledged(const std::pair<const ClientId, ENetPeer*>& entry) {
  ENetPeer& peer = *entry.second;
  return !enet_list_empty(&peer.sentReliableCommands) || !enet_list_empty(&peer.outgoingCommands);
}

ENetHost* CreateHost(const ENetAddress* address, size_t peers) {
  // The static is initialised once even when two threads create hosts together. A failure is
  // remembered, and every later call returns null.
  static const bool kIsReady = enet_initialize() == 0;
  ENetHost* host = kIsReady ? enet_host_create(address, peers, kLanes, 0, 0) : nullptr;
  if (!host) return nullptr;
  host->maximumPacketSize = Transport::kMaxPacketSize;
  // Keeps a program started later with exec from inheriting the socket and holding on to the port.
  fcntl(host->socket, F_SETFD, FD_CLOEXEC);
  return host;
}

// The id is stored in the user pointer itself, not behind it. A null pointer reads as 0,
// kServerClientId, so on a client a connection attempt that fails is reported under the server's
// id.
ClientId IdOf(const ENetPeer& peer) {
  return reinterpret_cast<uintptr_t>(peer.data);
}

}  // namespace

std::unique_ptr<UdpTransport> UdpTransport::Listen(const std::string& address, uint16_t port) {
  ENetAddress local{.port = port};
  if (enet_address_set_host(&local, address.c_str()) != 0) return nullptr;
  ENetHost* host = CreateHost(&local, kMaxClients);
  return std::unique_ptr<UdpTransport>(host ? new UdpTransport(host, kServerClientId + 1) : nullptr);
}

std::unique_ptr<UdpTransport> UdpTransport::Connect(const std::string& address, uint16_t port) {
  ENetAddress remote{.port = port};
  if (enet_address_set_host_ip(&remote, address.c_str()) != 0) return nullptr;
  ENetHost* host = CreateHost(nullptr, 1);
  if (!host) return nullptr;
  if (!enet_host_connect(host, &remote, kLanes, 0)) {
    enet_host_destroy(host);
    return nullptr;
  }
  return std::unique_ptr<UdpTransport>(new UdpTransport(host, kServerClientId));
}

// A listening host numbers its clients from 1; a connecting one gives 0 to its single peer, the
// server. thread_ is declared last, so the other members are ready when Serve begins.
UdpTransport::UdpTransport(ENetHost* host, ClientId firstPeer)
    : host_(host),
      port_(host->address.port),
      wakeUp_(eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK)),
      nextPeer_(firstPeer),
      thread_([this](std::stop_token stop) { Serve(stop); }) {}

// The thread must have ended before the host is touched here, and before the eventfd it polls is
// closed. Leaving the join to the jthread's own destructor would be too late, since that runs
// after this body.
UdpTransport::~UdpTransport() {
  thread_.request_stop();
  Wake();
  thread_.join();
  for (ENetPeer& peer : std::span(host_->peers, host_->peerCount)) enet_peer_disconnect_now(&peer, 0);
  enet_host_destroy(host_);
  close(wakeUp_);
}

std::vector<Transport::Event> UdpTransport::Poll() {
  const std::lock_guard lock(mutex_);
  waitingBytes_ = 0;
  return std::exchange(events_, {});
}

void UdpTransport::Send(ClientId peer, Lane lane, Bytes packet) {
  Post({.peer = peer, .lane = lane, .packet = std::move(packet)});
}

void UdpTransport::Disconnect(ClientId peer) {
  Post({.peer = peer, .disconnects = true});
}

bool UdpTransport::HasDelivered() const {
  const std::lock_guard lock(mutex_);
  // Serve empties orders_ and sets isDelivering_ under one lock, so an order just taken shows up
  // in one or the other.
  return orders_.empty() && !isDelivering_;
}

void UdpTransport::Post(Order order) {
  std::unique_lock lock(mutex_);
  orders_.push_back(std::move(order));
  // Serve takes the whole queue at once, so one wake-up is enough for all orders that gather until
  // then. The eventfd keeps its count: a wake-up that comes before the thread waits isn't lost.
  const bool isFirst = orders_.size() == 1;
  lock.unlock();
  if (isFirst) Wake();
}

void UdpTransport::Wake() const {
  eventfd_write(wakeUp_, 1);
}

void UdpTransport::Serve(std::stop_token stop) {
  while (!stop.stop_requested()) {
    std::unique_lock lock(mutex_);
    const std::vector<Order> orders = std::exchange(orders_, {});
    isDelivering_ = !orders.empty() || std::ranges::any_of(peers_, HasUnacknowledged);
    lock.unlock();
    for (const Order& order : orders) CarryOut(order);

    // An error here concerns a single datagram or is temporary; if it persists, the peer times out.
    ENetEvent event;
    while (!stop.stop_requested() && enet_host_service(host_, &event, 0) > 0) Take(event);
    for (const auto& [id, peer] : peers_) LimitResendWaits(*peer);

    pollfd sources[] = {{.fd = host_->socket, .events = POLLIN}, {.fd = wakeUp_, .events = POLLIN}};
    // The time limit matters: ENet resends only when it is serviced, and neither descriptor tells
    // when a resend is due.
    if (poll(sources, std::size(sources), kResendCheckMilliseconds) < 0 && errno != EINTR) {
      Report({.kind = Event::Kind::Failed});
      return;
    }
    eventfd_t count;
    // Resets the count to 0; otherwise each later poll would return at once.
    if (sources[1].revents) eventfd_read(wakeUp_, &count);
  }
}

void UdpTransport::CarryOut(const Order& order) {
  if (order.disconnects) return Drop(order.peer);
  // The peer may have gone while the order was waiting, before the caller could learn of it.
  const auto peer = peers_.find(order.peer);
  if (peer == peers_.end()) return;
  const bool isReliable = order.lane == Lane::Reliable;
  // Without the fragment flag, ENet would send an unreliable packet that exceeds the MTU as
  // reliable fragments.
  const int flags =
      isReliable ? ENET_PACKET_FLAG_RELIABLE : ENET_PACKET_FLAG_UNSEQUENCED | ENET_PACKET_FLAG_UNRELIABLE_FRAGMENT;
  ENetPacket* packet = enet_packet_create(order.packet.data(), order.packet.size(), flags);
  // Once queued, the packet belongs to ENet; after a failure it is still ours to destroy.
  if (packet && enet_peer_send(peer->second, static_cast<enet_uint8>(order.lane), packet) == 0) return;
  enet_packet_destroy(packet);
  if (!isReliable) return;
  // The reliable lane must have no gaps: without this packet, the two ends would silently get out of sync.
  Drop(order.peer);
  Report({.kind = Event::Kind::Disconnected, .peer = order.peer});
}

void UdpTransport::Take(const ENetEvent& event) {
  // Must come before IdOf below. ENet uses its peer slots again, but the counter gives each
  // connection a new id.
  if (event.type == ENET_EVENT_TYPE_CONNECT) event.peer->data = reinterpret_cast<void*>(nextPeer_++);
  const ClientId peer = IdOf(*event.peer);
  switch (event.type) {
    case ENET_EVENT_TYPE_CONNECT:
      peers_[peer] = event.peer;
      // With equal minimum and maximum, the time without an answer alone decides, not the number
      // of resends. The 0 selects ENet's default for that limit.
      enet_peer_timeout(event.peer, 0, kSilenceMilliseconds, kSilenceMilliseconds);
      // No throttling: it would drop voice whenever the round-trip time wavers.
      enet_peer_throttle_configure(event.peer, ENET_PEER_PACKET_THROTTLE_INTERVAL, 1, 0);
      Report({.kind = Event::Kind::Connected, .peer = peer});
      break;
    case ENET_EVENT_TYPE_RECEIVE: {
      Bytes packet(event.packet->data, event.packet->data + event.packet->dataLength);
      enet_packet_destroy(event.packet);
      // When too much is waiting, the peer goes rather than the packet, as a gap would break the
      // reliable lane. The Disconnected event still gets through, because the limit holds for
      // received packets alone.
      if (Report({Event::Kind::Received, peer, static_cast<Lane>(event.channelID), std::move(packet)})) break;
      Drop(peer);
      Report({.kind = Event::Kind::Disconnected, .peer = peer});
      break;
    }
    case ENET_EVENT_TYPE_DISCONNECT:
      peers_.erase(peer);
      Report({.kind = Event::Kind::Disconnected, .peer = peer});
      break;
    case ENET_EVENT_TYPE_NONE:
      break;
  }
}

bool UdpTransport::Report(Event event) {
  const std::lock_guard lock(mutex_);
  // Tested before the packet is added, so the total may pass the limit by that one event. The
  // event's own size counts too, or a flood of empty packets would never reach it.
  if (event.kind == Event::Kind::Received && waitingBytes_ > kMaxWaitingBytes) return false;
  waitingBytes_ += sizeof event + event.packet.size();
  events_.push_back(std::move(event));
  return true;
}

// Does nothing for an unknown id, so dropping twice is harmless. ENet raises no event for this
// kind of disconnect; callers that want one report it themselves.
void UdpTransport::Drop(ClientId peer) {
  if (const auto dropped = peers_.extract(peer)) enet_peer_disconnect_now(dropped.mapped(), 0);
}

}  // namespace engine
