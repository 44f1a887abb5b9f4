// tour NAME | FILE.script [options of the program]: plays a tour against the whole program and a fresh stand-in
// platform. See docs/driver.md.
#include <poll.h>
#include <sys/prctl.h>

#include <list>
#include <optional>

#include "../support/FileMicrophone.h"
#include "../support/TourStage.h"

namespace fs = std::filesystem;

namespace {

// One of the tour's programs, through all its restarts.
struct Program {
  std::string name;
  fs::path script;
  pid_t process = -1;
  int socket = -1;  // its script's requests
  int restarts = 0;
  bool wantsRestart = false;
  bool wasKilled = false;  // by another program's script
};

// Keeps what finds programs, libraries and the graphics driver, and what steers sanitizers: no proxy, no display.
void DropOwnEnvironment() {
  constexpr std::string_view kKept[] = {
      "PATH=",    "HOME=", "TMPDIR=", "LANG=", "XDG_CACHE_HOME=", "LD_",   "MESA_", "LIBGL_",
      "GALLIUM_", "LP_",   "__EGL_",  "GST_",  "ASAN_",           "LSAN_", "UBSAN_"};
  std::vector<std::string> dropped;
  for (char** variable = environ; *variable; ++variable) {
    const std::string_view text = *variable;
    if (std::ranges::none_of(kKept, [&](std::string_view kept) { return text.starts_with(kept); }))
      dropped.emplace_back(text.substr(0, text.find('=')));
  }
  for (const std::string& name : dropped) unsetenv(name.c_str());
}

// Session names end in the date. In a time zone where it is noon, the date stays the same for the whole tour.
void ChooseTimeZoneAtNoon() {
  const int hour = fmt::gmtime(std::time(nullptr)).tm_hour;
  setenv("TZ", fmt::format("NOON{:+}", hour - 12).c_str(), 1);  // the hours behind UTC
  tzset();
}

class Tour {
 public:
  Tour(const fs::path& script, std::vector<std::string> options)
      : folder_(script.parent_path()),
        pictures_(fs::absolute(BINARY_FOLDER) / "pictures" / script.stem()),
        options_(std::move(options)) {
    fs::remove_all(pictures_);
    Start(programs_.emplace_back(Program{.name = script.stem(), .script = script}));
  }

  ~Tour() {
    for (const Program& program : programs_) {
      kill(program.process, SIGKILL);
      waitpid(program.process, nullptr, 0);
    }
  }

  // Until all programs have ended well, or one has not.
  bool Run() {
    while (!programs_.empty()) {
      std::vector<pollfd> sockets;
      for (const Program& program : programs_) sockets.push_back({.fd = program.socket, .events = POLLIN});
      poll(sockets.data(), sockets.size(), -1);
      auto program = programs_.begin();
      for (const pollfd& socket : sockets) {
        const auto current = program++;
        if (socket.revents && !Serve(*current) && !Finish(current)) return false;
      }
    }
    return true;
  }

 private:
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
    const fs::path binary = fs::absolute(BINARY_FOLDER "/bin/brindlow-xr");
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    for (const auto& [name, value] : stage_.EnvironmentOf(program.name)) setenv(name.c_str(), value.c_str(), 1);
    if (microphone_) microphone_->Choose();
    // Of two options of one name the later holds.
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
      Start(programs_.emplace_back(Program{.name = name, .script = folder_ / "parts" / (name + ".script")}));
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
    if (fault.empty() && std::exchange(program->wantsRestart, false)) {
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

  const fs::path folder_, pictures_;
  const std::vector<std::string> options_;
  std::optional<FileMicrophone> microphone_;  // of programs that are started from now on
  TourStage stage_;
  std::list<Program> programs_;
};

}  // namespace

int main(int count, char** arguments) {
  if (count < 2) {
    fmt::print(stderr, "tour NAME | FILE.script [options of the program]\n");
    return 2;
  }
  try {
    DropOwnEnvironment();
    ChooseTimeZoneAtNoon();
    const fs::path given = arguments[1], file = fs::absolute(given);
    fs::current_path(fs::read_symlink("/proc/self/exe").parent_path() / PROJECT_FROM_PROGRAM);
    const fs::path script = given.has_extension() ? file : fs::absolute("assets/tours") / (given.string() + ".script");
    const bool hasPassed = Tour(script, {arguments + 2, arguments + count}).Run();
    if (hasPassed) fmt::print("tour: \"{}\" passed\n", given.string());
    return hasPassed ? 0 : 1;
  } catch (const std::exception& error) {
    fmt::print(stderr, "tour: {}\n", error.what());
    return 1;
  }
}
