/*
 * Streams video one way between a server and its peers, on a single thread that serves a GLib
 * context and polls the peers. Messages from the signalling service create, feed and drop the
 * VideoPeers; what the peers want to send goes through an outbox, which Step empties. Events and
 * frames cross to the caller through Shared, under its mutex. End only marks the work as over and
 * reports it; Run then leaves its loop and clears up.
 */
#include "engine/media/webrtc/MediaNetwork.h"

#include "engine/core/Log.h"
#include "engine/data/DataError.h"
#include "engine/media/webrtc/SignallingClient.h"
#include "engine/media/webrtc/VideoPeer.h"

namespace engine {

using Kind = MediaNetwork::Event::Kind;

struct MediaNetwork::Shared {
  // Takes what is there and leaves `value`, or an empty one, in a single step. The old content is
  // returned, so it is destroyed outside the lock.
  template <class T>
  T Exchange(T Shared::*member, T value = {}) {
    const std::lock_guard lock(mutex);
    return std::exchange(this->*member, std::move(value));
  }

  std::mutex mutex;
  std::vector<Event> events;
  std::function<Image()> outgoing;
  std::optional<Image> incoming;
};

// All of it runs on the network's thread.
class MediaNetwork::Worker {
 public:
  Worker(Settings settings, Shared& shared) : settings_(std::move(settings)), shared_(shared) {}

  void Run(const std::stop_token& stop) {
    constexpr auto kPause = std::chrono::milliseconds(4);
    const std::unique_ptr<GMainContext, void (*)(GMainContext*)> context(g_main_context_new(), g_main_context_unref);
    // Must come before OpenSignalling: asynchronous calls deliver their results to the context
    // that is the thread's default when they start.
    g_main_context_push_thread_default(context.get());
    OpenSignalling();
    while (!stop.stop_requested() && !hasEnded_) {
      while (g_main_context_iteration(context.get(), false)) {
      }
      Step();
      std::this_thread::sleep_for(kPause);
    }
    // The client's destructor still runs this context, so it goes before the context is popped.
    signalling_.reset();
    peers_.clear();
    g_main_context_pop_thread_default(context.get());
  }

 private:
  struct Peer {
    std::unique_ptr<VideoPeer> video;
    bool isConnected = false;
  };
  // What the peers' own threads want sent.
  struct Outbox {
    std::mutex mutex;
    std::vector<SignallingMessage> messages;
  };

  void OpenSignalling() {
    const SignallingMessage request{settings_.isServer ? "listen" : "connect", 0, settings_.address};
    // With an unusable URL `closed` is called while the client is still being built, so End must
    // not touch signalling_. `opened` comes later, from the context.
    signalling_.emplace(settings_.signallingUrl,
                        SignallingClient::Handlers{.opened = [this, request] { signalling_->Send(request); },
                                                   .received = std::bind_front(&Worker::Receive, this),
                                                   .closed = [this] { End(); }});
  }

  void Report(Kind kind, int connection = 0) {
    const std::lock_guard lock(shared_.mutex);
    shared_.events.push_back({kind, connection});
  }

  void Receive(const SignallingMessage& message) {
    if (hasEnded_) return;
    if (message.kind == "refused") return End();
    if (message.kind == "left") return Drop(message.peer);
    if (message.kind == "joined") return AddPeer(message.peer);
    // Only the first such answer is reported.
    if (message.kind == "listening" && settings_.isServer && !std::exchange(isAccepted_, true))
      return Report(Kind::ServerInitialised);
    if (const auto peer = peers_.find(message.peer); peer != peers_.end()) peer->second.video->Receive(message);
  }

  void AddPeer(int id) {
    if (peers_.contains(id)) return;
    // A client takes one peer. A server with mostPeers at 2 turns the third away by telling it
    // that the connection has been left.
    if (std::ssize(peers_) >= (settings_.isServer ? settings_.mostPeers : 1)) return signalling_->Send({"left", id});
    isAccepted_ = true;
    // Captures the outbox instead of the worker, as it is called on the peer's threads, where
    // signalling_ must not be used.
    const auto signal = [outbox = outbox_, id](const std::string& kind, const std::string& body) {
      const std::lock_guard lock(outbox->mutex);
      outbox->messages.push_back({kind, id, body});
    };
    try {
      const auto role = settings_.isServer ? VideoPeer::Role::Sender : VideoPeer::Role::Receiver;
      peers_.emplace(id, Peer{std::make_unique<VideoPeer>(role, settings_, signal)});
    } catch (const DataError& error) {
      Log::Warning("[WebRTC] Video can't be streamed: {}", error.what());
      // The peer was never added, so a server sends "left" without reporting a disconnection, and
      // a client ends with ConnectionFailed.
      Drop(id);
    }
  }

