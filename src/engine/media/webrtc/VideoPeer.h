#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/core/Clock.h"
#include "engine/media/Pipeline.h"
#include "engine/media/webrtc/MediaNetwork.h"
#include "engine/media/webrtc/SignallingMessage.h"
#include "engine/render/Image.h"

namespace engine {

// One WebRTC connection, which sends or receives VP8 video. Not for the main thread.
class VideoPeer {
 public:
  enum class Role { Sender, Receiver };  // the sender offers
  enum class State { Connecting, Connected, Failed };
  // Called on GStreamer's threads, also after the peer's end.
  using Signal = std::function<void(const std::string& kind, const std::string& body)>;

  VideoPeer(Role role, const MediaNetwork::Settings& settings, Signal signal);  // throws DataError

  void Receive(const SignallingMessage& message);
  State Poll();
  void SendFrame(const Image& frame);
  std::optional<Image> TakeFrame();  // the latest

 private:
  void ConfigureIce(const MediaNetwork::Settings& settings);
  void ConnectSignals();
  void SetRemoteDescription(const std::string& sdp);

  const Role role_;
  const Signal signal_;
  const Int2 size_;
  const double timeoutSeconds_;
  gst::Pipeline pipeline_;
  GstElement* const webrtc_;
  bool hasRemoteDescription_ = false;
  bool hasFailed_ = false;
  Stopwatch sinceConnected_;  // or since it was made
};

}  // namespace engine
