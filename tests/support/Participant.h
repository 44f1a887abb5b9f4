#pragma once

#include <poll.h>
#include <sys/prctl.h>
#include <sys/socket.h>
#include <sys/wait.h>

#include <functional>
#include <string>

#include "collaboration/channels/Channel.h"
#include "collaboration/sessions/client/NetworkClientMain.h"
#include "collaboration/sessions/lobby/MultiUserGlobals.h"
#include "engine/core/Log.h"
#include "FaultyProxy.h"
#include "layout/editing/LayoutBehaviour.h"
#include "protocol/NetworkedActionManager.h"
#include "SampleLayout.h"

// One user of a session: the whole application in a process of its own, which runs frames and answers requests. Make
// all of them before this process starts a thread.
class Participant {
 public:
  using Answer = std::function<std::string(WholeProgram& program, const std::string& request)>;

  // Without the address of a `platform` to share, it has one to itself.
  explicit Participant(const Answer& answer, const std::string& platform = "") {
    int sockets[2];
    if (socketpair(AF_UNIX, SOCK_SEQPACKET | SOCK_CLOEXEC, 0, sockets) != 0 || (process_ = fork()) < 0)
      throw std::runtime_error("no process for a participant");
    socket_ = sockets[process_ == 0];
    close(sockets[process_ != 0]);
    if (process_ == 0) Serve(answer, platform);
  }
  ~Participant() {
    shutdown(socket_, SHUT_RDWR);
    waitpid(process_, nullptr, 0);
    close(socket_);
  }
  Participant(const Participant&) = delete;

  // Throws when the request failed, or the program has logged an error that nobody announced.
  std::string Ask(const std::string& request) const {
    Send(request);
    const std::string reply = Receive();
    if (!reply.starts_with('+')) throw std::runtime_error(request + ": " + (reply.empty() ? "it has crashed" : reply));
    return reply.substr(1);
  }

  // For the participant's own process ---------------------------------------------------------------------

  // Between this participant and the shared platform.
  static FaultyProxy& WayToPlatform() { return *wayToPlatform_; }

  // Begins to join. The first to come opens this layout of the sample hall.
  static void Join(WholeProgram& program, const std::string& name, int port,
                   const std::string& layout = sample_layout::kName) {
    program.Driver().SetRealTime(true);
    brindlow::MultiUserGlobals::SetData({.sessionName = "Test",
                                         .port = port,
                                         .avatar = {.userName = name},
                                         .modelId = sample_layout::kHall,
                                         .experience = layout});
    engine::Scenes::Load("MultiUser");
  }

  // The layout is open, and nothing that has arrived is still waiting.
  static bool IsUpToDate() {
    using namespace brindlow;
    const LayoutState& layout = LayoutState::Instance();
    if (!layout.IsLoaded() || layout.IsLoading() || LayoutBehaviour::Instance->IsProcessingActions()) return false;
    const NetworkedActionManager* channels = NetworkClientMain::Instance->ActionManager();
    if (!channels) throw std::runtime_error("the layout is open, but the session is gone");
    return std::ranges::all_of(channels->Owner().GetAllBelow<Channel>(),
                               [](const Channel* channel) { return channel->IsUpToDate() || !channel->HasHandler(); });
  }

  // Most channels log the steps of an ordinary transfer as errors.
  static void AllowChunkLines(engine::Driver& driver) {
    for (const char* line : {"Waiting for * state segments", "Assembling state from chunks", "Total length of ",
                             "AutoSavedSession Complete"})
      driver.GetLog().AllowError(line);
  }

 private:
  void Send(const std::string& text) const { send(socket_, text.data(), text.size(), MSG_NOSIGNAL); }
  std::string Receive() const {
    std::string text(200'000, '\0');
    text.resize(std::max<ssize_t>(recv(socket_, text.data(), text.size(), 0), 0));
    return text;
  }

  [[noreturn]] void Serve(const Answer& answer, const std::string& platform) const {
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    engine::Log::SetConsole(std::getenv("PARTICIPANT_LOG"));
    std::optional<WholeProgram> program;
    try {
      program.emplace();
      if (!platform.empty()) {
        wayToPlatform_ = std::make_unique<FaultyProxy>(platform);
        brindlow::SetDefaultPlatform(wayToPlatform_->Address());
      }
      program->SignIn();
      program->Driver().SetRealTime(true);
      AllowChunkLines(program->Driver());
      for (std::string request; !(request = NextRequest(*program)).empty();) Send("+" + answer(*program, request));
    } catch (const std::exception& failure) {
      Send(failure.what());
    }
    program.reset();
    _exit(0);
  }

  std::string NextRequest(WholeProgram& program) const {
    pollfd readable{.fd = socket_, .events = POLLIN};
    do {
      program.Driver().RunFrames(1);
      program.Driver().CheckLog();
    } while (poll(&readable, 1, 0) == 0);
    return Receive();
  }

  static inline std::unique_ptr<FaultyProxy> wayToPlatform_;
  pid_t process_ = -1;
  int socket_ = -1;
};
