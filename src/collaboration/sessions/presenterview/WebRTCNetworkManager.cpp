/*
 * Takes a connection from request to running stream. ConnectToNetwork clears the previous attempt,
 * fixes the picture size and starts the Connect routine, which looks up the host and then
 * configures the network handler. The handler's callbacks, wired in OnWake, come back as a server
 * state or a count of peers, and on the presenter's side that count switches the capture on and
 * off. Captured frames go straight from the feed to the handler.
 */
#include "collaboration/sessions/presenterview/WebRTCNetworkManager.h"

#include "collaboration/sessions/presenterview/WebRTCNetworkHandler.h"
#include "collaboration/sessions/presenterview/WebRTCVideoFeedManager.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Tasks.h"
#include "engine/data/Fields.h"
#include "engine/data/Text.h"
#include "engine/net/ResolveHost.h"
#include "web/PreferenceManager.h"
#include "web/WebClientManager.h"

namespace brindlow {

using namespace engine;

COMPONENT(WebRTCNetworkManager, FIELD(webRTCVideoFeedManager_).Required(), FIELD(webRTCNetworkHandler_).Required(),
          FIELD(idealFPS_))

namespace {

constexpr int kSignallingPort = 12776, kStunPort = 3478;
constexpr double kSecondsToResolve = 20;

// A preference that does not parse as a number gives the standard port.
int Port(std::string_view preference, int standard) {
  return ParseInt(PreferenceManager::Instance().StringValue(preference, "")).value_or(standard);
}

}  // namespace

void WebRTCNetworkManager::OnWake() {
  WebRTCNetworkHandler& handler = *webRTCNetworkHandler_;
  handler.UserConnected.Set(this, [this] { SetUserCount(connectedUserCount_ + 1); });
  // Stops at 0, because listeners would take -1 for a failed connection.
  handler.UserDisconnected.Set(this, [this] { SetUserCount(std::max(connectedUserCount_ - 1, 0)); });
  handler.ConnectionFailed.Set(this, [this] { ConnectedUsersCountChanged(-1); });
  handler.ServerReady.Set(this, [this] { Announce(ServerState::Established); });
  handler.ServerFailed.Set(this, [this] { Announce(ServerState::Failed); });
  handler.ServerClosed.Set(this, [this] { Announce(ServerState::None); });
  webRTCVideoFeedManager_->FrameCaptured.Set(&handler, std::bind_front(&WebRTCNetworkHandler::SendFrame, &handler));
}

void WebRTCNetworkManager::ConnectToNetwork(bool isHost, std::string address, int width, int height) {
  if (IsServing()) return;
  // Also stops a lookup that is still under way, so a viewer's second call replaces the first. It
  // resets serverState_, so it has to come before Establishing is set.
  Disconnect();
  isHost_ = isHost;
  Int2 size(width, height);
  if (isHost) {
    serverState_ = ServerState::Establishing;
    webRTCVideoFeedManager_->CreateVideoFeedCapture(idealFPS_);
    // The presenter's size comes from the feed and replaces the arguments, so the capture must be
    // created first: until then both values are 0.
    size = {GetVideoFeedWidth(), GetVideoFeedHeight()};
  }
  webRTCNetworkHandler_->SetCallConfiguration(size, idealFPS_, maxViewers_);
  connecting_ = StartRoutine(Connect(std::move(address)));
}

Routine WebRTCNetworkManager::Connect(std::string address) {
  const std::shared_ptr<WebClientManager> platform = WebClientManager::Instance();
  // The lookup runs as a job and is polled once a frame, so a slow name service does not stall the
  // application. After 20 seconds the wait ends and counts as a failure, just like a host without
  // an address.
  auto lookUp = StartJob([name = platform ? platform->HostName() : ""] { return ResolveHost(name); });
  const Stopwatch waited;
  while (!lookUp.IsComplete() && waited.Seconds() < kSecondsToResolve) co_await NextFrame();
  const std::optional<std::string> host = lookUp.IsComplete() ? lookUp.Result() : std::nullopt;
  if (!host) {
    Log::Warning("The web platform's host has no IPv4 address for WebRTC");
    // Cleared before the callback, so that a listener which calls Disconnect finds no routine to
    // stop while this one is still running.
    connecting_ = {};
    co_return isHost_ ? Announce(ServerState::Failed) : ConnectedUsersCountChanged(-1);
  }
  const std::string url =
      fmt::format("ws://{}:{}/callapp", *host, Port("PresenterViewSignallingPort", kSignallingPort));
  Log::Error("Attempting WebRTC on: {}", url);
  webRTCNetworkHandler_->SetServerDetails(url,
                                          fmt::format("stun:{}:{}", *host, Port("PresenterViewStunPort", kStunPort)));
  webRTCNetworkHandler_->ConfigureNetwork(isHost_, std::move(address));
}

void WebRTCNetworkManager::Disconnect() {
  connecting_.Stop();
  if (webRTCNetworkHandler_) webRTCNetworkHandler_->Disconnect();
  if (webRTCVideoFeedManager_) webRTCVideoFeedManager_->EndRecording();
  connectedUserCount_ = 0;
  serverState_ = ServerState::None;
}

void WebRTCNetworkManager::SetUserCount(int count) {
  connectedUserCount_ = count;
  // Repeated calls are harmless: as viewers go 1, 2, 1, the capture started by the first simply
  // runs on, and it ends at 0.
  if (isHost_) count > 0 ? webRTCVideoFeedManager_->BeginRecording() : webRTCVideoFeedManager_->EndRecording();
  ConnectedUsersCountChanged(count);
}

void WebRTCNetworkManager::Announce(ServerState state) {
  serverState_ = state;
  ServerStateChanged(state);
}

int WebRTCNetworkManager::GetVideoFeedWidth() const {
  return webRTCVideoFeedManager_ ? webRTCVideoFeedManager_->GetCameraWidth() : 0;
}

int WebRTCNetworkManager::GetVideoFeedHeight() const {
  return webRTCVideoFeedManager_ ? webRTCVideoFeedManager_->GetCameraHeight() : 0;
}

}  // namespace brindlow
