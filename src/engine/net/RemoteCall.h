#pragma once

#include <functional>
#include <tuple>

#include "engine/net/NetworkBehaviour.h"
#include "engine/net/NetworkReader.h"
#include "engine/net/NetworkWriter.h"
#include "engine/net/Recipients.h"

namespace engine {

// A call from one copy of a NetworkBehaviour to others: reliable, ordered, and run only where it arrives. Dropped
// silently while there is no connection. Declared as a member, see ServerRpc and ClientRpc.
class RemoteCall {
 public:
  enum class Direction { ToServer, ToClients };
  RemoteCall(NetworkBehaviour& object, uint32_t id, Direction direction);
  RemoteCall(const RemoteCall&) = delete;
  virtual ~RemoteCall() = default;

 protected:
  template <class... Args>
  void Send(Recipients recipients, const Args&... args) const {
    NetworkWriter arguments;
    arguments.WriteAll(args...);
    SendEncoded(recipients, arguments.Data());
  }
  void LogFailure() const;

 private:
  friend class NetworkManager;
  void SendEncoded(Recipients recipients, std::span<const uint8_t> arguments) const;
  virtual void Receive(NetworkReader& arguments) const = 0;  // throws only when they can't be read

  NetworkBehaviour& object_;
  uint32_t id_;
  Direction direction_;
};

template <class... Args>
class TypedRemoteCall : public RemoteCall {
 public:
  using RemoteCall::RemoteCall;
  // What runs on the receiving end.
  void Handle(std::function<void(const Args&...)> handler) { handler_ = std::move(handler); }

 private:
  void Receive(NetworkReader& arguments) const override {
    std::tuple<Args...> values;
    std::apply([&](Args&... each) { arguments.ReadAll(each...); }, values);
    arguments.ExpectEnd();
    try {
      std::apply(handler_, values);
    } catch (...) {
      LogFailure();
    }
  }

  std::function<void(const Args&...)> handler_;
};

// From the client that owns the object to the server. Both ends refuse it from anybody else.
//   ServerRpc<Vec3, float> MoveServerRpc{*this, 1234};
template <class... Args>
class ServerRpc : public TypedRemoteCall<Args...> {
 public:
  ServerRpc(NetworkBehaviour& object, uint32_t id)
      : TypedRemoteCall<Args...>(object, id, RemoteCall::Direction::ToServer) {}
  void operator()(const Args&... args) const { this->Send(Recipients::All(), args...); }
};

// From the server to all clients, or to some.
template <class... Args>
class ClientRpc : public TypedRemoteCall<Args...> {
 public:
  ClientRpc(NetworkBehaviour& object, uint32_t id)
      : TypedRemoteCall<Args...>(object, id, RemoteCall::Direction::ToClients) {}
  void operator()(const Args&... args) const { To(Recipients::All(), args...); }
  void To(Recipients recipients, const Args&... args) const { this->Send(recipients, args...); }
};

}  // namespace engine
