#pragma once

#include <memory>
#include <string>

#include "Platform.h"

namespace httplib {
class Server;
struct Request;
struct Response;
class ContentReader;
}  // namespace httplib

namespace platform {

struct Route;

struct ServerOptions {
  std::string address = "127.0.0.1";
  int port = 0;             // 0: a free one
  std::string certificate;  // with the key: HTTPS
  std::string key;
  bool hasSwitches = false;  // the address that changes the switches, for this machine only
};

// The platform's HTTP server: parses requests, checks who sends them and passes them to the endpoints.
class Server {
 public:
  Server(Platform& platform, ServerOptions options);
  ~Server();

  // The address to reach the server at. Throws when it can't listen there.
  std::string Bind();
  // Answers requests until the program ends.
  void Run();

 private:
  void Handle(const httplib::Request& received, httplib::Response& response, const httplib::ContentReader* reader);
  Reply Answer(Request& request, const httplib::Request& received, const httplib::ContentReader* reader);
  // The route that the request is for, unless it is refused.
  const Route& Admit(Request& request, const httplib::Request& received);
  Reply ChangeSwitches(const Request& request, const httplib::Request& received);

  Platform& platform_;
  ServerOptions options_;
  std::unique_ptr<httplib::Server> server_;
};

}  // namespace platform
