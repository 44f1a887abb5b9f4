/*
 * Runs one WebRTC video connection as a GStreamer pipeline built from a text description, with
 * webrtcbin as its transport. The sender makes an offer as soon as it is built, and the receiver
 * answers the offer that reaches Receive. Local descriptions and candidates leave through the
 * signal, on GStreamer's threads, and the remote ones come in through Receive. Poll must be called
 * regularly, as it turns pipeline errors, unusable descriptions and timeouts into a state.
 * Pictures enter by SendFrame and leave by TakeFrame.
 */
#include "engine/media/webrtc/VideoPeer.h"

#define GST_USE_UNSTABLE_API
#include <gst/app/app.h>
#include <gst/video/video.h>
#include <gst/webrtc/webrtc.h>

#include "engine/core/Log.h"
#include "engine/data/DataError.h"

namespace engine {
namespace {

using Signal = VideoPeer::Signal;
// A picture of 640 by 480 gets 640 * 480 * 8 = 2,457,600 bits a second, whatever the frame rate.
constexpr int kBitsPerPixel = 8;  // a second
constexpr int kLargestSide = 4096;

// At most two pictures wait: when the encoder falls behind, the oldest is dropped, so that delay
// does not build up. The frame rate is also the longest distance between key frames, so at 30 a
// second one comes about every second.
std::string SenderDescription(const MediaNetwork::Settings& settings) {
  return fmt::format(
      "appsrc name=frames is-live=true do-timestamp=true format=time max-buffers=2 leaky-type=downstream "
      "caps=video/x-raw,format=RGBA,width={0},height={1},framerate={2}/1 ! videoconvert ! "
      "vp8enc deadline=1 cpu-used=8 lag-in-frames=0 end-usage=cbr target-bitrate={3} keyframe-max-dist={2} "
      "error-resilient=default ! rtpvp8pay mtu=1200 picture-id-mode=15-bit ! "
      "application/x-rtp,media=video,encoding-name=VP8,payload=96,clock-rate=90000 ! "
      "webrtcbin name=webrtc bundle-policy=max-bundle",
      settings.size.x, settings.size.y, settings.frameRate, settings.size.x * settings.size.y * kBitsPerPixel);
}

// The chain from the depayloader on starts unlinked, as webrtcbin has no output pad before the
// remote stream; OnPadAdded joins them. Video with a side above 4096 is refused, because
// videoconvert does not scale.
std::string ReceiverDescription() {
  return fmt::format(
      "webrtcbin name=webrtc bundle-policy=max-bundle latency=60 "
      "rtpvp8depay name=video request-keyframe=true wait-for-keyframe=true ! vp8dec ! videoconvert ! "
      "video/x-raw,format=RGBA,width=[1,{0}],height=[1,{0}] ! "
      "appsink name=frames sync=false async=false max-buffers=1 drop=true",
      kLargestSide);
}

// Each GStreamer callback owns a copy of the signal, as it may outlive the peer.
template <class Handler>
void Connect(GstElement* element, const char* name, Handler* handler, const Signal& signal) {
  const auto destroy = [](gpointer data, GClosure*) { delete static_cast<Signal*>(data); };
  g_signal_connect_data(element, name, G_CALLBACK(handler), new Signal(signal), destroy, GConnectFlags{});
}

// `kind` is "offer" or "answer".
void Describe(GstElement* webrtc, const std::string& kind, const Signal& signal) {
  struct Request {
    GstElement* webrtc;  // which answers on its own thread, and so is still there
    std::string kind;
    Signal signal;
  };
  // Runs once the promise is settled, so the wait returns at once. Without a description in the
  // reply nothing is signalled, and the peer ends by Poll's timeout.
  const auto created = [](GstPromise* promise, gpointer data) {
    const Request& request = *static_cast<Request*>(data);
    const bool hasReplied = gst_promise_wait(promise) == GST_PROMISE_RESULT_REPLIED;
    const GstStructure* reply = hasReplied ? gst_promise_get_reply(promise) : nullptr;
    GstWebRTCSessionDescription* description = nullptr;
    if (reply)
      gst_structure_get(reply, request.kind.c_str(), GST_TYPE_WEBRTC_SESSION_DESCRIPTION, &description, nullptr);
    if (!description) return;
    char* sdp = gst_sdp_message_as_text(description->sdp);
    request.signal(request.kind, sdp);  // before the candidates, which the next call begins to gather
    g_free(sdp);
    g_signal_emit_by_name(request.webrtc, "set-local-description", description, nullptr);
    gst_webrtc_session_description_free(description);
  };
  GstPromise* promise = gst_promise_new_with_change_func(created, new Request{webrtc, kind, signal},
                                                         [](gpointer data) { delete static_cast<Request*>(data); });
  g_signal_emit_by_name(webrtc, ("create-" + kind).c_str(), nullptr, promise);
  gst_promise_unref(promise);
}

// The line index can be dropped: SetRemoteDescription accepts a single medium, so Receive passes 0
// with each candidate.
void OnCandidate(GstElement*, guint, const char* candidate, const Signal* signal) {
  (*signal)("candidate", candidate);
}

void OnPadAdded(GstElement*, GstPad* pad, GstElement* depayloader) {
  const gst::Owned<GstPad> sink(gst_element_get_static_pad(depayloader, "sink"));
  if (GST_PAD_IS_SRC(pad)) gst_pad_link(pad, sink.get());
}

}  // namespace

// The signals are connected before the pipeline plays and the offer is requested, or early
// candidates and pads could be missed. `webrtc_` is looked up in `pipeline_`, which must stay
// declared before it.
VideoPeer::VideoPeer(Role role, const MediaNetwork::Settings& settings, Signal signal)
    : role_(role),
      signal_(std::move(signal)),
      size_(settings.size),
      timeoutSeconds_(settings.timeoutSeconds),
      pipeline_(role == Role::Sender ? SenderDescription(settings) : ReceiverDescription()),
      webrtc_(pipeline_.Element("webrtc")) {
  ConfigureIce(settings);
  ConnectSignals();
  pipeline_.SetState(GST_STATE_PLAYING);
  if (role_ == Role::Sender) Describe(webrtc_, "offer", signal_);
}

void VideoPeer::ConfigureIce(const MediaNetwork::Settings& settings) {
  constexpr std::string_view kScheme = "stun:";
  if (settings.iceServer.starts_with(kScheme))
    g_object_set(webrtc_, "stun-server", ("stun://" + settings.iceServer.substr(kScheme.size())).c_str(), nullptr);
  GObject *ice = nullptr, *agent = nullptr;
  g_object_get(webrtc_, "ice-agent", &ice, nullptr);
  if (!ice) throw DataError("there is no ICE agent");
  g_object_get(ice, "agent", &agent, nullptr);
  g_object_set(agent, "upnp", FALSE, "ice-tcp", FALSE, nullptr);  // no ports are opened on the site's router
  // The agent leaves the loopback interface out, but the peers of a service on it are all on this machine.
  gboolean isAdded = FALSE;
  if (settings.signallingUrl.starts_with("ws://127."))
    g_signal_emit_by_name(ice, "add-local-ip-address", "127.0.0.1", &isAdded);
  g_object_unref(agent);
  g_object_unref(ice);
}

void VideoPeer::ConnectSignals() {
  Connect(webrtc_, "on-ice-candidate", OnCandidate, signal_);
  if (role_ == Role::Receiver)
    g_signal_connect(webrtc_, "pad-added", G_CALLBACK(OnPadAdded), pipeline_.Element("video"));
}

// The first description of the expected kind sets the flag, even if it proves unusable; later ones
// are ignored.
void VideoPeer::Receive(const SignallingMessage& message) {
  if (message.kind == "candidate")
    g_signal_emit_by_name(webrtc_, "add-ice-candidate", 0, message.body.c_str());
  else if (message.kind == (role_ == Role::Sender ? "answer" : "offer") && !std::exchange(hasRemoteDescription_, true))
    SetRemoteDescription(message.body);
}

void VideoPeer::SetRemoteDescription(const std::string& sdp) {
  GstSDPMessage* parsed = nullptr;
  hasFailed_ = sdp.empty() || gst_sdp_message_new_from_text(sdp.c_str(), &parsed) != GST_SDP_OK ||
               gst_sdp_message_medias_len(parsed) != 1;
  if (!parsed) return;
  const bool isOffer = role_ == Role::Receiver;
  // The description takes over the parsed message, so it is made even for a rejected one: freeing
  // it frees both.
  GstWebRTCSessionDescription* description =
      gst_webrtc_session_description_new(isOffer ? GST_WEBRTC_SDP_TYPE_OFFER : GST_WEBRTC_SDP_TYPE_ANSWER, parsed);
  if (!hasFailed_) g_signal_emit_by_name(webrtc_, "set-remote-description", description, nullptr);
  gst_webrtc_session_description_free(description);
  // webrtcbin works through its requests in order, so the answer is made with the offer in place.
  if (!hasFailed_ && isOffer) Describe(webrtc_, "answer", signal_);
}

VideoPeer::State VideoPeer::Poll() {
  try {
    pipeline_.Poll();
  } catch (const DataError& error) {
    Log::Warning("[WebRTC] A connection has failed: {}", error.what());
    return State::Failed;
  }
  GstWebRTCPeerConnectionState state{};
  g_object_get(webrtc_, "connection-state", &state, nullptr);
  if (hasFailed_ || state == GST_WEBRTC_PEER_CONNECTION_STATE_FAILED) return State::Failed;
  // The watch restarts at each poll that finds the connection up, so a lost one gets the whole
  // timeout to recover: with 10 seconds, and last seen up at 30, the first poll after 40 reports
  // failure.
  if (state != GST_WEBRTC_PEER_CONNECTION_STATE_CONNECTED)
    return sinceConnected_.Seconds() > timeoutSeconds_ ? State::Failed : State::Connecting;
  sinceConnected_.Restart();
  return State::Connected;
}

// The caps fix the size for the whole connection, so pictures of another size are dropped. The
// buffer is a copy, which the push takes over.
void VideoPeer::SendFrame(const Image& frame) {
  if (Int2(frame.Width(), frame.Height()) != size_) return;
  GstBuffer* buffer = gst_buffer_new_memdup(frame.Pixels().data(), frame.Pixels().size_bytes());
  gst_app_src_push_buffer(GST_APP_SRC(pipeline_.Element("frames")), buffer);
}

std::optional<Image> VideoPeer::TakeFrame() {
  if (role_ != Role::Receiver) return std::nullopt;
  // With a timeout of 0 this does not wait, and gives null when no new picture is there.
  const gst::Owned<GstSample> sample(gst_app_sink_try_pull_sample(GST_APP_SINK(pipeline_.Element("frames")), 0));
  GstVideoInfo info;
  if (!sample || !gst_video_info_from_caps(&info, gst_sample_get_caps(sample.get()))) return std::nullopt;
  Image frame(info.width, info.height);  // rows of four-byte pixels have no padding
  gst_buffer_extract(gst_sample_get_buffer(sample.get()), 0, frame.Pixels().data(), frame.Pixels().size_bytes());
  return frame;
}

}  // namespace engine
