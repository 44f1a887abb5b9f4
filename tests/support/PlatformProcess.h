#pragma once

#include <arpa/inet.h>
#include <fcntl.h>
#include <signal.h>
#include <spawn.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <stdexcept>
#include <string>
#include <vector>

#include <fmt/format.h>

#include "TempFolder.h"

// The stand-in web platform as a program of its own, on a free port, with the data of tests/platform/data and an empty
// state folder that goes with it.
class PlatformProcess {
 public:
  static constexpr const char *kUser = "ada+test@example.com", *kPassword = "secret+1 %";  // its account

  explicit PlatformProcess(std::vector<std::string> options = {},
                           std::filesystem::path data = SOURCE_FOLDER "/tests/platform/data") {
    options.insert(options.begin(), {"--data", data, "--state", state_.Path(), "--switches", "--call-ports", "none"});
    options_ = std::move(options);
    Start();
  }
  ~PlatformProcess() { Stop(); }
  PlatformProcess(const PlatformProcess&) = delete;
  PlatformProcess& operator=(const PlatformProcess&) = delete;

  // With the data and models that `./run` serves. Its account: "demo@example.com", password "brindlow".
  static PlatformProcess WithSamples() {
    return PlatformProcess({"--files", BINARY_FOLDER "/samples", "--call-ports", "free"},
                           SOURCE_FOLDER "/servers/platform/data");
  }

  // "http://127.0.0.1:PORT", another one after each start.
  const std::string& Address() const { return address_; }
  const std::filesystem::path& StateFolder() const { return state_.Path(); }

  void Restart() {
    Stop();
    Start();
  }

  void Stop() {
    if (process_ <= 0) return;
    kill(process_, SIGTERM);
    waitpid(process_, nullptr, 0);
    process_ = -1;
  }

  // After Stop: again at the same address, with its uploads but without its switches and sign-ins.
  void Resume() {
    if (process_ <= 0) Start({"--port", std::to_string(Port())});
  }

  // Makes it misbehave: ("delay", "500"). `platform --help` lists the switches. Throws for an unknown one.
  void SetSwitch(const std::string& name, const std::string& value) const {
    const std::string switches = PostSwitches(Escaped(name) + "=" + Escaped(value));
    const bool isOrder = name == "expire-sessions" || name == "kill-sessions";
    if (!isOrder && switches.find("\n" + name + "=") == std::string::npos)
      throw std::runtime_error("the platform has no switch \"" + name + "\"");
  }

  // One of the site's preferences, as clients get it the next time they ask.
  void SetPreference(const std::string& name, const std::string& value) const {
    PostSwitches("preference=" + Escaped(name) + "&value=" + Escaped(value));
  }

 private:
  uint16_t Port() const { return static_cast<uint16_t>(std::stoi(address_.substr(address_.rfind(':') + 1))); }

  static std::string Escaped(const std::string& text) {
    std::string escaped;
    for (const unsigned char c : text) escaped += fmt::format("%{:02X}", c);
    return escaped;
  }

  // Gives the whole reply.
  std::string PostSwitches(const std::string& form) const {
    const std::string request = fmt::format(
        "POST /_stand-in/switches HTTP/1.1\r\nHost: 127.0.0.1\r\nConnection: close\r\n"
        "Content-Type: application/x-www-form-urlencoded\r\nContent-Length: {}\r\n\r\n{}",
        form.size(), form);
    const sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(Port()), .sin_addr = {htonl(INADDR_LOOPBACK)}};
    const int connection = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    std::string reply;
    if (connect(connection, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0 &&
        send(connection, request.data(), request.size(), MSG_NOSIGNAL) > 0) {
      char piece[1024];
      for (ssize_t size; (size = recv(connection, piece, sizeof piece, 0)) > 0;) reply.append(piece, size);
    }
    close(connection);
    if (!reply.starts_with("HTTP/1.1 200")) throw std::runtime_error("the platform refused the switch: " + reply);
    return reply;
  }

  void Start(std::vector<std::string> moreOptions = {}) {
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
    for (std::string& option : moreOptions) arguments.push_back(option.data());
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

  const TempFolder state_;
  std::vector<std::string> options_;
  std::string address_;
  pid_t process_ = -1;
};
