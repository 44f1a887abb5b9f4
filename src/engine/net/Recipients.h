#pragma once

#include "engine/net/Transport.h"

namespace engine {

// The clients that a message of the server goes to.
class Recipients {
 public:
  static Recipients All() { return AllBut(kServerClientId); }
  static Recipients AllBut(ClientId client) { return {client, false}; }
  static Recipients Only(ClientId client) { return {client, true}; }

  bool Include(ClientId client) const { return (client == client_) == only_; }

 private:
  Recipients(ClientId client, bool only) : client_(client), only_(only) {}
  ClientId client_;
  bool only_;
};

}  // namespace engine
