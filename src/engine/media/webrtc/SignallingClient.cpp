/*
 * Carries SignallingMessages over a WebSocket with libsoup and reports to its handlers from the
 * thread's default GLib context. The constructor starts connecting; OnConnected then hooks up the
 * socket's signals and calls `opened`. Creation, use and destruction belong on one thread with the
 * same default context, because the destructor runs that context itself.
 */
#include "engine/media/webrtc/SignallingClient.h"

namespace engine {

SignallingClient::SignallingClient(const std::string& url, Handlers handlers) : handlers_(std::move(handlers)) {
  SoupMessage* request = soup_message_new(SOUP_METHOD_GET, url.c_str());
  // The URL could not be parsed. `closed` is then called before the constructor has returned.
  if (!request) {
    handlers_.closed();
    return;
  }
  isConnecting_ = true;
  soup_session_websocket_connect_async(session_, request, nullptr, nullptr, G_PRIORITY_DEFAULT, cancel_, OnConnected,
                                       this);
  g_object_unref(request);
}

SignallingClient::~SignallingClient() {
  // The pending connection holds a pointer to this object, so the loop below waits until
  // OnConnected has run; cancelling makes that quick.
  g_cancellable_cancel(cancel_);
  while (isConnecting_) g_main_context_iteration(g_main_context_get_thread_default(), true);
  if (socket_) {
    // Comes before closing, so that no handler is called from here on.
    g_signal_handlers_disconnect_by_data(socket_, this);
    if (soup_websocket_connection_get_state(socket_) == SOUP_WEBSOCKET_STATE_OPEN)
      soup_websocket_connection_close(socket_, SOUP_WEBSOCKET_CLOSE_NORMAL, nullptr);
    // Gives the closing message a chance to go out, without waiting for the other side to answer.
    while (g_main_context_iteration(g_main_context_get_thread_default(), false)) {
    }
    g_object_unref(socket_);
  }
  g_object_unref(cancel_);
  g_object_unref(session_);
}

// Without an open socket the message is dropped silently.
void SignallingClient::Send(const SignallingMessage& message) {
  if (socket_ && soup_websocket_connection_get_state(socket_) == SOUP_WEBSOCKET_STATE_OPEN)
    soup_websocket_connection_send_binary(socket_, message.Write().data(), message.Write().size());
}

void SignallingClient::OnConnected(GObject*, GAsyncResult* result, gpointer data) {
  auto* self = static_cast<SignallingClient*>(data);
  self->isConnecting_ = false;
  self->socket_ = soup_session_websocket_connect_finish(self->session_, result, nullptr);
  // Cancelled means that the destructor is waiting: it releases the socket, if there is one, and
  // the handlers stay silent.
  if (g_cancellable_is_cancelled(self->cancel_)) return;
  if (!self->socket_) return self->handlers_.closed();
  soup_websocket_connection_set_max_incoming_payload_size(self->socket_, SignallingMessage::kMaxSize);
  g_signal_connect(self->socket_, "message", G_CALLBACK(OnMessage), self);
  g_signal_connect(self->socket_, "closed", G_CALLBACK(OnClosed), self);
  self->handlers_.opened();
}

void SignallingClient::OnMessage(SoupWebsocketConnection*, int, GBytes* bytes, SignallingClient* self) {
  gsize size = 0;
  const auto* text = static_cast<const char*>(g_bytes_get_data(bytes, &size));
  // The bytes have no terminating zero, so the size bounds the text. What can't be read as a
  // message is ignored.
  if (const auto message = SignallingMessage::Read({text, text + size})) self->handlers_.received(*message);
}

void SignallingClient::OnClosed(SoupWebsocketConnection*, SignallingClient* self) {
  self->handlers_.closed();
}

}  // namespace engine
