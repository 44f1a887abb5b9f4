// One end of a session against a peer that the test plays byte by byte.
#include <gmock/gmock.h>

#include "../support/ScriptedTransport.h"
#include "../support/SimulatedClient.h"
#include "Hex.h"

using namespace brindlow;
using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// With its length before it.
Bytes Message(const std::string& hex) {
  // The length is taken from the body, so tests write out what follows it and cannot miscount.
  const Bytes body = FromHex(hex);
  NetworkWriter message;
  message.Write(static_cast<uint32_t>(body.size()));
  message.WriteBytes(body);
  return message.Take();
}

std::string CallOfRelay(uint32_t id, const std::string& arguments) {
  // Ids travel with the lowest byte first, while the format prints the highest first, hence the
  // swap: id 1 must read 01000000.
  return fmt::format("06 09 {:08x} {}", __builtin_bswap32(id), arguments);
}

class WireTest : public testing::Test {
 protected:
  // The client is number 1; the relay is object 1.
  WireTest() {
    Log::SetConsole(false);
    client_.Network().StartClient(std::make_unique<ScriptedTransport>(wire_));
    client_.Network().TransportFailure.Add(nullptr, [this] { ++failures_; });
    // The client's number has to come before the relay, as it decides whether the relay counts as
    // its own.
    Receive("01 09 11");
    Receive("02 09 00 11");
  }
  void Receive(const std::string& hex) {
    wire_.Receive(Message(hex));
    world_.RunFrame(0.01);
  }
  // Runs a frame first, since calls leave with it, and then takes the bytes, so each check sees
  // what was sent since the last.
  Bytes Sent() {
    world_.RunFrame(0.01);
    return std::exchange(wire_.sent, {});
  }
  // Gives the relay to client 2. From then on the client sends no actions through it and hears the
  // ones that are relayed.
  void LoseRelay() { Receive("04 09 21"); }

  // Stands before world_ because the client's transport refers to it and must be gone first.
  ScriptedTransport::Wire wire_;
  World world_;
  SimulatedClient& client_ = SimulatedClient::Create("Ada");
  int failures_ = 0;
};

TEST_F(WireTest, ActionsLeaveWithEnvelopeAndPayloadInOrder) {
  const NetworkedBehaviourManager& relay = client_.Relay();
  relay.ByteArrayActionServerRpc(NetworkedActionType::Undo, 0, 13, std::nullopt);
  EXPECT_EQ(Sent(), Message(CallOfRelay(1191714657, "2203 01 d1 00")));
  // In the bytes below, -1 is 09 and 21 is 5201. The absent list is the single byte 00; the others
  // start with 01 and a count of four bytes, even when that count is 0.
  relay.AnyActionServerRpc(2, -1, 21, {true}, std::nullopt, {"a"}, {});
  EXPECT_EQ(Sent(), Message(CallOfRelay(1873776010, "21 09 5201 0101000000 01 00 0101000000 010000006100 0100000000")));
  relay.StringIntStringActionServerRpc(8, 7, 3, "p", 2, std::nullopt);
  EXPECT_EQ(Sent(), Message(CallOfRelay(1151674874, "81 71 31 01010000007000 21 00")));

  LoseRelay();
  relay.IntActionServerRpc(2, 0, 5, 1);
  EXPECT_THAT(Sent(), IsEmpty());
}

TEST_F(WireTest, RelayedActionsReachTheChannelUnlessTheyAreOnesOwn) {
  const std::string lock = CallOfRelay(1204203234, "21 01 51 71");
  // While the client owns the relay, this is the echo of its own action and must not be applied a
  // second time.
  Receive(lock);
  EXPECT_THAT(client_.Heard, IsEmpty());
  LoseRelay();
  Receive(lock);
  Receive(CallOfRelay(1204203234, "11 01 51 71"));  // a channel without a controller
  Receive(CallOfRelay(3425396138, "51 01 31 41 01 01000000 010000007000 0000803f 00000000 00000040"));
  EXPECT_THAT(client_.Heard, ElementsAre("2: Int 0 5 7", "2: Points 0 3 4 [p@1,0,2]"));
}

TEST_F(WireTest, JoinsOnlyAnnouncedChunks) {
  // Nothing is announced yet, so this chunk must be dropped and must not show up in the joined
  // state.
  Receive(CallOfRelay(3989110724, "21 01 01000000 99"));
  Receive(CallOfRelay(3484279841, "21 05feffffff"));  // nothing is reserved for two thousand million
  Receive(CallOfRelay(3989110724, "21 01 01000000 99"));
  // Announces two chunks and thereby gives up the huge announcement before it with its 99. The
  // first two chunks below make 1, 2, 3; the third is one too many and is ignored.
  Receive(CallOfRelay(3484279841, "21 21"));
  for (const char* chunk : {"02000000 0102", "01000000 03", "01000000 04"})
    Receive(CallOfRelay(3989110724, std::string("21 01") + chunk));
  EXPECT_THAT(simulated::ChannelOf(client_.Relay(), NetworkedActionType::Layout).States, ElementsAre(Bytes{1, 2, 3}));
}

