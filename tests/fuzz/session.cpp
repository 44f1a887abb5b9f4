// Reads the input as a packet from a client to the session server, and as one from the server to a client, each in
// a running session.
#include "../../servers/session/Session.h"
#include "../support/ScriptedTransport.h"
#include "../support/SimulatedClient.h"

using namespace brindlow;
using namespace engine;

namespace {

using Kind = Transport::Event::Kind;

// Gives all that the server sent.
Bytes Serve(World& world, std::vector<Transport::Event> events) {
  ScriptedTransport::Wire wire{.incoming = std::move(events)};
  auto* session = world.Create("Session")->Add<server::Session>();
  session->Start(std::make_unique<ScriptedTransport>(wire), true);
  world.RunFrame(0.01);
  if (!session->IsRunning()) __builtin_trap();
  world.DestroyNow(&session->Owner());
  return wire.sent;
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  if (size == 0) return 0;
  Log::SetConsole(false);
  static World& world = *new World;
  static const Bytes kWelcome = Serve(world, {{Kind::Connected, 1}});
  const ClientId sender = 1 + (data[0] & 1);
  const Lane lane = data[0] & 2 ? Lane::Unreliable : Lane::Reliable;
  const Bytes packet(data + 1, data + size);

  Serve(world, {{Kind::Connected, 1},
                {Kind::Connected, 2},
                {Kind::Received, sender, lane, packet},
                {Kind::Disconnected, 1},
                {Kind::Connected, 3}});

  ScriptedTransport::Wire wire;
  SimulatedClient& client = SimulatedClient::Create("Client");
  client.Owner().Get<simulated::Factory>()->Verbose = true;
  client.Network().StartClient(std::make_unique<ScriptedTransport>(wire));
  if (!(data[0] & 4)) wire.Receive(kWelcome);
  wire.Receive(packet, kServerClientId, lane);
  world.RunFrame(0.01);
  world.DestroyNow(&client.Owner());
  return 0;
}
