/*
 * Gives channel controllers a do-nothing default for each action, so that a controller overrides
 * just what its channel uses. The part with real work is the receiving of state: ReceiveStateAlert
 * and ReceiveChunk count and join the pieces, and FinishState passes the result to the virtual
 * SetState.
 */
#pragma once

#include "engine/core/Component.h"
#include "engine/core/Log.h"
#include "protocol/INetworkedBehaviour.h"

namespace brindlow {

// The base of channel controllers, which ignores every action: override those that the channel uses. It joins the
// chunks of an announced state and passes the whole to SetState. Lives on the relay's scene object.
class BaseNetworkedBehaviour : public engine::Component, public INetworkedBehaviour {
 public:
  void ClearState() override {}
  // No value means that the channel has no state to give; a controller with state overrides this
  // together with SetState.
  std::optional<engine::Bytes> GetState() override { return std::nullopt; }

  // The action is run on this object, and as the Perform methods are virtual, the call it makes
  // lands in the derived controller's override.
  void ReceiveAction(const Action& action) override { action(*this); }
  void PerformAnyAction(int, int, const std::vector<bool>&, const std::vector<int>&, const std::vector<std::string>&,
                        const std::vector<engine::Vec3>&) override {}
  void PerformIntAction(int, int, int) override {}
  void PerformBoolAction(int, int, bool) override {}
  void PerformByteArrayAction(int, int, const engine::Bytes&) override {}
  void PerformIntBoolAction(int, int, int, bool) override {}
  void PerformIntBoolStringAction(int, int, int, bool, const std::string&) override {}
  void PerformIntBoolStringStringArrayAction(int, int, int, bool, const std::string&,
                                             const std::vector<std::string>&) override {}
  void PerformIntIntStringAction(int, int, int, int, const std::string&) override {}
  void PerformIntVectorArrayAction(int, int, int, const std::vector<engine::Vec3>&) override {}
  void PerformIntVectorAction(int, int, int, engine::Vec3) override {}
  void PerformIntStringAction(int, int, int, const std::string&) override {}
  void PerformIntIntAction(int, int, int, int) override {}
  void PerformIntIntVectorAction(int, int, int, int, engine::Vec3) override {}
  void PerformBoolStringAction(int, int, bool, const std::string&) override {}
  void PerformIntStringVector3StructArrayAction(int, int, int, const std::vector<StringVector3Struct>&) override {}
  void PerformStringStringBoolAction(int, int, const std::string&, const std::string&, bool) override {}
  void PerformStringIntStringAction(int, int, const std::string&, int, const std::string&) override {}

  // It resets the buffer and both counters; without that, the chunks that follow would be refused
  // as surplus.
  void ReceiveStateAlert(int numberSegments) override;  // an override must call this one
  void ReceiveChunk(const engine::Bytes& chunk) override;
  // Receives the joined bytes once per completed announcement, and they may be empty. The default
  // drops them.
  void SetState(const engine::Bytes&) override {}

  void SetActiveState(bool) override {}

 protected:
  // The level for the messages about announced and joined chunks; a derived controller can choose
  // another.
  virtual engine::LogLevel ChunkLogLevel() const { return engine::LogLevel::Error; }

 private:
  // Reached from the alert when no chunks are announced, otherwise from the chunk that completes
  // the count.
  void FinishState();

  engine::Bytes joined_;
  // Chunks are accepted only while fewer have been received than announced. With 3 announced, the
  // third finishes the state and a fourth is ignored; both start at 0, so nothing is accepted
  // before an alert.
  int announcedChunks_ = 0, receivedChunks_ = 0;
};

}  // namespace brindlow
