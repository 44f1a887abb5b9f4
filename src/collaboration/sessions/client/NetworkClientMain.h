#pragma once

#include <limits>
#include <memory>
#include <optional>
#include <set>
#include <string>

#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/net/Transport.h"
#include "engine/scene/Template.h"
#include "protocol/CommentsPermissions.h"
#include "protocol/ICADModel.h"
#include "shell/Property.h"

namespace engine {
class NetworkManager;
}

namespace brindlow {

class ClientManager;
class NetworkedActionManager;
class UserNetworkBehaviour;

// The connection to the session's server, and this user's role in it. It connects once, in its first frame, to the
// web platform's host at the port that the lobby handed over. "Host" in names means the presenter.
class NetworkClientMain : public engine::Component {
  RECORD(NetworkClientMain);

 public:
  static constexpr int kOrder = -20;  // wakes before the rest of the session
  static inline engine::Ref<NetworkClientMain> Instance;

  engine::Event<> Disconnected;                // the connection has ended, whoever ended it
  engine::Event<bool> OnPresenterStateChange;  // the same value may come more than once
  engine::Event<CommentsPermissions> OnCommentsPermissionsChanged;
  engine::Event<> OnNotifyCommentsChanged;
  engine::Event<engine::ClientId, bool> OnNotifyCommentsChangedWithID;  // (who, whether the listing has changed)

  bool IsConnecting() const { return isConnecting_; }
  bool IsConnected() const { return isConnected_; }
  bool WasEverConnected() const { return wasEverConnected_; }
  bool IsError() const { return isError_; }
  bool HasShutdown() const { return hasShutdown_; }
  const std::string& Error() const { return error_; }
  bool HasDelivered() const;  // all that this user has sent, if there is still a connection
  void Disconnect();

  const std::string& Name() const { return userName_; }
  float UpdateTime() const { return updateTime_; }
  engine::Template& RemoteUserTemplate() const { return *remoteUserTemplate_; }

  bool IsPresenter() const { return isPresenter_; }
  bool IsActiveHost() const;  // by the local user's networked flag, which may come while this user is still joining
  // From the server. Who gets the role presents once everything that others have done is here.
  void SetPresenterState(bool isPresenter);
  bool IsTakingOver() const { return static_cast<bool>(takeOver_); }  // has the role, but is still loading
  engine::Event<> TakeOverBegan;
  void SetLastPresenter(engine::ClientId client) { lastPresenter_ = client; }  // of the others
  engine::ClientId LastPresenter() const { return lastPresenter_; }
  // For a presenter who could not load what the others have open: tries it again, and then goes on with their edits.
  void LoadAndPresent();
  bool CheckMayHandOver() const;  // tells who has the role what is in the way
  // Passes the presenter's role on, once all that this user has begun has reached the others.
  void ChangeHost(engine::ClientId client);

  static UserNetworkBehaviour* LocalUser();  // none outside a session, nor before the server has made it
  UserNetworkBehaviour* LocalUserBehaviour() const;
  void SetLocalUser(UserNetworkBehaviour& user);
  NetworkedActionManager* ActionManager() const;  // the channels; none before the relay has spawned
  void SetActionManager(NetworkedActionManager& manager);
  // Asks for the state of every channel, now or as soon as the local user exists. False cancels a waiting request.
  // Without an answer the channels go on as if there were no states.
  void RequestState(bool request);

  void ChangeUserCommentsPermissions(engine::ClientId client, CommentsPermissions permissions);
  void CommentsPermissionsChanged(CommentsPermissions permissions);
  void NotifyCommentsChanged() { OnNotifyCommentsChanged(); }
  void NotifyCommentsChanged(engine::ClientId client, bool hasListingChanged);

  // Whether this client sends the model's pose and the presenter's pointers. Off already while a hand-over is asked
  // for.
  OBSERVED_PROPERTY(bool, IsHosting)
  PROPERTY(engine::Ref<ICADModel>, ModelBehaviour)  // none before the shared model has spawned

 protected:
  void OnWake() override;
  void OnStart() override;

 private:
  engine::Routine Connect(std::string hostName);
  engine::Routine MonitorStart();
  void BeginHandOver(engine::ClientId client);
  engine::Routine HandOver(engine::ClientId client);
  engine::Routine PassOn(engine::ClientId client);
  engine::Routine TakeOver();
  engine::Task<> GiveRoleBack();
  std::optional<engine::ClientId> NextToOfferRole() const;
  engine::Task<> AwaitRefusal();
  void DropOwnEdits();
  void TellIfGivenBack() const;
  void Present(bool isPresenter);
  void SendStateRequest();
  engine::Routine AwaitStates();
  void ClientConnected(engine::ClientId id);
  void ClientDisconnected(engine::ClientId id);
  void ClientStopped();
  void NetworkFailure();
  void MarkShutDown();

  engine::Ref<engine::NetworkManager> network_;
  engine::Ref<ClientManager> clientManager_;
  std::shared_ptr<engine::Template> remoteUserTemplate_;
  float updateTime_ = 0.1f;  // seconds between this user's pose messages

  std::string userName_ = "Name", error_;
  bool isConnecting_ = true;
  bool isConnected_ = false;
  bool wasEverConnected_ = false;
  bool isError_ = false;
  bool hasShutdown_ = false;
  bool hasStarted_ = false;  // a presenter state has arrived
  bool isPresenter_ = false;
  double handedOverAt_ = -std::numeric_limits<double>::infinity();  // the last time that somebody took the role
  double cameBackAt_ = -std::numeric_limits<double>::infinity();    // the last time that the role was returned
  bool presentsUnanswered_ = false;                                 // the server has not answered the last hand-over
  engine::ClientId lastPresenter_{};
  std::set<engine::ClientId> offeredRole_;  // by this user, who waits for a save
  double offeredRoleAt_ = 0;
  bool requestState_ = false;
  engine::Ref<UserNetworkBehaviour> localUserBehaviour_;
  engine::Ref<NetworkedActionManager> actionManager_;
  engine::RoutineHandle handOver_, takeOver_, stateTimeout_;
};

}  // namespace brindlow
