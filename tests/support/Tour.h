#pragma once

#include <fcntl.h>
#include <poll.h>
#include <sys/prctl.h>

#include <iostream>
#include <list>
#include <optional>

#include "FileMicrophone.h"
#include "TourStage.h"

// Plays a script against the whole program, in a process of its own, and a fresh stand-in platform. Starts and restarts
// the programs that the script asks for, each with the given command line options. The script "-" is standard input.
class Tour {
 public:
  struct LongestFrame {
    double milliseconds = 0;
    std::string program, phases;
  };

  Tour(const std::filesystem::path& script, std::vector<std::string> options)
      : script_(script),
        name_(script == "-" ? "live" : script.stem()),
        parts_(script == "-" ? std::filesystem::absolute(SOURCE_FOLDER "/assets/tours/parts")
                             : script.parent_path() / "parts"),
        pictures_(std::filesystem::absolute(BINARY_FOLDER) / "pictures" / name_),
        options_(std::move(options)) {
    std::filesystem::remove_all(pictures_);
  }

  ~Tour() {
    for (const Program& program : programs_) {
      kill(program.process, SIGKILL);
      waitpid(program.process, nullptr, 0);
    }
  }

  PlatformProcess& Platform() { return stage_.Platform(); }
  // What the programs print is added to this file, in place of the console.
  void LogTo(const std::filesystem::path& file) {
    std::filesystem::create_directories(file.parent_path());
    log_ = file;
  }
  // With the option --script-measured: one for each program that has come to its script's end or to a restart.
  const std::vector<LongestFrame>& LongestFrames() const { return longestFrames_; }

  // Until all programs have ended well, or one has not. A script on standard input goes on without that one.
  bool Run() {
    bool hasPassed = true;
    Start(programs_.emplace_back(Program{.name = name_, .script = script_}));
    while (!programs_.empty() && (hasPassed || script_ == "-")) {
      std::vector<pollfd> sockets;
      for (const Program& program : programs_) sockets.push_back({.fd = program.socket, .events = POLLIN});
      poll(sockets.data(), sockets.size(), -1);
      auto program = programs_.begin();
      for (const pollfd& socket : sockets) {
        const auto current = program++;
        if (socket.revents && !Serve(*current) && !Finish(current)) hasPassed = false;
      }
    }
    return hasPassed;
  }

 private:
  // One of the tour's programs, through all its restarts.
  struct Program {
    std::string name;
    std::filesystem::path script;
    pid_t process = -1;
    int socket = -1;  // its script's requests
    int restarts = 0;
    bool wantsRestart = false;
    bool wasKilled = false;  // by another program's script
  };

  void Start(Program& program) {
    int ends[2];
    if (socketpair(AF_UNIX, SOCK_SEQPACKET | SOCK_CLOEXEC, 0, ends) != 0) throw std::runtime_error("no socket");
    program.process = fork();
    if (program.process < 0) throw std::runtime_error("no process");
    if (program.process == 0) Become(program, dup(ends[1]));
    close(ends[1]);
    program.socket = ends[0];
  }

  [[noreturn]] void Become(const Program& program, int socket) {
    const std::filesystem::path binary = std::filesystem::absolute(BINARY_FOLDER "/bin/brindlow-xr");
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    for (const auto& [name, value] : stage_.EnvironmentOf(program.name)) setenv(name.c_str(), value.c_str(), 1);
    if (microphone_) microphone_->Choose();
    if (!log_.empty()) {
      const int log = open(log_.c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0644);
      if (log < 0 || dup2(log, STDOUT_FILENO) < 0 || dup2(log, STDERR_FILENO) < 0) _exit(1);
    }
    // If an option is given twice, the later one counts.
    std::vector<std::string> command{binary, "--pictures", pictures_};
    command.insert(command.end(), options_.begin(), options_.end());
    command.insert(command.end(),
                   {"--no-display", "--platform", stage_.Platform().Address(), "--script", program.script,
                    "--script-host", std::to_string(socket), "--script-restarts", std::to_string(program.restarts)});
    std::vector<char*> arguments;
    for (std::string& word : command) arguments.push_back(word.data());
    arguments.push_back(nullptr);
    if (chdir(stage_.HomeOf(program.name).c_str()) == 0) execv(binary.c_str(), arguments.data());
    std::perror(binary.c_str());
    _exit(1);
  }

