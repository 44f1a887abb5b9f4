/*
 * Runs one media network at a time for either side of the stream. The settings are gathered first,
 * and ConfigureNetwork then builds the network from them. From there OnUpdate polls it: events go
 * through Handle to the callbacks, and an arriving picture goes to the video output. Outgoing
 * frames take the other way, through SendFrame, and are dropped while there is no network.
 */
#include "collaboration/sessions/presenterview/WebRTCNetworkHandler.h"

#include "engine/core/Log.h"
#include "engine/core/Tasks.h"
#include "engine/data/Fields.h"
#include "engine/render/Texture.h"
#include "engine/ui/UiImage.h"

namespace brindlow {

using namespace engine;

COMPONENT(WebRTCNetworkHandler, FIELD(videoOutput_))

void WebRTCNetworkHandler::SetServerDetails(std::string signallingUrl, std::string iceServer) {
  settings_.signallingUrl = std::move(signallingUrl);
  settings_.iceServer = std::move(iceServer);
}

void WebRTCNetworkHandler::SetCallConfiguration(Int2 size, int frameRate, int mostViewers) {
  settings_.size = size;
  settings_.frameRate = frameRate;
  settings_.mostPeers = mostViewers;
}

void WebRTCNetworkHandler::ConfigureNetwork(bool isHost, std::string address) {
  // Checked before Disconnect, so a call without a URL throws and leaves a running connection as
  // it was.
  if (settings_.signallingUrl.empty()) throw std::logic_error("set signaling url is null or empty");
  Disconnect();
  settings_.isServer = isHost;
  settings_.address = std::move(address);
  mediaNetwork_ = std::make_shared<MediaNetwork>(settings_);
}

void WebRTCNetworkHandler::Disconnect() {
  // The move empties mediaNetwork_ at once, so OnUpdate and SendFrame leave it alone from here on,
  // while the job lets go of the network without holding up the caller.
  if (mediaNetwork_) StartJob([network = std::move(mediaNetwork_)]() mutable { network.reset(); });
  connectionIds_.clear();
  videoTexture_ = nullptr;
  if (videoOutput_) videoOutput_->SetTexture(nullptr);
}

void WebRTCNetworkHandler::SendFrame(std::function<Image()> frame) {
  if (mediaNetwork_) mediaNetwork_->SendFrame(std::move(frame));
}

void WebRTCNetworkHandler::OnUpdate() {
  if (!mediaNetwork_) return;
  // Kept only to compare with: a callback may disconnect or configure anew, and the remaining
  // events then belong to a network that is no longer the current one.
  const MediaNetwork* const network = mediaNetwork_.get();
  for (const MediaNetwork::Event& event : mediaNetwork_->TakeEvents()) {
    Handle(event);
    if (mediaNetwork_.get() != network) return;  // a handler has disconnected
  }
  if (std::optional<Image> frame = mediaNetwork_->TakeFrame(); frame && videoOutput_) ShowFrame(std::move(*frame));
}

void WebRTCNetworkHandler::Handle(const MediaNetwork::Event& event) {
  using Kind = MediaNetwork::Event::Kind;
  switch (event.kind) {
    case Kind::ServerInitialised:
      // Without its last part, which is all that keeps uninvited viewers out.
      Log::Info("Server ready for incoming connections. Address: {}",
                settings_.address.substr(0, settings_.address.rfind('-')));
      return ServerReady();
    case Kind::ServerInitFailed:
      Log::Info("Server init failed");
      return ServerFailed();
    case Kind::ServerClosed:
      Log::Info("Server stopped");
      return ServerClosed();
    case Kind::NewConnection:
      connectionIds_.insert(event.connection);
      Log::Info("New connection id {}", event.connection);
      return UserConnected();
    case Kind::ConnectionFailed:
      Log::Info("Outgoing connection failed");
      return ConnectionFailed();
    case Kind::Disconnected:
      // An id that is not in the set raises nothing, so one connection cannot be counted out
      // twice.
      if (!connectionIds_.erase(event.connection)) return;
      Log::Info("Connection disconnected");
      return UserDisconnected();
  }
}

void WebRTCNetworkHandler::ShowFrame(Image frame) {
  // Frames of an unchanged size refill the same texture. When 480x270 is followed by 640x360, a
  // new texture is made and handed to the output.
  if (videoTexture_ && videoTexture_->Size() == Int2(frame.Width(), frame.Height()))
    return videoTexture_->SetImage(std::move(frame));
  Log::Info("Creating new texture with resolution {}x{} Format:ABGR", frame.Width(), frame.Height());
  videoTexture_ = std::make_shared<Texture>("Presenter view", std::move(frame),
                                            TextureOptions{.mipmaps = false, .wrap = TextureWrap::Clamp});
  videoOutput_->SetTexture(videoTexture_);
}

}  // namespace brindlow
