// The presenter's frames while two viewers watch a model.
#include "collaboration/sessions/presenterview/PresenterViewManager.h"
#include "collaboration/sessions/presenterview/WebRTCNetworkManager.h"
#include "engine/media/webrtc/MediaNetwork.h"
#include "engine/render/Screen.h"
#include "MeasuredProgram.h"
#include "web/PreferenceManager.h"

using namespace brindlow;
using namespace engine;

FIGURES(Stream, {"stream.frame", "ms", 6}) {
  bench::MeasuredProgram program(bench::MeasuredProgram::Eyes::Two);
  program.Play(R"(allow error "Attempting WebRTC"
                  include create-session off
                  include choose-model "Gear drive GU 250"
                  click "ModelOverlay > Visualisation"
                  include place-model)");
  auto& stream = *PresenterViewManager::Instance->Owner().Get<WebRTCNetworkManager>();
  Screen::Size = {2000, 2000};  // one of the measured eyes
  stream.ConnectToNetwork(true, "bench", 0, 0);
  // The server has to be established first, because the viewers below connect to it over its
  // signalling port.
  program.Driver().WaitFor(
      "the server", [&] { return stream.WebRTCServerState() == WebRTCNetworkManager::ServerState::Established; }, 60);

  const std::string port = PreferenceManager::Instance().StringValue("PresenterViewSignallingPort", "");
  // The viewers name the same address, "bench", that the presenter connected under above.
  const MediaNetwork::Settings settings{.signallingUrl = "ws://127.0.0.1:" + port + "/callapp", .address = "bench"};
  MediaNetwork viewers[] = {MediaNetwork(settings), MediaNetwork(settings)};
  const auto watch = [&](int frames) {
    // The counts start from zero in each call, so frames seen while warming up don't shorten the
    // measured watch.
    int seen[] = {0, 0};
    const auto haveSeen = [&] {
      // A check takes at most one frame from each viewer, as has_value() adds 0 or 1.
      for (int i = 0; i < 2; ++i) seen[i] += viewers[i].TakeFrame().has_value();
      // The slower viewer decides: with 150 and 149 frames seen, the wait goes on.
      return std::min(seen[0], seen[1]) >= frames;
    };
    program.Driver().WaitFor("video at both viewers", haveSeen, 60);
  };
  // Ten frames at both viewers get the video going, so the cost of connecting stays out of the
  // figure.
  watch(10);
  bench::Report("stream.frame", program.LongestFrame([&] { watch(150); }));
}
