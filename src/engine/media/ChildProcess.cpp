/*
 * Runs a program with its output on a pipe and collects the text under limits of time, size and
 * memory. Run polls in short turns so that it can notice cancellation between them. Leaving early
 * by an exception destroys Running, which kills the program and reaps it.
 */
#include "engine/media/ChildProcess.h"

#include <fcntl.h>
#include <poll.h>
#include <signal.h>
#include <spawn.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/core/Tasks.h"
#include "engine/data/DataError.h"

namespace engine {
namespace {

constexpr int kPollMilliseconds = 20;

// A running program and the pipe of its output. Kills it if it has not ended.
class Running {
 public:
  explicit Running(std::vector<std::string> command) {
    int ends[2];
    // Close-on-exec keeps both ends out of other programs started meanwhile; the copy made as
    // standard output loses the flag and stays open.
    if (pipe2(ends, O_CLOEXEC) != 0) throw DataError(std::strerror(errno));
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, ends[1], STDOUT_FILENO);
    posix_spawn_file_actions_addopen(&actions, STDIN_FILENO, "/dev/null", O_RDONLY, 0);
    posix_spawn_file_actions_addopen(&actions, STDERR_FILENO, "/dev/null", O_WRONLY, 0);
    posix_spawn_file_actions_addclosefrom_np(&actions, STDERR_FILENO + 1);
    std::vector<char*> arguments;
    for (std::string& word : command) arguments.push_back(word.data());
    arguments.push_back(nullptr);
    const int error = posix_spawnp(&process_, arguments[0], &actions, nullptr, arguments.data(), environ);
    posix_spawn_file_actions_destroy(&actions);
    // While this process held the writing end, read would never report the end of the output.
    close(ends[1]);
    output_ = ends[0];
    if (error == 0) return;
    // The destructor doesn't run when a constructor throws, so the pipe is closed by hand.
    close(output_);
    throw DataError(fmt::format("{} can't be started: {}", command[0], std::strerror(error)));
  }
  Running(const Running&) = delete;
  ~Running() {
    if (output_ >= 0) close(output_);
    // Without a status the program hasn't been reaped, so its process id can't have passed to
    // another one.
    if (!status_ && kill(process_, SIGKILL) == 0) waitpid(process_, nullptr, 0);
  }

  void LimitMemory(size_t bytes) {
    const rlimit limit{bytes, bytes};
    prlimit(process_, RLIMIT_AS, &limit, nullptr);
  }

  // Waits briefly for output. False once the program has ended and all its output has been read.
  bool Read(std::string& text) {
    pollfd wanted{output_, POLLIN, 0};
    // poll ignores a negative descriptor, so once the output is closed this is just a 1 ms pause
    // between checks for the exit.
    if (poll(&wanted, 1, output_ >= 0 ? kPollMilliseconds : 1) > 0) {
      char block[1 << 16];
      const ssize_t count = read(output_, block, sizeof block);
      if (count > 0) text.append(block, static_cast<size_t>(count));
      if (count == 0) close(std::exchange(output_, -1));
    }
    int status = 0;
    // The exit is looked for only after the output has ended, so no text is lost. The call that
    // returns false therefore adds none, and Run has checked the size of everything it returns.
    if (output_ < 0 && waitpid(process_, &status, WNOHANG) == process_) status_ = status;
    return !status_;
  }

  // Death by a signal counts as failure too.
  bool HasSucceeded() const { return status_ && WIFEXITED(*status_) && WEXITSTATUS(*status_) == 0; }

 private:
  pid_t process_ = -1;
  int output_ = -1;
  std::optional<int> status_;
};

}  // namespace

std::string ChildProcess::Run(std::stop_token cancel) const {
  assert(!command.empty());
  Running running(command);
  running.LimitMemory(mostMemoryBytes);
  std::string output;
  const Stopwatch watch;
  while (running.Read(output)) {
    if (cancel.stop_requested() || AreJobsEnding()) throw Cancelled();
    if (watch.Seconds() > timeoutSeconds) throw DataError(command[0] + " took too long");
    if (output.size() > mostOutputBytes) throw DataError(command[0] + " gave too much data");
  }
  if (!running.HasSucceeded()) throw DataError(command[0] + " failed");
  return output;
}

}  // namespace engine
