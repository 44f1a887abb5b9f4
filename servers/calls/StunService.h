#pragma once

#include <string>
#include <thread>

namespace calls {

// Answers STUN binding requests (RFC 5389) over UDP and IPv4: tells each peer the address that it is seen at.
class StunService {
 public:
  static constexpr int kStandardPort = 3478;

  StunService(const std::string& address, int port);  // takes a free port if the given one is 0 or in use
  ~StunService();
  int Port() const { return port_; }  // 0 when it can't listen at the address

 private:
  void Serve(const std::stop_token& stop) const;

  const int socket_;
  int port_ = 0;
  std::jthread thread_;
};

}  // namespace calls
