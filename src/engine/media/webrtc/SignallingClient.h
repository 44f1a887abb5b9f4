#pragma once

#include <libsoup/soup.h>

#include <functional>
#include <string>

#include "engine/media/webrtc/SignallingMessage.h"

namespace engine {

// The WebSocket to the signalling service. It belongs to the thread-default GLib context of its maker.
class SignallingClient {
 public:
  struct Handlers {
    std::function<void()> opened;
    std::function<void(const SignallingMessage&)> received;
    std::function<void()> closed;  // also when it never opened
  };

  SignallingClient(const std::string& url, Handlers handlers);
  ~SignallingClient();  // runs the context until an attempt to connect has ended; calls no handler
  SignallingClient(const SignallingClient&) = delete;

  void Send(const SignallingMessage& message);

 private:
  static void OnConnected(GObject*, GAsyncResult* result, gpointer self);
  static void OnMessage(SoupWebsocketConnection*, int type, GBytes* bytes, SignallingClient* self);
  static void OnClosed(SoupWebsocketConnection*, SignallingClient* self);

  Handlers handlers_;
  SoupSession* session_ = soup_session_new_with_options("proxy-resolver", nullptr, nullptr);
  GCancellable* cancel_ = g_cancellable_new();
  SoupWebsocketConnection* socket_ = nullptr;
  bool isConnecting_ = false;
};

}  // namespace engine
