/*
 * Sends real video frames and connection events between network ends in one process, over local
 * signalling and STUN services. A presenter takes an address, viewers connect to it, and each end
 * queues its events, which the tests take one at a time in their order. Everything runs in the
 * background, so results are polled for with a generous limit. The services choose free ports, and
 * the settings are made from those. The last tests use plain sockets, to play a silent service and
 * a STUN client.
 */
#include "engine/media/webrtc/MediaNetwork.h"

#include <arpa/inet.h>

#include "../../servers/calls/SignallingService.h"
#include "../../servers/calls/StunService.h"
#include "engine/core/Clock.h"

using namespace engine;
using Kind = MediaNetwork::Event::Kind;

namespace {

// The limit is longer than the 80 seconds that the ends are given, so an end's own timeout still
// arrives as an event. The condition runs many times and may have effects, such as sending a
// frame.
bool Eventually(const std::function<bool()>& condition) {
  for (const Stopwatch waited; waited.Seconds() < 90; std::this_thread::sleep_for(std::chrono::milliseconds(30)))
    if (condition()) return true;
  return false;
}

class End {
 public:
  explicit End(MediaNetwork::Settings settings) : network(std::move(settings)) {}

  // TakeEvents may hand over several events at once, so they are kept and given out singly. After
  // the time limit the result is empty, which equals no kind and fails the comparison.
  std::optional<Kind> NextEvent() {
    const auto hasEvent = [this] {
      for (const MediaNetwork::Event& event : network.TakeEvents()) events_.push_back(event.kind);
      return next_ < events_.size();
    };
    return Eventually(hasEvent) ? std::optional(events_[next_++]) : std::nullopt;
  }

  MediaNetwork network;

 private:
  std::vector<Kind> events_;
  size_t next_ = 0;
};

class MediaNetworkTest : public testing::Test {
 protected:
  static constexpr Int2 kSize{321, 181};  // a window's quarter may be odd

  MediaNetwork::Settings At(std::string address, bool isServer) const {
    return {.signallingUrl = fmt::format("ws://127.0.0.1:{}/callapp", signalling->Port()),
            .iceServer = fmt::format("stun:127.0.0.1:{}", stun.Port()),
            .address = std::move(address),
            .isServer = isServer,
            .size = kSize,
            .timeoutSeconds = 80};
  }

  // Red above, and the given blue below.
  static bool Sees(End& viewer, End& presenter, uint8_t blue) {
    Image sent(kSize.x, kSize.y, {0, 0, blue, 255});
    // Half of 321 x 181 pixels is 29050, which ends within row 90. The samples in rows 20 and 160
    // lie far from that edge, where compression blends the colours.
    std::ranges::fill(sent.Pixels().first(sent.Pixels().size() / 2), Color32{220, 0, 0, 255});
    return Eventually([&] {
      // A frame is sent on every try, as early ones may be lost. Callers choose blues more than
      // the tolerance of 20 apart, so an older frame isn't taken for the new one.
      presenter.network.SendFrame([sent] { return sent; });
      const std::optional<Image> seen = viewer.network.TakeFrame();
      return seen && Int2(seen->Width(), seen->Height()) == kSize && std::abs(seen->At(160, 20).r - 220) < 20 &&
             std::abs(seen->At(160, 160).b - blue) < 20;
    });
  }

