#pragma once

#include <memory>
#include <vector>

#include "engine/net/NetworkManager.h"
#include "protocol/AnchorNetworkBehaviour.h"
#include "protocol/CADModelNetworkBehaviour.h"
#include "protocol/IClientServer.h"
#include "protocol/NetworkedBehaviourManager.h"
#include "protocol/PointerNetworkBehaviour.h"
#include "protocol/UserNetworkBehaviour.h"

namespace brindlow::server {

// The one session of a server: spawns its objects, admits users and keeps one of them the presenter, whose client
// owns the relay and the model.
class Session : public engine::Component, public IClientServer {
 public:
  using Requires = engine::Companions<engine::NetworkManager>;

  void Start(std::unique_ptr<engine::Transport> transport, bool isVerbose = false);
  bool IsRunning() const { return network_->IsListening(); }
  bool IsEmpty() const { return members_.empty(); }
  bool HasHadUsers() const { return hasHadUsers_; }

  // For the companions -----------------------------------------------------------------------
  static Session& Of(const engine::Component& companion);
  NetworkedBehaviourManager& Relay() const { return *relay_; }
  CADModelNetworkBehaviour& Model() const { return *model_; }
  bool IsPresenter(engine::ClientId client) const;
  void PrepareUser(UserNetworkBehaviour& user);  // before the clients learn of it
  void PresenterRoleChanged(engine::ClientId client, bool isPresenter);
  void StateAnswered(engine::ClientId client);
  void ModelChanged();  // nobody has its state yet
  void SetDefaultCommentsPermissions(CommentsPermissions permissions);
  // The first user to offer an anchor owns it, until leaving.
  void OfferAnchor(engine::ClientId creator, float floorHeight, engine::Vec3 position, engine::Vec3 rotation);

  bool IsVerbose() const override { return isVerbose_; }
  engine::Component* CreateBehaviour(const std::type_info& kind, engine::NetworkBehaviour& owner) override;
  const engine::ComponentClass* GetNetworkBehaviour(NetworkedActionType actionType) const override;

 private:
  struct Member {
    engine::ClientId client;
    int place;  // where the user starts
    engine::Ref<UserNetworkBehaviour> user;
    std::vector<engine::Ref<PointerNetworkBehaviour>> pointers;
    bool hasState = false;  // has loaded the model, and got what was done to it
  };

  void Admit(engine::ClientId client);
  void Dismiss(engine::ClientId client);
  int FreePlace() const;
  Member& NextPresenter();
  void GiveSharedObjects(engine::ClientId owner);

  engine::Ref<engine::NetworkManager> network_;
  engine::Ref<NetworkedBehaviourManager> relay_;
  engine::Ref<CADModelNetworkBehaviour> model_;
  engine::Ref<AnchorNetworkBehaviour> anchor_;
  std::vector<Member> members_;  // in the order of arrival
  CommentsPermissions defaultPermissions_ = CommentsPermissions::None;
  bool hasHadUsers_ = false;
  bool isVerbose_ = false;
};

}  // namespace brindlow::server
