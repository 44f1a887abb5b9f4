#pragma once

#include <string>

#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

class WebRTCNetworkHandler;
class WebRTCVideoFeedManager;

// Controls the presenter's video stream on either side: finds the services on the web platform's host, connects, and
// counts the peers. The feed runs only while somebody watches.
class WebRTCNetworkManager : public engine::Component {
  RECORD(WebRTCNetworkManager);

 public:
  enum class ServerState { None, Failed, Establishing, Established };

  engine::Callback<int> ConnectedUsersCountChanged;  // -1: an outgoing connection has failed
  engine::Callback<ServerState> ServerStateChanged;  // not for Establishing, nor after Disconnect

  // The size is the one that a viewer was told. Does nothing while this is a server already.
  void ConnectToNetwork(bool isHost, std::string address, int width, int height);
  void Disconnect();
  void SetMaxViewers(int count) { maxViewers_ = count; }

  ServerState WebRTCServerState() const { return serverState_; }
  bool IsServing() const {
    return serverState_ == ServerState::Establishing || serverState_ == ServerState::Established;
  }
  int GetVideoFeedWidth() const;  // 0 until the feed is set up
  int GetVideoFeedHeight() const;

 protected:
  void OnWake() override;
  void OnDestroy() override { Disconnect(); }

 private:
  engine::Routine Connect(std::string address);
  void SetUserCount(int count);
  void Announce(ServerState state);

  engine::Ref<WebRTCVideoFeedManager> webRTCVideoFeedManager_;
  engine::Ref<WebRTCNetworkHandler> webRTCNetworkHandler_;
  int idealFPS_ = 30;

  int maxViewers_ = 2;
  ServerState serverState_ = ServerState::None;
  bool isHost_ = false;
  int connectedUserCount_ = 0;
  engine::RoutineHandle connecting_;
};

}  // namespace brindlow
