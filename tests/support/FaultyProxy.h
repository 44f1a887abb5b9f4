#pragma once

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <charconv>
#include <mutex>
#include <random>
#include <string>
#include <thread>
#include <vector>

#include <fmt/format.h>

// Stands between the program and its platform, and spoils replies as bad networks do.
class FaultyProxy {
 public:
  enum class Fault {
    None,
    Delay,      // a reply comes late
    CutOff,     // the connection ends in the middle of a reply
    LostReply,  // the platform has acted, but its reply never arrives
    BadGateway,
    LogInPage,  // of the network, with status 200
    DatesWithoutZone,
    HeldUpload,  // one upload arrives only after this fault, while others pass
  };
  static constexpr Fault kAll[] = {Fault::Delay, Fault::CutOff, Fault::LostReply, Fault::BadGateway, Fault::LogInPage};

  // In front of "http://127.0.0.1:PORT". Requests whose address doesn't contain `spoilt` get no fault.
  explicit FaultyProxy(const std::string& platform, std::string spoilt = "") : spoilt_(std::move(spoilt)) {
    const std::string port = platform.substr(platform.rfind(':') + 1);
    std::from_chars(port.data(), port.data() + port.size(), platformPort_);
    sockaddr_in address{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof address;
    listener_ = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    if (bind(listener_, reinterpret_cast<sockaddr*>(&address), size) != 0 || listen(listener_, 64) != 0 ||
        getsockname(listener_, reinterpret_cast<sockaddr*>(&address), &size) != 0)
      throw std::runtime_error("the proxy can't listen");
    address_ = fmt::format("http://127.0.0.1:{}", ntohs(address.sin_port));
    accepting_ = std::thread([this] { Accept(); });
  }
  ~FaultyProxy() {
    SetFault(Fault::None);
    shutdown(listener_, SHUT_RDWR);
    accepting_.join();
    close(listener_);
    {
      const std::lock_guard lock(mutex_);
      for (const int client : clients_) shutdown(client, SHUT_RDWR);
    }
    for (std::thread& serving : serving_) serving.join();
  }
  FaultyProxy(const FaultyProxy&) = delete;

  const std::string& Address() const { return address_; }
  void SetFault(Fault fault) { fault_ = fault; }
  bool IsHoldingUpload() const { return isHolding_; }
  // So many of a hundred replies get a fault, any of kAll. 0 ends that.
  void SetRandomFaults(int percent) { percent_ = percent; }

 private:
  static constexpr std::string_view kEndOfHead = "\r\n\r\n";

  void Accept() {
    for (int client; (client = accept4(listener_, nullptr, nullptr, SOCK_CLOEXEC)) >= 0;) {
      const std::lock_guard lock(mutex_);
      clients_.push_back(client);
      serving_.emplace_back([this, client] { Serve(client); });
    }
  }

  // One request after the other, on a connection that stays open as with a real server.
  void Serve(int client) {
    for (std::string request; !(request = ReadRequest(client)).empty();)
      if (!Answer(client, request)) break;
    const std::lock_guard lock(mutex_);
    std::erase(clients_, client);
    close(client);
  }

  Fault NextFault() {
    if (percent_ == 0) return fault_;
    const std::lock_guard lock(mutex_);
    if (static_cast<int>(random_() % 100) >= percent_) return Fault::None;
    return kAll[random_() % std::size(kAll)];
  }

  // False when the connection has to end.
  bool Answer(int client, const std::string& request) {
    const Fault fault = request.find(spoilt_) < request.find("\r\n") ? NextFault() : Fault::None;
    if (fault == Fault::LogInPage) return Send(client, Page("200 OK", "Welcome to our guests' network"));
    if (fault == Fault::BadGateway) return Send(client, Page("502 Bad Gateway", "502 Bad Gateway"));
    if (fault == Fault::Delay) std::this_thread::sleep_for(std::chrono::milliseconds(300));
    if (fault == Fault::HeldUpload && request.starts_with("POST") && !isHolding_.exchange(true)) {
      while (fault_ == fault) std::this_thread::sleep_for(std::chrono::milliseconds(5));
      isHolding_ = false;
    }
    std::string reply = Forward(request);
    if (fault == Fault::LostReply) return false;
    if (fault == Fault::DatesWithoutZone) DropZones(reply);
    if (fault == Fault::CutOff) {
      Send(client, reply.substr(0, reply.size() / 2));
      return false;
    }
    return Send(client, reply);
  }

  static std::string Page(std::string_view status, std::string_view text) {
    const std::string body = fmt::format("<!DOCTYPE html>\n<html><body><h1>{}</h1></body></html>\n", text);
    return fmt::format("HTTP/1.1 {}\r\nContent-Type: text/html\r\nContent-Length: {}\r\n\r\n{}", status, body.size(),
                       body);
  }

  // Of dates in attributes: `15:30Z"` becomes `15:30" `, which is as long.
  static void DropZones(std::string& reply) {
    for (size_t at = 0; (at = reply.find("Z\"", at)) != reply.npos; ++at)
      if (at > 3 && reply[at - 3] == ':') std::swap(reply[at], reply[at + 1]), reply[at + 1] = ' ';
  }

  static bool Send(int to, std::string_view bytes) {
    while (!bytes.empty()) {
      const ssize_t sent = send(to, bytes.data(), bytes.size(), MSG_NOSIGNAL);
      if (sent <= 0) return false;
      bytes.remove_prefix(static_cast<size_t>(sent));
    }
    return true;
  }

  static bool Receive(int from, std::string& bytes) {
    char piece[65536];
    const ssize_t size = recv(from, piece, sizeof piece, 0);
    if (size > 0) bytes.append(piece, static_cast<size_t>(size));
    return size > 0;
  }

  // With its body. Empty when the client has ended the connection.
  static std::string ReadRequest(int client) {
    std::string request;
    while (request.find(kEndOfHead) == request.npos)
      if (!Receive(client, request)) return "";
    const size_t head = request.find(kEndOfHead) + kEndOfHead.size();
    constexpr std::string_view kLength = "Content-Length: ";
    size_t body = 0;
    if (const size_t at = request.find(kLength); at < head)
      std::from_chars(request.data() + at + kLength.size(), request.data() + head, body);
    while (request.size() < head + body)
      if (!Receive(client, request)) return "";
    return request;
  }

  // The whole reply, which ends with the platform's connection.
  std::string Forward(std::string request) const {
    constexpr std::string_view kLast = "Connection: close";
    request.insert(request.find("\r\n") + 2, std::string(kLast) + "\r\n");
    const sockaddr_in address{
        .sin_family = AF_INET, .sin_port = htons(platformPort_), .sin_addr = {htonl(INADDR_LOOPBACK)}};
    const int platform = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    std::string reply;
    if (connect(platform, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0 && Send(platform, request))
      while (Receive(platform, reply)) {
      }
    close(platform);
    if (const size_t at = reply.find(kLast); at < reply.find(kEndOfHead))
      reply.replace(at, kLast.size(), "Connection: keep-alive");
    return reply;
  }

  uint16_t platformPort_ = 0;
  int listener_ = -1;
  std::string address_;
  std::atomic<Fault> fault_ = Fault::None;
  std::atomic<int> percent_ = 0;
  const std::string spoilt_;
  std::atomic<bool> isHolding_ = false;
  std::thread accepting_;
  std::mutex mutex_;  // for those below
  std::vector<int> clients_;
  std::vector<std::thread> serving_;
  std::minstd_rand random_{7};
};
