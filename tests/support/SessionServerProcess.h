/*
 * Spawns the server with one end of a socket pair as its input and output, and keeps the other
 * end. The constructor returns only once the server has printed its port; the destructor closes
 * the socket, then waits without limit for the process to end.
 */
#pragma once

#include <fcntl.h>
#include <signal.h>
#include <spawn.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <ctime>
#include <stdexcept>
#include <string>

// The session server as a program of its own, on a free port of the loopback address. It ends with the test.
class SessionServerProcess {
 public:
  explicit SessionServerProcess(const char* lingerSeconds = "600") {
    int sockets[2];
    if (socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, sockets) != 0) throw std::runtime_error("no socket pair");
    socket_ = sockets[0];
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, sockets[1], STDIN_FILENO);
    posix_spawn_file_actions_adddup2(&actions, sockets[1], STDOUT_FILENO);
    posix_spawn_file_actions_addopen(&actions, STDERR_FILENO, "/dev/null", O_WRONLY, 0);
    const char* arguments[] = {BINARY_FOLDER "/bin/session-server", "--supervised", "--linger", lingerSeconds, nullptr};
    posix_spawn(&process_, arguments[0], &actions, nullptr, const_cast<char**>(arguments), environ);
    posix_spawn_file_actions_destroy(&actions);
    // With this copy gone, the socket reports its end once the server's copies are closed. The
    // loop below and HasEnded() rely on that.
    close(sockets[1]);
    std::string line;
    for (char c; read(socket_, &c, 1) == 1 && c != '\n';) line += c;
    if (!line.starts_with("listening on ")) throw std::runtime_error("the session server did not start");
    // The port follows the last colon: "listening on host:4000" gives 4000.
    port_ = static_cast<uint16_t>(std::stoi(line.substr(line.rfind(':') + 1)));
  }
  ~SessionServerProcess() {
    close(socket_);
    waitpid(process_, nullptr, 0);
  }
  SessionServerProcess(const SessionServerProcess&) = delete;
  SessionServerProcess& operator=(const SessionServerProcess&) = delete;

  uint16_t Port() const { return port_; }
  // The process is reaped only in the destructor, so until then its id can't pass to another
  // process.
  void Signal(int signal) const { kill(process_, signal); }
  bool HasEnded() const {
    char c;
    // Zero means that the other end is closed; while the server runs and prints nothing, recv()
    // gives -1.
    return recv(socket_, &c, 1, MSG_DONTWAIT) == 0;
  }

  // Of all its threads.
  double ProcessorSeconds() const {
    clockid_t clock;
    timespec time;
    if (clock_getcpuclockid(process_, &clock) != 0 || clock_gettime(clock, &time) != 0)
      throw std::runtime_error("the session server has ended");
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
  }

 private:
  pid_t process_ = -1;
  int socket_ = -1;
  uint16_t port_ = 0;
};
