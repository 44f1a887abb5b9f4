#pragma once

#include "engine/core/Log.h"
#include "engine/net/NetworkBehaviour.h"
#include "protocol/ClientServerManager.h"
#include "protocol/LogText.h"

namespace brindlow {

// The base of the five network objects of a session. It gets a companion from the program's IClientServer, to which the
// object passes on what it receives, and writes a verbose log.
template <class Companion>
class SessionObject : public engine::NetworkBehaviour {
 public:
  void Log(std::string_view message) const { engine::Log::Write(engine::LogLevel::Information, message); }

 protected:
  // False when there is no factory to ask.
  bool ReadVerbosity() {
    const ClientServerManager* factory = ClientServerManager::Instance();
    if (!factory) Log("ClientServerManager is not available!");
    isVerbose_ = factory && factory->IsVerbose();
    return factory;
  }
  void CreateCompanion() { companion_ = ClientServerManager::Instance()->CreateBehaviour<Companion>(*this); }

  // Calls an operation of the companion, if there is one.
  template <class Operation, class... Args>
  void Tell(Operation operation, const Args&... args) const {
    if (Companion* companion = companion_) (companion->*operation)(args...);
  }
  // A handler for remote calls that calls the operation with their arguments.
  template <class Operation>
  auto Telling(Operation operation) {
    return [this, operation](const auto&... args) { this->Tell(operation, args...); };
  }

  template <class... Values>
  void LogVerbose(std::string_view pattern, const Values&... values) const {
    if (isVerbose_) Log(LogLine(pattern, values...));
  }
  // The same, followed by the owner's id.
  template <class... Values>
  void Trace(std::string_view pattern, const Values&... values) const {
    if (isVerbose_) Log(fmt::format("{} [ID={}]", LogLine(pattern, values...), OwnerClientId()));
  }

  engine::Ref<Companion> companion_;
  bool isVerbose_ = false;
};

}  // namespace brindlow
