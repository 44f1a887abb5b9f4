/*
 * Lets viewers in a session watch the presenter's view as a stream, and runs the panel's pages for
 * both roles. A viewer's request becomes a row at the presenter; the answer carries the stream's
 * address back to ConnectToWebRTC, and the picture appears once the connection reports its count.
 * The presenter starts the server, and rows can be accepted only after it is established. isHost_
 * selects the role throughout, and a change of role ends the running connection before the pages
 * are switched.
 */
#include "collaboration/sessions/presenterview/PresenterViewManager.h"

#include "collaboration/sessions/avatars/RemoteUserBehaviour.h"
#include "collaboration/sessions/client/ClientNetworkBehaviour.h"
#include "collaboration/sessions/client/MultiUserConnectionsManager.h"
#include "collaboration/sessions/client/NetworkClientMain.h"
#include "collaboration/sessions/lobby/MultiUserGlobals.h"
#include "collaboration/sessions/presenterview/PresenterViewPanelBehaviour.h"
#include "collaboration/sessions/presenterview/PresenterViewRequestHandler.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/data/Guid.h"
#include "engine/ui/Layout.h"
#include "engine/ui/UiText.h"
#include "protocol/UserNetworkBehaviour.h"
#include "web/PreferenceManager.h"

namespace brindlow {

using namespace engine;
using ServerState = WebRTCNetworkManager::ServerState;

COMPONENT(PresenterViewManager, FIELD(presenterViewPanelBehaviour_).Required(), FIELD(webRTCNetworkManager_).Required(),
          FIELD(maxAvailableConnections_), FIELD(devicePresenterCapability_), FIELD(presenterInitialPanel_).Required(),
          FIELD(presenterInitialPanelText_).Required(), FIELD(presenterInitialPanelButtons_).Required(),
          FIELD(presenterPanel_).Required(), FIELD(presenterPanelHeaderText_).Required(),
          FIELD(connectedCountText_).Required(), FIELD(presenterDisconnectButton_).Required(),
          FIELD(presenterRequestViewPanel_).Required(), FIELD(presenterRequest_).Required(),
          FIELD(clientPanel_).Required(), FIELD(clientPanelHeaderText_).Required(),
          FIELD(clientRequestButton_).Required(), FIELD(clientDisconnectButton_).Required(),
          FIELD(presenterViewImage_).Required(), METHOD(RequestHostView), METHOD(BeginWebRTCNetworkRequest),
          METHOD(RejectWebRTCNetworkRequest), METHOD(DisconnectFromWebRTC))

namespace {

const RemoteUserBehaviour* FindUser(ClientId id) {
  // Null both for an unknown client and for one without a remote user.
  const ClientNetworkBehaviour* client = MultiUserConnectionsManager::Instance->GetClient(id);
  return client ? client->RemoteUser() : nullptr;
}

}  // namespace

void PresenterViewManager::OnStart() {
  if (!Instance) Instance = this;
  // The role is read after subscribing, so a change in between isn't missed.
  NetworkClientMain::Instance->OnPresenterStateChange.Add(this, &PresenterViewManager::PresenterStateChanged);
  isHost_ = NetworkClientMain::Instance->IsPresenter();
  MultiUserConnectionsManager::Instance->SessionHostChanged.Add(this, &PresenterViewManager::OnHostChanged);
  if (!PreferenceManager::Instance().EnablePresenterView())
    devicePresenterCapability_ = DevicePresenterCapability::None;
  // The subscriptions above remain when the panel is destroyed here, so the role handlers ask
  // IsOff before they touch its pages.
  if (IsOff()) return presenterViewPanelBehaviour_->DestroyPanel();

  MultiUserConnectionsManager::Instance->UserDisconnected.Add(this, &PresenterViewManager::OnUserDisconnected);
  ShowPages();
  presenterViewPanelBehaviour_->Initialise();
  webRTCNetworkManager_->SetMaxViewers(maxAvailableConnections_);
  webRTCNetworkManager_->ConnectedUsersCountChanged.Set(this, [this](int count) { ConnectedUsersCountChanged(count); });
  webRTCNetworkManager_->ServerStateChanged.Set(this, [this](ServerState state) { ServerStateChanged(state); });
}

// The panel may have moved to the menu, which outlives the session.
void PresenterViewManager::OnDestroy() {
  // Both references are tested because either object may be destroyed before this one.
  if (webRTCNetworkManager_) webRTCNetworkManager_->Disconnect();
  if (presenterViewPanelBehaviour_) presenterViewPanelBehaviour_->DestroyPanel();
}

// The pages -------------------------------------------------------------------------------------------

void PresenterViewManager::ShowPages() {
  // A presenter whose device can't present sees neither the first page nor the viewer's.
  presenterInitialPanel_->SetActive(isHost_ && CanPresent());
  presenterPanel_->SetActive(false);
  clientPanel_->SetActive(!isHost_);
}

void PresenterViewManager::ShowFirstPage(const char* text, bool withButtons) {
  presenterPanel_->SetActive(false);
  presenterInitialPanel_->SetActive(true);
  presenterInitialPanelText_->SetText(text);
  presenterInitialPanelButtons_->SetActive(withButtons);
}

void PresenterViewManager::ShowViewerPage(const char* header, bool mayRequest) {
  clientPanelHeaderText_->SetText(header);
  clientRequestButton_->SetActive(mayRequest);
  clientDisconnectButton_->SetActive(false);
  // The picture stays hidden until ShowStream, so a page of the viewer starts without an old
  // frame.
  presenterViewImage_->SetActive(false);
}

// Enlarged to fit the panel, in the stream's aspect ratio: the stream has few pixels.
void PresenterViewManager::ShowStream() {
  constexpr Vec2 kRoom(880, 560);
  // The size is zero before a stream is accepted; at least one pixel keeps the division below
  // valid.
  const Vec2 size = glm::max(Vec2(hostVideoSize_), Vec2(1));
  // The smaller of the two factors fits both sides: 440 by 140 allows 2 and 4, so it is shown at
  // 880 by 280.
  presenterViewImage_->Get<LayoutElement>()->SetPreferred(size * std::min(kRoom.x / size.x, kRoom.y / size.y));
  presenterViewImage_->SetActive(true);
  clientPanelHeaderText_->SetText("Connected");
  clientDisconnectButton_->SetActive(true);
}

void PresenterViewManager::SetConnectionCount(int count) {
  currentConnectionCount_ = count;
  connectedCountText_->SetText(std::to_string(count));
}

// The viewer ------------------------------------------------------------------------------------------

void PresenterViewManager::RequestHostView() {
  UserNetworkBehaviour* user = NetworkClientMain::LocalUser();
  // Without a local user nothing can be sent, so the page stays as it was and the viewer can try
  // again.
  if (!user) return;
  user->HostViewRequestServerRpc(user->ClientID());
  ShowViewerPage("Awaiting Response", false);
  // ConnectToWebRTC takes an answer only in this state; without it an acceptance would be ignored.
  clientState_ = ClientState::Awaiting;
}

void PresenterViewManager::ConnectToWebRTC(bool connectionReady, const std::string& connectionString, int width,
                                           int height) {
  if (clientState_ != ClientState::Awaiting) return;  // nobody is shown a stream unasked
  // Either answer ends the waiting, so a second one is ignored. After a denial the request button
  // returns, and the viewer may ask again.
  clientState_ = connectionReady ? ClientState::Connected : ClientState::None;
  hostVideoSize_ = connectionReady ? Int2(width, height) : Int2(0);
  ShowViewerPage(connectionReady ? "Connecting to Server" : "Request Denied", !connectionReady);
  if (connectionReady) webRTCNetworkManager_->ConnectToNetwork(false, connectionString, width, height);
}

void PresenterViewManager::OnHostChanged() {
  // Counts as a denial for a viewer who is still waiting, since the presenter who was asked no
  // longer has the role. Anyone who isn't waiting is unaffected.
  ConnectToWebRTC(false, "", 0, 0);
}

// The presenter ---------------------------------------------------------------------------------------

// Everybody hears of a request. Who has the role answers also while it changes hands, or the viewer would go on
// waiting.
void PresenterViewManager::IncomingHostViewRequest(ClientId client) {
  const bool hasRole = isHost_ || NetworkClientMain::Instance->IsActiveHost();
  if (!hasRole || !MultiUserConnectionsManager::Instance->GetClient(client)) return;
  // The count matters only while the server is established. With a limit of 4 and 4 viewers
  // connected, a fifth is refused at once without a row.
  const bool isFull = webRTCNetworkManager_->WebRTCServerState() == ServerState::Established &&
                      currentConnectionCount_ >= maxAvailableConnections_;
  if (!isHost_ || !CanPresent() || isFull) return HostViewRequestResponse(client, false);
  // Before the server runs, the first page offers the buttons that start it or turn everybody
  // down. While it is serving, the row just joins the list on the presenter's page.
  if (!webRTCNetworkManager_->IsServing()) ShowFirstPage("Requests Pending", true);
  CreateViewRequestEntry(client);
  presenterViewPanelBehaviour_->DrawAttention();
}

void PresenterViewManager::CreateViewRequestEntry(ClientId client) {
  // One row per client: a repeated request doesn't add another while the first is unanswered.
  if (!MultiUserConnectionsManager::Instance->GetClient(client) || incomingViewRequests_.contains(client)) return;
  SceneObject* row = presenterRequest_->Make(presenterRequestViewPanel_);
  incomingViewRequests_[client] = row;
  // The row's buttons call this later, when the manager may be gone; the reference is therefore
  // tested at that time.
  const auto answer = [self = Ref<PresenterViewManager>(this), client](bool isAccepted) {
    if (self) self->HostViewRequestResponse(client, isAccepted);
  };
  const RemoteUserBehaviour* user = FindUser(client);
  // Of the two bound callbacks, the first refuses and the second accepts.
  row->Get<PresenterViewRequestHandler>()->SetPresenterViewRequestHandler(
      user ? user->UserName() : "", std::bind_front(answer, false), std::bind_front(answer, true));
}

void PresenterViewManager::RemoveRequest(ClientId client) {
  // A client without a row gives an empty node, so this may be called for anybody, such as a
  // viewer who was refused before a row was made.
  const auto request = incomingViewRequests_.extract(client);
  if (request && request.mapped()) Owner().World().Destroy(request.mapped().Get());
  if (incomingViewRequests_.empty()) presenterViewPanelBehaviour_->CancelAttention();
}

void PresenterViewManager::OnUserDisconnected(ClientNetworkBehaviour* user) {
  if (user) RemoveRequest(user->ClientID());
}

void PresenterViewManager::HostViewRequestResponse(ClientId client, bool isAccepted) {
  // The row goes whatever the answer; RejectAllRequests counts on this to come to an end.
  RemoveRequest(client);
  // The places may have filled up since the row was made, so an acceptance can still turn into a
  // refusal. The address is sent only with an acceptance.
  const bool isReady = isAccepted && currentConnectionCount_ < maxAvailableConnections_;
  if (UserNetworkBehaviour* user = NetworkClientMain::LocalUser())
    user->HostViewResponseServerRpc(client, isReady, isReady ? currentWebRTCConnectionString_ : "",
                                    webRTCNetworkManager_->GetVideoFeedWidth(),
                                    webRTCNetworkManager_->GetVideoFeedHeight());
}

void PresenterViewManager::RejectAllRequests() {
  while (!incomingViewRequests_.empty()) HostViewRequestResponse(incomingViewRequests_.begin()->first, false);
}

void PresenterViewManager::BeginWebRTCNetworkRequest() {
  // A second press would otherwise replace the address that accepted viewers were given.
  if (webRTCNetworkManager_->IsServing()) return;
  // Resets the text and buttons of the first page for its next use, although the page is hidden
  // again right away.
  ShowFirstPage("Awaiting Requests", false);
  presenterInitialPanel_->SetActive(false);
  presenterPanel_->SetActive(true);
  presenterRequestViewPanel_->SetActive(false);  // nobody can be accepted before the server is established
  presenterPanelHeaderText_->SetText("Establishing Server");
  // Whoever knows the address can watch, so it ends in a random part.
  std::string secret = Guid::New().ToText();
  std::erase(secret, '-');
  // Set before connecting, because the server opens under this address and each accepted viewer is
  // sent the same one.
  currentWebRTCConnectionString_ = fmt::format("{}-Network-{}", MultiUserGlobals::SessionName(), secret);
  webRTCNetworkManager_->ConnectToNetwork(true, currentWebRTCConnectionString_, 0, 0);
}

// Serves the reject button, a failed connection and the end of a presentation alike; the waiting
// viewers are answered in each case.
void PresenterViewManager::RejectWebRTCNetworkRequest() {
  ShowFirstPage("Awaiting Requests", false);
  RejectAllRequests();
}

void PresenterViewManager::ServerStateChanged(ServerState state) {
  // The header already says that the server is being established, so this state changes nothing.
  if (state == ServerState::Establishing) return;
  const bool isEstablished = state == ServerState::Established;
  presenterPanelHeaderText_->SetText(isEstablished ? "Server Established" : "Server Creation Failed");
  presenterDisconnectButton_->SetActive(isEstablished);
  // Now the rows can be shown: an acceptance leads to a server that exists.
  if (isEstablished) return presenterRequestViewPanel_->SetActive(true);
  currentWebRTCConnectionString_.clear();
  // Those still waiting get a refusal, as no stream will come for them.
  RejectAllRequests();
  ShowViewerPage("Disconnected From Server", true);
  clientState_ = ClientState::None;
}

// Both ------------------------------------------------------------------------------------------------

void PresenterViewManager::ConnectedUsersCountChanged(int count) {
  // A negative count stands for a failed connection, zero for one without viewers.
  if (count < 0) Log::Error("PresenterView - WebRTC {} Connection Failed", isHost_ ? "Host" : "Client");
  // For a viewer, a count below one ends the stream and brings back the request page; any other
  // count shows the picture.
  if (!isHost_) return count < 1 ? DisconnectFromWebRTC() : ShowStream();
  if (count < 0)
    RejectWebRTCNetworkRequest();
  else
    clientPanelHeaderText_->SetText(count == 0 ? "Awaiting Requests" : "Streaming View");
  // The failure value is shown and stored as 0, or the test for free places would count one too
  // many.
  SetConnectionCount(std::max(count, 0));
}

void PresenterViewManager::DisconnectFromWebRTC() {
  currentWebRTCConnectionString_.clear();
  webRTCNetworkManager_->Disconnect();
  clientState_ = ClientState::None;
  // The connection is closed in any case, but there are no pages to update when the feature is
  // off.
  if (IsOff()) return;
  ShowViewerPage("Request Presenter View", true);
  // The rest clears the presenter's side: pending requests are refused, the count returns to zero
  // and the rows are hidden until a server is established again.
  if (!isHost_ || !CanPresent()) return;
  RejectWebRTCNetworkRequest();
  SetConnectionCount(0);
  presenterRequestViewPanel_->SetActive(false);
}

// The same role may be told more than once, which must not end a stream.
void PresenterViewManager::PresenterStateChanged(bool isPresenter) {
  if (isPresenter == isHost_) return;
  // Has to run while isHost_ still holds the old role: a departing presenter must refuse the
  // pending requests, a step that is skipped for viewers.
  DisconnectFromWebRTC();
  isHost_ = isPresenter;
  if (!IsOff()) ShowPages();
}

}  // namespace brindlow
