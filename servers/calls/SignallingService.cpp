/*
 * Relays WebSocket messages between joined clients on a thread of its own. The constructor starts
 * Serve and waits for the port; Serve sets up a GLib main context, the server and a Switchboard,
 * and runs the loop until a stop is requested. The Switchboard joins a client that connects to the
 * one listening at that address, then passes messages between them by id. Its handlers run in the
 * loop's thread, so its map needs no lock.
 */
#include "SignallingService.h"

#include <libsoup/soup.h>

#include <future>

#include "engine/media/webrtc/SignallingMessage.h"

namespace calls {
namespace {

using engine::SignallingMessage;
using Socket = SoupWebsocketConnection;

constexpr size_t kMostClients = 512;
constexpr int kKeepAliveSeconds = 5;

// Peers are kept on both sides: if client 7 has 3 among its peers, client 3 has 7. Part relies on
// this to leave no pointer to a removed socket behind.
class Switchboard {
 public:
  ~Switchboard() {
    while (!clients_.empty()) Remove(clients_.begin()->first);
  }

  void Add(Socket* socket) {
    if (clients_.size() >= kMostClients) return;
    // g_object_ref returns its argument, so the key carries the reference that Remove gives back.
    // Ids count up from 1 and aren't reused, so a message for a peer that has left finds nobody.
    clients_[g_object_ref(socket)].id = ++lastId_;
    soup_websocket_connection_set_max_incoming_payload_size(socket, SignallingMessage::kMaxSize);
    soup_websocket_connection_set_keepalive_interval(socket, kKeepAliveSeconds);
    g_signal_connect(socket, "message", G_CALLBACK(OnMessage), this);
    g_signal_connect(socket, "closed", G_CALLBACK(OnClosed), this);
  }

 private:
  struct Client {
    int id = 0;
    bool hasAsked = false;  // to listen or to connect: once for each WebSocket
    std::string address;    // that it listens at
    std::map<int, Socket*> peers;
  };

  static void OnMessage(Socket* socket, int, GBytes* bytes, Switchboard* self) {
    gsize size = 0;
    const auto* text = static_cast<const char*>(g_bytes_get_data(bytes, &size));
    if (const auto message = SignallingMessage::Read({text, text + size})) self->Receive(socket, *message);
  }
  static void OnClosed(Socket* socket, Switchboard* self) { self->Remove(socket); }

  static void Send(Socket* socket, const SignallingMessage& message) {
    const std::string text = message.Write();
    // A closing socket stays in clients_ until its "closed" signal, but libsoup takes messages
    // only while it's open.
    if (soup_websocket_connection_get_state(socket) == SOUP_WEBSOCKET_STATE_OPEN)
      soup_websocket_connection_send_binary(socket, text.data(), text.size());
  }

  void Receive(Socket* socket, const SignallingMessage& message) {
    Client& client = clients_.at(socket);
    if (message.kind == "listen" || message.kind == "connect") {
      // An empty body uses up the one try too. It must be refused: clients that don't listen have
      // an empty address, and ListenerAt would find them.
      if (std::exchange(client.hasAsked, true) || message.body.empty()) return Send(socket, {"refused"});
      return message.kind == "listen" ? Listen(socket, message.body) : Connect(socket, message.body);
    }
    const auto peer = client.peers.find(message.peer);
    if (peer == client.peers.end()) return;
    if (message.kind == "left") return Part(client, message.peer);
    // The id is turned round: an offer from client 7 for peer 3 reaches client 3 as one from 7.
    if (message.kind == "offer" || message.kind == "answer" || message.kind == "candidate")
      Send(peer->second, {message.kind, client.id, message.body});
  }

  Socket* ListenerAt(const std::string& address) const {
    for (const auto& [socket, client] : clients_)
      if (client.address == address) return socket;
    return nullptr;
  }

  void Listen(Socket* socket, const std::string& address) {
    if (ListenerAt(address)) return Send(socket, {"refused"});
    clients_.at(socket).address = address;
    Send(socket, {"listening"});
  }

  void Connect(Socket* socket, const std::string& address) {
    Socket* listener = ListenerAt(address);
    if (!listener) return Send(socket, {"refused"});
    // With viewer 7 and listener 3, the first round stores 3 with the viewer and tells it so; the
    // second does the reverse.
    for (const auto& [one, other] : {std::pair(socket, listener), std::pair(listener, socket)}) {
      const int id = clients_.at(other).id;
      clients_.at(one).peers[id] = other;
      Send(one, {"joined", id});
    }
  }

  void Part(Client& client, int peer) {
    Socket* other = client.peers.extract(peer).mapped();
    clients_.at(other).peers.erase(client.id);
    Send(other, {"left", client.id});
  }

  // Part needs both entries in clients_, so erasing comes after it. The handlers point to this
  // object and go before the reference, which may be the last.
  void Remove(Socket* socket) {
    Client& client = clients_.at(socket);
    while (!client.peers.empty()) Part(client, client.peers.begin()->first);
    clients_.erase(socket);
    g_signal_handlers_disconnect_by_data(socket, this);
    g_object_unref(socket);
  }

  std::map<Socket*, Client> clients_;
  int lastId_ = 0;
};

// Gives the port, or 0.
int Listen(SoupServer* server, const std::string& address, int port) {
  GSocketAddress* local = g_inet_socket_address_new_from_string(address.c_str(), port);
  if (!local) return 0;
  const bool isListening = soup_server_listen(server, local, SoupServerListenOptions{}, nullptr);
  g_object_unref(local);
  // Tries a free port once: a busy 12776 leads to a call with 0, and a failure there ends the
  // recursion.
  if (!isListening) return port == 0 ? 0 : Listen(server, address, 0);
  GSList* uris = soup_server_get_uris(server);
  port = g_uri_get_port(static_cast<GUri*>(uris->data));
  g_slist_free_full(uris, [](gpointer uri) { g_uri_unref(static_cast<GUri*>(uri)); });
  return port;
}

void Serve(const std::stop_token& stop, const std::string& address, int port, std::promise<int> listening) {
  GMainContext* context = g_main_context_new();
  // Must come before the server is made, which attaches its sources to the thread's default
  // context.
  g_main_context_push_thread_default(context);
  SoupServer* server = soup_server_new(nullptr, nullptr);
  {
    // The block makes the switchboard let go of its sockets while the server and the context still
    // exist.
    Switchboard switchboard;
    const auto add = [](SoupServer*, SoupServerMessage*, const char*, Socket* socket, gpointer board) {
      static_cast<Switchboard*>(board)->Add(socket);
    };
    soup_server_add_websocket_handler(server, "/callapp", nullptr, nullptr, add, &switchboard, nullptr);
    listening.set_value(Listen(server, address, port));
    // The iteration below blocks until something happens, so a stop request has to wake it.
    const std::stop_callback wake(stop, [context] { g_main_context_wakeup(context); });
    while (!stop.stop_requested()) g_main_context_iteration(context, true);
  }
  g_object_unref(server);
  g_main_context_pop_thread_default(context);
  g_main_context_unref(context);
}

}  // namespace

SignallingService::SignallingService(const std::string& address, int port) {
  std::promise<int> listening;
  std::future<int> result = listening.get_future();
  // jthread passes its own stop token as the first argument; its destructor requests the stop and
  // joins.
  thread_ = std::jthread(Serve, address, port, std::move(listening));
  port_ = result.get();
}

}  // namespace calls
