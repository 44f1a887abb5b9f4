/*
 * Runs each session server as a child process tied to the platform by a socket pair. Start
 * launches it, waits for its first line and gives the socket to a watcher thread, which blocks
 * until the socket closes, then reaps the process, marks its entry as ended and reports the
 * session. Ended entries stay in the list until a later Start or the destructor, because
 * destroying an entry joins its thread.
 */
#include "SessionServers.h"

#include <signal.h>
#include <spawn.h>
#include <spdlog/spdlog.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

namespace platform {
namespace {

// With the socket as its standard input and output.
pid_t Launch(const std::string& address, int port, int socket) {
  const std::string program = std::filesystem::read_symlink("/proc/self/exe").replace_filename("session-server");
  std::vector<std::string> words{program, "--address", address, "--port", std::to_string(port), "--supervised"};
  std::vector<char*> arguments;
  // The pointers lead into `words`, which must stay unchanged until the spawn call returns.
  for (std::string& word : words) arguments.push_back(word.data());
  arguments.push_back(nullptr);

  posix_spawn_file_actions_t actions;
  posix_spawn_file_actions_init(&actions);
  posix_spawn_file_actions_adddup2(&actions, socket, STDIN_FILENO);
  posix_spawn_file_actions_adddup2(&actions, socket, STDOUT_FILENO);
  // The actions run in the order they were added, so the socket is closed here only after its two
  // copies exist.
  posix_spawn_file_actions_addclosefrom_np(&actions, STDERR_FILENO + 1);  // the platform's own connections
  pid_t id = -1;
  const int error = posix_spawn(&id, program.c_str(), &actions, nullptr, arguments.data(), environ);
  posix_spawn_file_actions_destroy(&actions);
  return error == 0 ? id : -1;
}

// False when the other end closes first.
bool ReadLine(int socket) {
  for (char letter; TEMP_FAILURE_RETRY(read(socket, &letter, 1)) == 1;)
    if (letter == '\n') return true;
  return false;
}

void Reap(pid_t id, int socket) {
  TEMP_FAILURE_RETRY(waitpid(id, nullptr, 0));
  close(socket);
}

}  // namespace

SessionServers::SessionServers(std::mutex& changes, std::function<void(const std::string&)> ended)
    : changes_(changes), ended_(std::move(ended)) {}

// The lock is released before the entries go: destroying one joins its watcher, which needs the
// lock to finish. `ended` can still be called meanwhile.
SessionServers::~SessionServers() {
  {
    const std::lock_guard lock(changes_);
    KillAll();
  }
  processes_.clear();
}

bool SessionServers::Start(const std::string& session, const std::string& address, int port) {
  processes_.remove_if([](const Process& process) { return process.hasEnded; });
  int sockets[2];
  if (socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, sockets) != 0)
    throw std::runtime_error("There is no socket left for a session server.");
  const pid_t id = Launch(address, port, sockets[1]);
  // With this copy left open, reading the other end would never report that the server has closed
  // its side.
  close(sockets[1]);
  if (id < 0) {
    close(sockets[0]);
    throw std::runtime_error("The program session-server, which belongs beside the platform, can't be started.");
  }
  if (!ReadLine(sockets[0])) {
    Reap(id, sockets[0]);
    return false;
  }
  spdlog::info("Session server {} listens on port {}", id, port);
  // A list never moves its elements, so the watcher's reference holds while other entries come and
  // go.
  Process& process = processes_.emplace_back(Process{.session = session, .id = id, .socket = sockets[0]});
  process.watcher = std::jthread([this, &process] { Watch(process); });
  return true;
}

void SessionServers::Watch(Process& process) {
  while (ReadLine(process.socket)) {
  }
  // Reaped under the lock, so that no signal goes to an id that another process has been given.
  const std::lock_guard lock(changes_);
  Reap(process.id, process.socket);
  process.hasEnded = true;
  spdlog::info("Session server {} has ended", process.id);
  // An exception that left the thread's function would end the whole platform.
  try {
    if (process.session) ended_(*process.session);
  } catch (const std::exception& error) {
    spdlog::error("The end of a session can't be noted: {}", error.what());
  }
}

void SessionServers::Stop(const std::string& session) {
  for (Process& process : processes_) {
    if (process.hasEnded || process.session != session) continue;
    // Without a name the watcher reports nothing. KillAll keeps the name, so those ends are
    // reported.
    process.session.reset();
    kill(process.id, SIGTERM);
  }
}

void SessionServers::KillAll() {
  for (const Process& process : processes_)
    if (!process.hasEnded) kill(process.id, SIGKILL);
}

}  // namespace platform
