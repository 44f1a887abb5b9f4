#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/scene/Template.h"
#include "protocol/IClientServer.h"

namespace brindlow {

class CADModelViewModel;

// Gives each network object that spawns on this client its companion in the application.
class ClientManager : public engine::Component, public IClientServer {
  RECORD(ClientManager);

 public:
  bool IsVerbose() const override;
  engine::Component* CreateBehaviour(const std::type_info& kind, engine::NetworkBehaviour& owner) override;
  const engine::ComponentClass* GetNetworkBehaviour(NetworkedActionType actionType) const override;

 private:
  engine::Component* AddModel(engine::SceneObject& sharedModel) const;

  engine::Ref<CADModelViewModel> modelView_;
  std::shared_ptr<engine::Template> localPointerTemplate_;
};

}  // namespace brindlow
