#pragma once

#include <optional>
#include <sstream>
#include <string>

namespace engine {

// One WebSocket message between a MediaNetwork and the signalling service: "KIND PEER", a line break, the body.
// docs/voice.md lists the kinds.
struct SignallingMessage {
  static constexpr size_t kMaxSize = 64 << 10;

  std::string kind;
  int peer = 0;
  std::string body;

  std::string Write() const { return kind + " " + std::to_string(peer) + "\n" + body; }

  static std::optional<SignallingMessage> Read(const std::string& text) {
    const size_t end = text.find('\n');
    if (end == text.npos) return std::nullopt;
    SignallingMessage message{.body = text.substr(end + 1)};
    if (!(std::istringstream(text.substr(0, end)) >> message.kind >> message.peer)) return std::nullopt;
    return message;
  }
};

}  // namespace engine
