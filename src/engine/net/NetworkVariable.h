#pragma once

#include "engine/core/Event.h"
#include "engine/net/NetworkBehaviour.h"
#include "engine/net/NetworkReader.h"
#include "engine/net/NetworkWriter.h"

namespace engine {

enum class WrittenBy { Server, Owner };

// What the NetworkManager needs of a variable of any type.
class NetworkVariableBase {
 public:
  NetworkVariableBase(NetworkBehaviour& object, WrittenBy writer);
  NetworkVariableBase(const NetworkVariableBase&) = delete;
  virtual ~NetworkVariableBase() = default;

 protected:
  bool MayWrite() const;
  void SendValue() const;

 private:
  friend class NetworkManager;
  virtual void Write(NetworkWriter& writer) const = 0;
  virtual void Read(NetworkReader& reader) = 0;

  NetworkBehaviour& object_;
  WrittenBy writer_;
  uint8_t index_;
};

// A member of a NetworkBehaviour whose value every peer reads. Changes keep their order among the remote calls.
template <class T>
class NetworkVariable : public NetworkVariableBase {
 public:
  explicit NetworkVariable(NetworkBehaviour& object, T value = T{}, WrittenBy writer = WrittenBy::Server)
      : NetworkVariableBase(object, writer), value_(std::move(value)) {}

  const T& Value() const { return value_; }
  // False, and nothing changes, on a peer that may not write it. Before the spawn anybody may.
  bool SetValue(T value) {
    if (!MayWrite()) return false;
    if (Store(std::move(value))) SendValue();
    return true;
  }

  // (previous, current). Raised before the change is sent on, so what a handler sends arrives ahead of it.
  Event<T, T> OnValueChanged;

 private:
  bool Store(T value) {
    if (value == value_) return false;
    T previous = std::exchange(value_, std::move(value));
    OnValueChanged(std::move(previous), value_);
    return true;
  }
  void Write(NetworkWriter& writer) const override { writer.Write(value_); }
  void Read(NetworkReader& reader) override { Store(reader.Read<T>()); }

  T value_;
};

}  // namespace engine