  void Drop(int id) {
    // A client has nothing left to do without its one peer.
    if (!settings_.isServer) return End();
    signalling_->Send({"left", id});
    // Disconnected answers an earlier NewConnection; a peer that never got that far goes without
    // an event.
    if (const auto peer = peers_.extract(id); peer && peer.mapped().isConnected) Report(Kind::Disconnected, id);
  }

  // Leaves peers_ and signalling_ in place, because it can be called from a signalling callback or
  // from within the loop over the peers. A client that had a connection reports just its
  // Disconnected.
  void End() {
    if (std::exchange(hasEnded_, true)) return;
    bool hadConnection = false;
    for (const auto& [id, peer] : peers_) {
      if (peer.isConnected) Report(Kind::Disconnected, id);
      hadConnection |= peer.isConnected;
    }
    if (settings_.isServer)
      Report(isAccepted_ ? Kind::ServerClosed : Kind::ServerInitFailed);
    else if (!hadConnection)
      Report(Kind::ConnectionFailed);
  }

  void Step() {
    // The age counts from the start of the worker and no longer matters once the service has
    // accepted it.
    if (!isAccepted_ && age_.Seconds() > settings_.timeoutSeconds) End();
    if (hasEnded_) return;
    std::unique_lock lock(outbox_->mutex);
    // Swapped out under the lock and sent without it, so that the peers' threads hardly wait.
    const std::vector<SignallingMessage> messages = std::exchange(outbox_->messages, {});
    lock.unlock();
    for (const SignallingMessage& message : messages) signalling_->Send(message);
    PassFrames();
    WatchPeers();
  }

  void PassFrames() {
    const std::function<Image()> makeFrame = shared_.Exchange(&Shared::outgoing);
    // Made once for all peers, and outside the lock of Shared. A client discards the function
    // uncalled.
    const Image outgoing = makeFrame && settings_.isServer ? makeFrame() : Image();
    for (const auto& [id, peer] : peers_) {
      if (!peer.isConnected) continue;
      if (!outgoing.IsEmpty()) peer.video->SendFrame(outgoing);
      // Replaces a picture the caller has not taken yet: only the newest is kept.
      if (std::optional<Image> frame = peer.video->TakeFrame()) shared_.Exchange(&Shared::incoming, std::move(frame));
    }
  }

  void WatchPeers() {
    for (auto& [id, peer] : peers_) {
      const VideoPeer::State state = peer.video->Poll();
      // Dropping changes the map under this loop, so it must return; the other peers are polled at
      // the next step.
      if (state == VideoPeer::State::Failed) return Drop(id);
      if (state == VideoPeer::State::Connected && !std::exchange(peer.isConnected, true))
        Report(Kind::NewConnection, id);
    }
  }

  const Settings settings_;
  Shared& shared_;
  const std::shared_ptr<Outbox> outbox_ = std::make_shared<Outbox>();
  std::optional<SignallingClient> signalling_;
  std::map<int, Peer> peers_;
  Stopwatch age_;
  bool isAccepted_ = false;  // by the signalling service
  bool hasEnded_ = false;
};

// The thread refers to the Shared behind shared_, which is declared before thread_ and so outlives
// it.
MediaNetwork::MediaNetwork(Settings settings)
    : shared_(std::make_unique<Shared>()),
      thread_([settings = std::move(settings), &shared = *shared_](const std::stop_token& stop) {
        Worker(settings, shared).Run(stop);
      }) {}

MediaNetwork::~MediaNetwork() = default;

std::vector<MediaNetwork::Event> MediaNetwork::TakeEvents() {
  return shared_->Exchange(&Shared::events);
}

// Replaces a function that has not been called yet, so a slow network skips frames instead of
// queueing them.
void MediaNetwork::SendFrame(std::function<Image()> frame) {
  shared_->Exchange(&Shared::outgoing, std::move(frame));
}

std::optional<Image> MediaNetwork::TakeFrame() {
  return shared_->Exchange(&Shared::incoming);
}

}  // namespace engine
