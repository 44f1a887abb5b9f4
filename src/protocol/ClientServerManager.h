#pragma once

#include "engine/core/Ref.h"
#include "protocol/IClientServer.h"

namespace brindlow {

// Gives the network objects the program's IClientServer; none once that has been destroyed.
class ClientServerManager {
 public:
  static ClientServerManager* Instance();  // none before CreateInstance
  // Before connecting. A second call only replaces the implementation, which must be an engine::Object.
  static void CreateInstance(IClientServer* implementation);

  bool IsVerbose() const { return implementation_ && implementation_->IsVerbose(); }
  template <class T>
  T* CreateBehaviour(engine::NetworkBehaviour& owner) const {
    return implementation_ ? dynamic_cast<T*>(implementation_->CreateBehaviour(typeid(T), owner)) : nullptr;
  }
  const engine::ComponentClass* GetBehaviourType(NetworkedActionType actionType) const;

 private:
  ClientServerManager();
  engine::Ref<IClientServer> implementation_;
};

}  // namespace brindlow