  // Optional, so that a test can end the service while ends are connected.
  std::optional<calls::SignallingService> signalling{std::in_place, "127.0.0.1", 0};
  const calls::StunService stun{"127.0.0.1", 0};
};

TEST_F(MediaNetworkTest, TwoViewersSeeTheFramesAndAThirdIsTurnedAway) {
  std::optional<End> presenter(At("room", true));
  ASSERT_EQ(presenter->NextEvent(), Kind::ServerInitialised);
  std::optional<End> first(At("room", false)), second(At("room", false));
  // The presenter stands here twice because it gets one event for each of the two viewers.
  for (End* end : {&*first, &*second, &*presenter, &*presenter}) ASSERT_EQ(end->NextEvent(), Kind::NewConnection);
  EXPECT_TRUE(Sees(*first, *presenter, 200));
  EXPECT_TRUE(Sees(*second, *presenter, 60));
  EXPECT_EQ(End(At("room", false)).NextEvent(), Kind::ConnectionFailed);

  first.reset();
  // This is the presenter's next event after the two connections, so the viewer that was turned
  // away has left no trace in its queue.
  EXPECT_EQ(presenter->NextEvent(), Kind::Disconnected);
  EXPECT_TRUE(Sees(*second, *presenter, 140));
  presenter.reset();
  EXPECT_EQ(second->NextEvent(), Kind::Disconnected);
}

TEST_F(MediaNetworkTest, TellsOfAWrongAddressATakenOneAndALostService) {
  End presenter(At("room", true));
  ASSERT_EQ(presenter.NextEvent(), Kind::ServerInitialised);
  EXPECT_EQ(End(At("guess", false)).NextEvent(), Kind::ConnectionFailed);
  EXPECT_EQ(End(At("room", true)).NextEvent(), Kind::ServerInitFailed);
  signalling.reset();
  // Again the next event after the start: the two failed attempts didn't disturb the presenter.
  EXPECT_EQ(presenter.NextEvent(), Kind::ServerClosed);
}

// Gives its port.
uint16_t BindToLoopback(int socket) {
  // The port is left at zero, so the system picks a free one, and getsockname then tells which.
  sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
  socklen_t size = sizeof address;
  EXPECT_EQ(bind(socket, reinterpret_cast<sockaddr*>(&address), size), 0);
  getsockname(socket, reinterpret_cast<sockaddr*>(&address), &size);
  return ntohs(address.sin_port);
}

TEST_F(MediaNetworkTest, GivesUpOnAServiceThatNeverAnswers) {
  const int silent = socket(AF_INET, SOCK_STREAM, 0);
  MediaNetwork::Settings settings{.signallingUrl = fmt::format("ws://127.0.0.1:{}/callapp", BindToLoopback(silent)),
                                  .address = "room",
                                  .timeoutSeconds = 0.2};
  // Nobody accepts. The system still completes the TCP connection, so the client gets through and
  // then waits for a reply that doesn't come.
  listen(silent, 4);
  EXPECT_EQ(End(settings).NextEvent(), Kind::ConnectionFailed);
  settings.isServer = true;
  EXPECT_EQ(End(settings).NextEvent(), Kind::ServerInitFailed);
  close(silent);
}

TEST_F(MediaNetworkTest, StunTellsAPeerItsAddress) {
  const int peer = socket(AF_INET, SOCK_DGRAM, 0);
  // Kept in the form in which the reply carries it, XORed with 0x2112. Its two bytes are compared
  // separately below.
  const int port = BindToLoopback(peer) ^ 0x2112;
  const sockaddr_in service{
      .sin_family = AF_INET, .sin_port = htons(stun.Port()), .sin_addr = {htonl(INADDR_LOOPBACK)}};
  const uint8_t request[] = {0, 1, 0, 0, 0x21, 0x12, 0xa4, 0x42, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12};
  // The first packet is cut off after 7 bytes. The service has to pass over it and still answer
  // the whole request that follows.
  for (const size_t size : {size_t{7}, sizeof request})
    sendto(peer, request, size, 0, reinterpret_cast<const sockaddr*>(&service), sizeof service);
  std::array<uint8_t, 32> response{};
  // Without MSG_DONTWAIT a lost packet would block here for good, and the time limit would have no
  // effect.
  ASSERT_TRUE(Eventually([&] { return recv(peer, response.data(), response.size(), MSG_DONTWAIT) > 0; }));
  EXPECT_THAT(response, testing::ElementsAreArray({1, 1, 0, 12, 0x21,      0x12,       0xa4, 0x42, 1,    2,   3,
                                                   4, 5, 6, 7,  8,         9,          10,   11,   12,   0,   0x20,
                                                   0, 8, 0, 1,  port >> 8, port & 255, 0x5e, 0x12, 0xa4, 0x43}));
  close(peer);
}

}  // namespace