TEST_F(WireTest, AnUnreadableServerEndsTheConnection) {
  // The call breaks off after two of its arguments. That must count as one failure, stop the
  // client and take away its objects.
  Receive(CallOfRelay(1204203234, "21 01"));
  EXPECT_EQ(failures_, 1);
  EXPECT_FALSE(client_.Network().IsClient());
  EXPECT_EQ(client_.Owner().ChildCount(), 0);
}

// A server that has only the relay, and two clients, joined by scripted transports.
class StateTransferTest : public testing::Test {
 protected:
  class ServerEnd : public Transport {
   public:
    explicit ServerEnd(StateTransferTest& test) : test_(test) {}
    // Hands out the two connections once and nothing afterwards: clients cannot reach this server,
    // so the tests ask the relay directly.
    std::vector<Event> Poll() override { return std::exchange(events_, {}); }
    // Peers count from 1, the wires from 0.
    void Send(ClientId peer, Lane, Bytes packet) override { test_.wires_[peer - 1].Receive(std::move(packet)); }
    void Disconnect(ClientId) override {}

   private:
    StateTransferTest& test_;
    std::vector<Event> events_{{Event::Kind::Connected, 1}, {Event::Kind::Connected, 2}};
  };

  StateTransferTest() {
    Log::SetConsole(false);
    NetworkManager& server = SimulatedClient::Create("Server").Network();
    server.StartServer(std::make_unique<ServerEnd>(*this));
    relay_ = server.Instantiate<NetworkedBehaviourManager>();
    server.Spawn(*relay_);
    for (int i = 0; i < 2; ++i) {
      clients_[i] = &SimulatedClient::Create("Client");
      clients_[i]->Network().StartClient(std::make_unique<ScriptedTransport>(wires_[i]));
    }
    Run(0.5);
  }
  void Run(double seconds) {
    for (; seconds > 0; seconds -= 0.1) world_.RunFrame(0.1);
  }
  Bytes Keep(NetworkedActionType channel, size_t length) {
    Bytes state(length);
    // The content depends on the length, so two states of different lengths cannot be confused:
    // 1340 starts with 85, 1341 with 86.
    for (size_t i = 0; i < length; ++i) state[i] = static_cast<uint8_t>((i + length) % 251);
    return *(simulated::ChannelOf(*relay_, channel).Kept = state);
  }
  const std::vector<Bytes>& StatesAt(int client, NetworkedActionType channel) {
    return simulated::ChannelOf(clients_[client]->Relay(), channel).States;
  }

  ScriptedTransport::Wire wires_[2];
  World world_;
  NetworkedBehaviourManager* relay_;
  SimulatedClient* clients_[2];
};

using enum NetworkedActionType;

TEST_F(StateTransferTest, LongStatesComeInChunksASecondLater) {
  // A state of up to 1340 bytes goes in one piece, a longer one in chunks of 1300. So 1341 and
  // 2600 take two chunks and 2601 takes three, which the alerts announce.
  const Bytes whole = Keep(HideShow, 1340), two = Keep(Layout, 1341), even = Keep(Waypoints, 2600),
              three = Keep(Undo, 2601);
  relay_->SetStatesForUser(1);
  Run(0.8);
  EXPECT_THAT(clients_[0]->Heard, ElementsAre("0: Alert 2", "0: Alert 2", "0: Alert 3"));
  EXPECT_THAT(StatesAt(0, HideShow), ElementsAre(whole));
  EXPECT_THAT(StatesAt(0, Layout), IsEmpty());
  EXPECT_THAT(StatesAt(1, HideShow), IsEmpty());

  // Asked while the chunks for user 1 are still due. Both users must end up with each long state
  // exactly once. Nothing is kept for Animation, so nothing comes.
  relay_->SetStatesForUser(2);
  Run(2);
  for (const int client : {0, 1}) {
    EXPECT_THAT(StatesAt(client, Layout), ElementsAre(two));
    EXPECT_THAT(StatesAt(client, Waypoints), ElementsAre(even));
    EXPECT_THAT(StatesAt(client, Undo), ElementsAre(three));
    EXPECT_THAT(StatesAt(client, Animation), IsEmpty());
  }
}

TEST_F(StateTransferTest, ANewRequestOrLoadGivesUpTheChunksOfTheOldState) {
  Keep(Layout, 20000);
  relay_->SetStatesForUser(1);
  // 20,000 bytes are 16 chunks, and this stops before the last of them. The next request must drop
  // the rest, or old and new chunks would mix.
  Run(1.5);
  const Bytes newer = Keep(Layout, 3000);
  relay_->SetStatesForUser(1);
  Run(3);
  relay_->SetStatesForUser(1);
  // Comes before the chunks of the third request are due, so they must not follow, and the newer
  // state stays the only one received.
  relay_->ClearStates();
  Run(3);
  EXPECT_THAT(StatesAt(0, Layout), ElementsAre(newer));
}

}  // namespace
