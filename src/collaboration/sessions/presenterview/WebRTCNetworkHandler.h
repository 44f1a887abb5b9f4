#pragma once

#include <memory>
#include <set>
#include <string>

#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/media/webrtc/MediaNetwork.h"

namespace engine {
class Texture;
class UiTexture;
}  // namespace engine

namespace brindlow {

// Owns the stream's media network: passes its events on, and shows the frames that arrive.
class WebRTCNetworkHandler : public engine::Component {
  RECORD(WebRTCNetworkHandler);

 public:
  engine::Callback<> UserConnected, ConnectionFailed, UserDisconnected, ServerReady, ServerFailed, ServerClosed;

  void SetServerDetails(std::string signallingUrl, std::string iceServer);
  void SetCallConfiguration(engine::Int2 size, int frameRate, int mostViewers);
  void ConfigureNetwork(bool isHost, std::string address);  // throws without a signalling URL
  void Disconnect();                                        // raises nothing
  void SendFrame(std::function<engine::Image()> frame);

 protected:
  void OnUpdate() override;
  void OnDestroy() override { Disconnect(); }

 private:
  void Handle(const engine::MediaNetwork::Event& event);
  void ShowFrame(engine::Image frame);

  engine::Ref<engine::UiTexture> videoOutput_;
  std::shared_ptr<engine::Texture> videoTexture_;
  engine::MediaNetwork::Settings settings_;
  std::shared_ptr<engine::MediaNetwork> mediaNetwork_;
  std::set<int> connectionIds_;
};

}  // namespace brindlow
