#pragma once

#include <algorithm>
#include <string>
#include <thread>

#include <httplib.h>

// A web server that answers every GET with a file of the given size, from memory.
class FileServer {
 public:
  explicit FileServer(size_t bytes) : piece_(1 << 20, 'x') {
    server_.Get(".*", [this, bytes](const httplib::Request&, httplib::Response& response) {
      if (bytes == 0) return;  // an empty reply
      response.set_content_provider(bytes, "application/octet-stream",
                                    [this](size_t, size_t left, httplib::DataSink& sink) {
                                      return sink.write(piece_.data(), std::min(left, piece_.size()));
                                    });
    });
    server_.set_keep_alive_timeout(1);  // its end waits for that
    port_ = server_.bind_to_any_port("127.0.0.1");
    thread_ = std::thread([this] { server_.listen_after_bind(); });
  }
  ~FileServer() {
    server_.stop();
    thread_.join();
  }
  std::string Address() const { return "http://127.0.0.1:" + std::to_string(port_); }

 private:
  std::string piece_;
  httplib::Server server_;
  int port_;
  std::thread thread_;
};
