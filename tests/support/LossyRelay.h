#pragma once

#include <arpa/inet.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <map>
#include <random>
#include <stdexcept>
#include <thread>
#include <vector>

// A bad network between one client and a server, both on the loopback address: in each direction it drops a tenth of
// the UDP packets and delays a third, which then arrive out of order.
class LossyRelay {
 public:
  LossyRelay(uint16_t serverPort, unsigned seed) : server_(Loopback(serverPort)), random_(seed) {
    sockaddr_in address = Loopback(0);
    socklen_t size = sizeof address;
    if (bind(socket_, AsGeneric(address), size) != 0 || getsockname(socket_, AsGeneric(address), &size) != 0)
      throw std::runtime_error("no port for the relay");
    port_ = ntohs(address.sin_port);
    thread_ = std::thread([this] { Run(); });
  }
  ~LossyRelay() {
    isStopping_ = true;
    thread_.join();
    close(socket_);
  }

  uint16_t Port() const { return port_; }
  int Dropped() const { return dropped_; }
  // Nothing arrives for so long, in either direction. Then all of it does.
  void Stall(std::chrono::milliseconds time) { stalledUntil_ = Clock::now() + time; }
  // As far as the server is away, in each direction.
  void SetDistance(std::chrono::milliseconds time) { distance_ = time; }

 private:
  using Clock = std::chrono::steady_clock;
  struct Packet {
    sockaddr_in to;
    std::vector<char> bytes;
  };

  static sockaddr_in Loopback(uint16_t port) {
    return {.sin_family = AF_INET, .sin_port = htons(port), .sin_addr = {htonl(INADDR_LOOPBACK)}};
  }
  static sockaddr* AsGeneric(sockaddr_in& address) { return reinterpret_cast<sockaddr*>(&address); }

  void Run() {
    while (!isStopping_) {
      pollfd readable{.fd = socket_, .events = POLLIN};
      if (poll(&readable, 1, 2) > 0) Receive();
      for (; !queue_.empty() && queue_.begin()->first <= Clock::now(); queue_.erase(queue_.begin())) {
        Packet& packet = queue_.begin()->second;
        sendto(socket_, packet.bytes.data(), packet.bytes.size(), 0, AsGeneric(packet.to), sizeof packet.to);
      }
    }
  }

  void Receive() {
    constexpr int kLongestDelayMilliseconds = 60;
    char bytes[4096];
    sockaddr_in from{};
    socklen_t size = sizeof from;
    const ssize_t length = recvfrom(socket_, bytes, sizeof bytes, 0, AsGeneric(from), &size);
    if (length <= 0) return;
    const bool isFromServer = from.sin_port == server_.sin_port;
    if (!isFromServer) client_ = from;
    if (random_() % 10 == 0) return static_cast<void>(++dropped_);
    const std::chrono::milliseconds delay(random_() % 3 == 0 ? random_() % kLongestDelayMilliseconds : 0);
    queue_.emplace(std::max(Clock::now(), stalledUntil_.load()) + distance_.load() + delay,
                   Packet{isFromServer ? client_ : server_, {bytes, bytes + length}});
  }

  const int socket_ = socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0);
  sockaddr_in server_, client_{};
  uint16_t port_ = 0;
  std::mt19937 random_;
  std::multimap<Clock::time_point, Packet> queue_;
  std::atomic<int> dropped_ = 0;
  std::atomic<Clock::time_point> stalledUntil_{};
  std::atomic<std::chrono::milliseconds> distance_{};
  std::atomic<bool> isStopping_ = false;
  std::thread thread_;
};
