/*
 * Creates the application's counterpart for a network object, chosen by the interface asked for.
 * Users, channels and the shared model get components on the network object itself, while a
 * pointer is made from a template. The channels and the model are also registered with
 * NetworkClientMain, through which other classes here find them.
 */
#include "collaboration/sessions/client/ClientManager.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>

#include "collaboration/channels/ChannelControllers.h"
#include "collaboration/sessions/client/CadModelBehaviour.h"
#include "collaboration/sessions/client/ClientNetworkBehaviour.h"
#include "collaboration/sessions/client/ClientNetworkedBehaviour.h"
#include "collaboration/sessions/client/NetworkClientMain.h"
#include "collaboration/sessions/pointers/PointerBehaviour.h"
#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "protocol/NetworkedActionManager.h"
#include "viewer/CADModelViewModel.h"
#include "web/PreferenceManager.h"

namespace brindlow {

COMPONENT(ClientManager, FIELD(modelView_).Required(), FIELD(localPointerTemplate_).Required())

namespace {

std::string NameOf(const std::type_info& type) {
  // __cxa_demangle allocates its result with malloc, so it must be released with free. It returns
  // null if it fails, and then the raw type name is used.
  const std::unique_ptr<char, decltype(&std::free)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr),
                                                         std::free);
  return name ? name.get() : type.name();
}

NetworkedActionManager* AddChannels(engine::SceneObject& relay) {
  auto* channels = relay.Add<NetworkedActionManager>();
  // The order matters: the manager is initialised before the binder asks it for controllers, and
  // LinkManager comes before InitializeControllers, which uses the linked manager.
  channels->Initialise();
  NetworkClientMain::Instance->SetActionManager(*channels);
  auto* binder = relay.Add<ClientNetworkedBehaviour>();
  binder->LinkManager(*channels);
  binder->InitializeControllers();
  return channels;
}

}  // namespace

engine::Component* ClientManager::AddModel(engine::SceneObject& sharedModel) const {
  auto* model = sharedModel.Add<CadModelBehaviour>();
  // Must happen before the first update that finds everything loaded, as that one already uses the
  // model view.
  model->Initialise(*modelView_);
  NetworkClientMain::Instance->SetModelBehaviour(model);
  return model;
}

bool ClientManager::IsVerbose() const {
  return PreferenceManager::Instance().IsVerboseDebug();
}

engine::Component* ClientManager::CreateBehaviour(const std::type_info& kind, engine::NetworkBehaviour& owner) {
  engine::Log::Info("ClientManager.CreateBehaviour {}", NameOf(kind));
  // The comparison is exact: kind has to be the interface's own type, and a class derived from it
  // would not match.
  if (kind == typeid(IUserBehaviour)) return owner.Owner().Add<ClientNetworkBehaviour>();
  if (kind == typeid(INetworkedActionManager)) return AddChannels(owner.Owner());
  if (kind == typeid(ICADModel)) return AddModel(owner.Owner());
  // The component returned sits on the object made from the template, not on the owner.
  if (kind == typeid(IPointerBehaviour)) return localPointerTemplate_->Make(&owner.Owner())->Get<PointerBehaviour>();
  engine::Log::Warning("ClientManager.CreateBehaviour Using default type for {}", NameOf(kind));
  // Null leaves the choice of a default to the caller.
  return nullptr;
}

const engine::ComponentClass* ClientManager::GetNetworkBehaviour(NetworkedActionType actionType) const {
  return ChannelControllerOf(actionType);
}

}  // namespace brindlow
