#pragma once

#include <memory>
#include <string>
#include <thread>

namespace calls {

// The WebSocket service at "/callapp". It introduces each viewer to the presenter who listens at the address that the
// viewer names, and relays their offer, answer and ICE candidates.
class SignallingService {
 public:
  static constexpr int kStandardPort = 12776;

  SignallingService(const std::string& address, int port);  // takes a free port if the given one is 0 or in use
  int Port() const { return port_; }                        // 0 when it can't listen at the address

 private:
  int port_ = 0;
  std::jthread thread_;
};

}  // namespace calls
