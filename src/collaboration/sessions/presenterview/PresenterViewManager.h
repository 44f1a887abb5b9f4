/*
 * Brings a viewer and the presenter together over the presenter's video. One component holds both
 * roles: the viewer's progress is in clientState_, the presenter's open requests are in
 * incomingViewRequests_. ServerStateChanged and ConnectedUsersCountChanged take the same arguments
 * as the callbacks of WebRTCNetworkManager, which does the connecting. The device's own limits are
 * read through CanPresent and IsOff.
 */
#pragma once

#include <map>
#include <memory>
#include <string>

#include "collaboration/sessions/presenterview/WebRTCNetworkManager.h"
#include "engine/net/Transport.h"
#include "engine/scene/Template.h"

namespace engine {
class UiText;
}

namespace brindlow {

class ClientNetworkBehaviour;
class PresenterViewPanelBehaviour;

// All passes CanPresent and None passes IsOff. ClientOnly passes neither, so such a device is not
// off, yet cannot present.
enum class DevicePresenterCapability { All, ClientOnly, None };
ENUM_NAMES(DevicePresenterCapability, All, ClientOnly, None)

// Asking to see what the presenter sees, and answering: both sides, with the pages of their panel.
class PresenterViewManager : public engine::Component {
  RECORD(PresenterViewManager);

 public:
  enum class ClientState { None, Awaiting, Rejected, Connected };
  static inline engine::Ref<PresenterViewManager> Instance;

  // The viewer's side.
  void RequestHostView();
  void ConnectToWebRTC(bool connectionReady, const std::string& connectionString, int width, int height);

  // The presenter's side.
  void IncomingHostViewRequest(engine::ClientId client);
  void CreateViewRequestEntry(engine::ClientId client);  // nothing for somebody unknown, or waiting already
  void HostViewRequestResponse(engine::ClientId client, bool isAccepted);
  void BeginWebRTCNetworkRequest();
  void RejectWebRTCNetworkRequest();
  void RejectAllRequests();

  void DisconnectFromWebRTC();
  void PresenterStateChanged(bool isPresenter);
  void OnHostChanged();
  // WebRTCNetworkManager announces Established, Failed and None; it enters Establishing without a
  // call.
  void ServerStateChanged(WebRTCNetworkManager::ServerState state);
  // WebRTCNetworkManager gives -1 for a failed outgoing connection, so the value is not always a
  // number of peers.
  void ConnectedUsersCountChanged(int count);

 protected:
  void OnStart() override;
  void OnDestroy() override;

 private:
  using Part = engine::Ref<engine::SceneObject>;
  using Text = engine::Ref<engine::UiText>;

  void ShowPages();
  void ShowFirstPage(const char* text, bool withButtons);
  void ShowViewerPage(const char* header, bool mayRequest);
  void ShowStream();
  void SetConnectionCount(int count);
  void RemoveRequest(engine::ClientId client);
  void OnUserDisconnected(ClientNetworkBehaviour* user);
  bool CanPresent() const { return devicePresenterCapability_ == DevicePresenterCapability::All; }
  bool IsOff() const { return devicePresenterCapability_ == DevicePresenterCapability::None; }

  engine::Ref<PresenterViewPanelBehaviour> presenterViewPanelBehaviour_;
  engine::Ref<WebRTCNetworkManager> webRTCNetworkManager_;
  int maxAvailableConnections_ = 2;
  // IsOff() holds until this is given another value.
  DevicePresenterCapability devicePresenterCapability_ = DevicePresenterCapability::None;
  Part presenterInitialPanel_, presenterInitialPanelButtons_, presenterPanel_, presenterDisconnectButton_,
      presenterRequestViewPanel_, clientPanel_, clientRequestButton_, clientDisconnectButton_, presenterViewImage_;
  Text presenterInitialPanelText_, presenterPanelHeaderText_, connectedCountText_, clientPanelHeaderText_;
  std::shared_ptr<engine::Template> presenterRequest_;

  std::string currentWebRTCConnectionString_;  // the presenter's own
  int currentConnectionCount_ = 0;
  bool isHost_ = false;
  // Keyed by client, so one client has at most one open row.
  std::map<engine::ClientId, Part> incomingViewRequests_;  // with their rows
  engine::Int2 hostVideoSize_{0};
  ClientState clientState_ = ClientState::None;
};

}  // namespace brindlow
