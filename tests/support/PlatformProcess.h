#pragma once

#include <fcntl.h>
#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <stdexcept>
#include <string>
#include <vector>

// The stand-in web platform as a program of its own, on a free port, with the data of tests/platform/data and an empty
// state folder that goes with it. Its account: "ada+test@example.com", password "secret+1 %".
class PlatformProcess {
 public:
  explicit PlatformProcess(std::vector<std::string> options = {},
                           std::filesystem::path data = SOURCE_FOLDER "/tests/platform/data") {
    std::string state = std::filesystem::temp_directory_path() / "platform-XXXXXX";
    if (mkdtemp(state.data()) == nullptr) throw std::runtime_error("no folder for the platform's state");
    state_ = state;
    options.insert(options.begin(), {"--data", data, "--state", state_, "--switches"});
    options_ = std::move(options);
    Start();
  }
  ~PlatformProcess() {
    Stop();
    std::error_code ignored;
    std::filesystem::remove_all(state_, ignored);
  }
  PlatformProcess(const PlatformProcess&) = delete;
  PlatformProcess& operator=(const PlatformProcess&) = delete;

  // "http://127.0.0.1:PORT", another one after each start.
  const std::string& Address() const { return address_; }
  const std::filesystem::path& StateFolder() const { return state_; }

  void Restart() {
    Stop();
    Start();
  }

 private:
  void Start() {
    int output[2];
    if (pipe2(output, O_CLOEXEC) != 0) throw std::runtime_error("no pipe for the platform's address");
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, output[1], STDOUT_FILENO);
    posix_spawn_file_actions_addopen(&actions, STDERR_FILENO, (state_ / "log.txt").c_str(),
                                     O_WRONLY | O_CREAT | O_APPEND, 0600);
    // Through setpriv, so that the platform ends with the thread that made it, also when the tests are killed.
    std::vector<std::string> command{"setpriv", "--pdeathsig", "TERM", BINARY_FOLDER "/bin/platform"};
    std::vector<char*> arguments;
    for (std::string& word : command) arguments.push_back(word.data());
    for (std::string& option : options_) arguments.push_back(option.data());
    arguments.push_back(nullptr);
    const int error = posix_spawnp(&process_, command[0].c_str(), &actions, nullptr, arguments.data(), environ);
    posix_spawn_file_actions_destroy(&actions);
    close(output[1]);
    std::string line;
    char c;
    while (error == 0 && read(output[0], &c, 1) == 1 && c != '\n') line += c;
    close(output[0]);
    constexpr const char* kBegin = "listening on ";
    if (!line.starts_with(kBegin)) throw std::runtime_error("the platform did not start");
    address_ = line.substr(std::char_traits<char>::length(kBegin));
  }

  void Stop() {
    if (process_ <= 0) return;
    kill(process_, SIGTERM);
    waitpid(process_, nullptr, 0);
    process_ = -1;
  }

  std::filesystem::path state_;
  std::vector<std::string> options_;
  std::string address_;
  pid_t process_ = -1;
};
