// The session server with 50 clients, who all move their heads, hands and pointer rays all the time.
#include "../support/SessionServerProcess.h"
#include "../support/SimulatedClient.h"
#include "Bench.h"

using namespace brindlow;
using namespace engine;

namespace {

constexpr int kClients = 50;
constexpr float kPosePeriod = 0.1f;
constexpr double kSeconds = 10;

void SendPoses(const SimulatedClient& client) {
  // The pose comes from the clock, so it differs each time and no update can be passed over as
  // unchanged.
  const Vec3 pose(static_cast<float>(Clock::Now()));
  client.User->SetClientTransformServerRpc(pose, pose);
  client.User->SetClientControllerTransformServerRpc(pose, pose, pose, pose);
  client.User->SetClientPointerServerRpc(true, pose, pose, 1);
  // Only the active host goes on to move the model and the pointers it owns.
  if (!client.User->IsActiveHost()) return;
  client.Model().SetTransformServerRpc(pose, pose, 1);
  for (auto* pointer : client.ObjectsOf<PointerNetworkBehaviour>(client.Id()))
    pointer->SetClientTransformServerRpc(pose, pose, 1);
}

void RunUntil(World& world, const std::function<bool()>& condition) {
  // Each frame is given the real time since the last one, and the pause keeps the loop from taking
  // a whole core. The limit of 60 seconds holds for each call.
  for (Stopwatch whole, frame; !condition(); std::this_thread::sleep_for(std::chrono::milliseconds(1))) {
    if (whole.Seconds() > 60) throw std::runtime_error("the session came to a halt");
    const double seconds = frame.Seconds();
    frame.Restart();
    world.RunFrame(seconds);
  }
}

}  // namespace

FIGURES(Session, {"session.server", "%", 25}, {"session.delay", "ms", 30}) {
  struct Action {
    Stopwatch sent;
    int receivers = 0;
  };
  std::vector<Action> actions;
  std::vector<double> delays;

  Log::SetConsole(false);
  const SessionServerProcess server;
  World world;
  std::vector<SimulatedClient*> clients;
  for (int i = 0; i < kClients; ++i) {
    SimulatedClient& client = SimulatedClient::Create(fmt::format("User {}", i));
    client.IsRecording = false;
    client.IntActionReceived.Add(&client, [&](int number) {
      // The delay is noted when the action has arrived 49 times, once for each client but the
      // sender, so it is that of the slowest receiver.
      if (++actions[number].receivers == kClients - 1) delays.push_back(actions[number].sent.Milliseconds());
    });
    client.Network().StartClient("127.0.0.1", server.Port());
    RunUntil(world, [&] { return client.HasJoined(); });
    clients.push_back(&client);
  }
  // The clients start 2 ms apart within the period of 0.1 seconds, so their poses reach the server
  // evenly and not in one burst.
  for (int i = 0; i < kClients; ++i)
    clients[i]->CallEvery(
        kPosePeriod, [client = clients[i]] { SendPoses(*client); }, kPosePeriod * i / kClients);

  RoutineHandle editing = clients[0]->CallEvery(0.021f, [&] {
    // The number sent is the index of the entry added next, whose stopwatch starts as it is made.
    // Receivers find the action by that number.
    clients[0]->Relay().IntActionServerRpc(NetworkedActionType::Layout, 0, 5, static_cast<int>(actions.size()));
    actions.emplace_back();
  });
  const double processorBefore = server.ProcessorSeconds();
  const Stopwatch watch;
  RunUntil(world, [&] { return watch.Seconds() >= kSeconds; });
  // Processor time over real time: 2.5 seconds within 10 make 25%.
  bench::Report("session.server", 100 * (server.ProcessorSeconds() - processorBefore) / watch.Seconds());

  // No more actions may be sent, or the wait for the outstanding ones would have a moving goal.
  editing.Stop();
  RunUntil(world, [&] { return delays.size() == actions.size(); });
  std::ranges::sort(delays);
  // The 99th percentile: of 476 sorted delays it takes index 471.
  bench::Report("session.delay", delays[delays.size() * 99 / 100]);
}