  // Answers one request. False when the program has ended instead.
  bool Serve(Program& program) {
    std::string packet(1 << 16, '\0');
    const ssize_t size = recv(program.socket, packet.data(), packet.size() - 1, 0);
    if (size <= 0) return false;
    std::vector<std::string> request;
    for (ssize_t at = 0; at < size; at += std::ssize(request.back()) + 1) request.emplace_back(packet.c_str() + at);
    const std::string answer = Answer(program, request);
    send(program.socket, answer.c_str(), answer.size() + 1, MSG_NOSIGNAL);
    return true;
  }

  std::string Answer(Program& program, const std::vector<std::string>& request) {
    if (request[0] == "restart") {
      program.wantsRestart = true;
    } else if (request[0] == "start") {
      const std::string& name = request.at(1);
      if (std::ranges::count(programs_, name, &Program::name)) return "\"" + name + "\" is running already";
      Start(programs_.emplace_back(Program{.name = name, .script = parts_ / (name + ".script")}));
    } else if (request[0] == "longest frame") {
      longestFrames_.push_back({std::stod(request.at(1)), program.name, request.at(2)});
    } else if (request[0] == "microphone") {
      if (!microphone_) microphone_.emplace(ToneAfter(0, 30));
    } else if (request[0] == "kill") {
      const auto victim = std::ranges::find(programs_, request.at(1), &Program::name);
      if (victim == programs_.end()) return "\"" + request.at(1) + "\" is not running";
      victim->wasKilled = kill(victim->process, SIGKILL) == 0;
    } else {
      return stage_.Answer(program.name, request);
    }
    return "";
  }

  // Of a program that has ended: whether it ended well.
  bool Finish(std::list<Program>::iterator program) {
    int status = 0;
    waitpid(program->process, &status, 0);
    close(program->socket);
    std::string fault = ErrorAtExit(*program);
    if (status != 0 && !(program->wasKilled && WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL))
      fault = WIFSIGNALED(status) ? strsignal(WTERMSIG(status)) : fmt::format("exit code {}", WEXITSTATUS(status));
    if (!fault.empty()) fmt::print(stderr, "tour: \"{}\" failed: {}\n", program->name, fault);
    const bool isInput = program->script == "-", hasCrashed = isInput && WIFSIGNALED(status);
    if (hasCrashed) std::cout << "failed: the program has crashed, and starts again" << std::endl;
    if (std::exchange(program->wantsRestart, false) ? isInput || fault.empty() : hasCrashed) {
      program->restarts++;
      Start(*program);
    } else {
      programs_.erase(program);
    }
    return fault.empty();
  }

  // An error logged while the program shut down, when the script could no longer see it.
  std::string ErrorAtExit(const Program& program) const {
    constexpr size_t kLevel = sizeof "2026-01-01 00:00:00.000" - 1;
    std::ifstream log(stage_.HomeOf(program.name) / "Brindlow XR/log.txt");
    bool hasEnded = false;
    for (std::string line; std::getline(log, line);) {
      if (hasEnded && line.size() > kLevel && line.compare(kLevel, 3, " E ") == 0) return line;
      hasEnded |= line.ends_with("[Driver] The script has ended");
    }
    return "";
  }

  const std::filesystem::path script_, name_, parts_, pictures_;
  std::filesystem::path log_;
  const std::vector<std::string> options_;
  std::optional<FileMicrophone> microphone_;  // of programs that are started from now on
  TourStage stage_;
  std::list<Program> programs_;
  std::vector<LongestFrame> longestFrames_;
};
