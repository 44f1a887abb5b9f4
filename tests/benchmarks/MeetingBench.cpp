// The whole application in a session with 49 others, who stand in view and move heads, hands and pointers.
#include <sys/prctl.h>

#include "../support/SessionServerProcess.h"
#include "../support/SimulatedClient.h"
#include "collaboration/sessions/lobby/MultiUserGlobals.h"
#include "input/player/DevicePlatform.h"
#include "MeasuredProgram.h"
#include "web/records/PlatformRecords.h"

using namespace brindlow;
using namespace engine;

namespace {

// RunOthers creates this many clients, and the benchmark derives from it both the name of the last
// one and the number of badges.
constexpr int kOthers = 49;
constexpr float kPosePeriod = 0.1f;

// Places the clients in rows of seven, from -3 to 3 across and from 4 to 10 in depth: number 16
// stands at x = -1, z = 6. Adding the number to the time keeps them from swaying in step.
void SendPoses(const SimulatedClient& client, int number) {
  const float sway = std::sin(static_cast<float>(Clock::Now()) + static_cast<float>(number));
  const Vec3 head(static_cast<float>(number % 7 - 3) + 0.1f * sway, 1.6f, static_cast<float>(4 + number / 7));
  // They look back towards the origin, where the measured user stands, so their right hand is on
  // the side of negative x.
  const Vec3 angles(0, 180 + 40 * sway, 0), right = head + Vec3(-0.25f, -0.4f, -0.3f), left = right + Vec3(0.5f, 0, 0);
  client.User->SetClientTransformServerRpc(head, angles);
  client.User->SetClientControllerTransformServerRpc(right, angles, left, angles);
  client.User->SetClientPointerServerRpc(true, right, angles, 2);
}

// In a process of their own: a process has one world and one kind of client.
[[noreturn]] void RunOthers(uint16_t port) {
  // If the benchmark dies without running the destructor of Others, the kernel ends this process
  // too.
  prctl(PR_SET_PDEATHSIG, SIGKILL);
  Log::SetConsole(false);
  World world;
  Stopwatch whole, frame;
  const auto runFrame = [&] {
    // Ends the process even if a client never joins. _exit skips the exit handlers that fork
    // copied from the benchmark.
    if (whole.Seconds() > 300) _exit(1);
    const double seconds = frame.Seconds();
    frame.Restart();
    world.RunFrame(seconds);
    // Leaves the processor to the program being measured; this loop stays below 200 frames a
    // second.
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
  };
  // One joins after the other, while those before go on moving. The last name to appear therefore
  // means that all are there.
  for (int i = 0; i < kOthers; ++i) {
    SimulatedClient& client = SimulatedClient::Create(fmt::format("User {}", i));
    client.IsRecording = false;
    client.Network().StartClient("127.0.0.1", port);
    while (!client.HasJoined()) runFrame();
    client.User->SetUserDataServerRpc({.userName = client.Owner().Name(),
                                       .isMale = i % 2 == 0,
                                       .colour = {static_cast<float>(i) / kOthers, 0.5f, 0.6f, 1},
                                       .eyewear = AvatarEyewear::HMD,
                                       .devicePlatform = DevicePlatform::Oculus});
    // Three calls per client ten times a second: 1,470 a second from all 49. The number is
    // captured by value, as the loop's variable is gone when the timer fires.
    client.CallEvery(kPosePeriod, [&client, i] { SendPoses(client, i); });
  }
  while (true) runFrame();
}

// Owns the process of the other users. The child never leaves the constructor, since RunOthers
// does not return; the parent kills it in the destructor and waits, so that no zombie remains.
struct Others {
  explicit Others(uint16_t port) : process(fork()) {
    if (process < 0) throw std::runtime_error("no process for the other users");
    if (process == 0) RunOthers(port);
  }
  ~Others() {
    kill(process, SIGKILL);
    waitpid(process, nullptr, 0);
  }
  const pid_t process;
};

}  // namespace

FIGURES(Meeting, {"session.frame", "ms", 4}) {
  const SessionServerProcess server;
  // Forked before the program exists, so that the child does not inherit its world. Destruction
  // runs the other way: program, clients, server.
  const Others others(server.Port());
  bench::MeasuredProgram program(bench::MeasuredProgram::Eyes::Two);
  program.SignIn();
  program.Play("clock real\nwait 5");
  MultiUserGlobals::SetData({.sessionName = "Crowd", .port = server.Port(), .avatar = {.userName = "Measured"}});
  Scenes::Load("MultiUser");
  // "User 48" is the last to join. The view goes to z = 7, the middle of the rows between 4 and
  // 10.
  program.Play(fmt::format(R"(wait for "User {}" 60
                              expect count Badge {}
                              stand at 0 0 0
                              look at 0 1.5 7
                              wait 3)",
                           kOthers - 1, kOthers));
  bench::Report("session.frame", program.LongestFrame("wait 5"));
}

// The presenter opens the plant of 20,000 parts.
FIGURES(SharedModel, {"session.open", "ms", 14}) {
  bench::MeasuredProgram program(bench::MeasuredProgram::Eyes::Two);
  program.Play(R"(include create-session off
                  include choose-model "Process plant"
                  wait until idle)");
  bench::Report("session.open", program.LongestFrame(R"(click "ModelOverlay > Visualisation"
                                                        include place-model)"));
}
