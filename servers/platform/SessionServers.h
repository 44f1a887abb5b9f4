#pragma once

#include <sys/types.h>

#include <functional>
#include <list>
#include <mutex>
#include <optional>
#include <string>
#include <thread>

namespace platform {

// The processes of the program `session-server`, which lies beside the platform: one for each running session. Each
// holds a socket to the platform and ends when that closes, so none outlives the platform, however that ends.
class SessionServers {
 public:
  // `ended` gets the name of a session whose server has ended, unless by Stop. It is called on another thread with
  // `changes` locked, as must be the operations below.
  SessionServers(std::mutex& changes, std::function<void(const std::string&)> ended);
  ~SessionServers();

  // False when the server could not listen there. Throws when the program is missing.
  bool Start(const std::string& session, const std::string& address, int port);
  void Stop(const std::string& session);  // its users are notified
  void KillAll();                         // as a crash would

 private:
  struct Process {
    std::optional<std::string> session;  // none once it has been stopped
    pid_t id;
    int socket;
    bool hasEnded = false;
    std::jthread watcher;
  };
  void Watch(Process& process);

  std::mutex& changes_;
  std::function<void(const std::string&)> ended_;
  std::list<Process> processes_;
};

}  // namespace platform
