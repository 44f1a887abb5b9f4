// The session server as the program it is, with simulated clients over the loopback address.
#include <gmock/gmock.h>

#include "../support/SessionServerProcess.h"
#include "../support/SimulatedClient.h"
#include "engine/net/UdpTransport.h"
#include "Hex.h"

using namespace brindlow;
using namespace engine;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using Lines = std::vector<std::string>;

namespace {

// Ada (1) presents; Bo (2) and Cy (3) follow.
class SessionServerTest : public testing::Test {
 protected:
  // Ids follow the order of joining, and the numbers in the expectations and raw messages rely on
  // it. Heard is cleared after Settle, so that no late echo of the joining turns up in a test.
  SessionServerTest() {
    Log::SetConsole(false);
    ada_ = &Join("Ada");
    bo_ = &Join("Bo");
    cy_ = &Join("Cy");
    Settle();
    for (SimulatedClient* client : {ada_, bo_, cy_}) client->Heard.clear();
  }

  // The server is a separate process, so each round gives it a real millisecond while the world
  // advances by a simulated one. A condition that already holds returns without running a frame.
  // After 60 real seconds the exception fails the test instead of letting it hang.
  void RunUntil(const std::function<bool()>& condition) {
    for (const Stopwatch watch; !condition(); std::this_thread::sleep_for(std::chrono::milliseconds(1))) {
      if (watch.Seconds() > 60) throw std::runtime_error("waited in vain");
      world_.RunFrame(0.001);
    }
  }

  SimulatedClient& Join(std::string name) {
    SimulatedClient& client = SimulatedClient::Create(std::move(name));
    auto transport = UdpTransport::Connect("127.0.0.1", server_.Port());
    // The raw pointer has to be taken before the transport is moved into the client. SendRaw uses
    // it later, so it may be used just as long as that client still holds its transport.
    transports_[&client] = transport.get();
    client.Network().StartClient(std::move(transport));
    RunUntil([&] { return client.HasJoined(); });
    return client;
  }

  // Returns when all that was sent has had its effect everywhere. Everything is ordered, so a value that each client
  // sends behind it shows that.
  void Settle() {
    // A fresh number each time, so that the mark of an earlier call cannot satisfy this one.
    const std::string mark = std::to_string(++marks_);
    std::vector<SimulatedClient*> clients = world_.FindAll<SimulatedClient>();
    // Clients that have shut down still exist in the world but would neither send nor receive a
    // mark, so waiting for them would end in the timeout.
    std::erase_if(clients, [](SimulatedClient* client) { return !client->Network().IsListening(); });
    for (SimulatedClient* client : clients) client->User->SetAnchorIdServerRpc(mark);
    RunUntil([&] {
      return std::ranges::all_of(clients, [&](SimulatedClient* client) {
        // With three clients, nine copies must show the mark. The number of users is compared too,
        // so a client that has not yet seen somebody join or leave does not count as settled.
        const auto users = client->Owner().GetAllBelow<UserNetworkBehaviour>();
        return users.size() == clients.size() &&
               std::ranges::all_of(users, [&](UserNetworkBehaviour* user) { return user->AnchorId() == mark; });
      });
    });
  }

  // Hands out what the client has heard since the last call and empties the list. Because Settle
  // waits for all clients, a first call for one of them also completes the lists of the others.
  Lines Heard(SimulatedClient* client) {
    Settle();
    return std::exchange(client->Heard, {});
  }

  // Bypasses the client's own checks.
  void SendRaw(SimulatedClient* client, const std::string& hex) {
    // The hex has to bring its own length in front, since this goes straight to the transport.
    transports_[client]->Send(kServerClientId, Lane::Reliable, FromHex(hex));
  }

  // Declared first, so the server is running before the constructor joins anybody, and it is
  // destroyed after world_ with its clients.
  SessionServerProcess server_;
  World world_;
  std::map<SimulatedClient*, Transport*> transports_;
  SimulatedClient *ada_, *bo_, *cy_;
  int marks_ = 0;
};

const Vec3 kA{1, 2, 3}, kB{4, 5, 6};
constexpr ExperienceType kLayout{3};

TEST_F(SessionServerTest, ALateJoinerGetsEverythingAsItIsNow) {
  // Whoever joins first becomes the presenter and owns both the relay and the model.
  EXPECT_TRUE(ada_->User->IsActiveHost() && ada_->Relay().IsOwner() && ada_->Model().IsOwner());
  bo_->Network().Shutdown();
  cy_->Network().Shutdown();
  // The last letter takes two bytes in UTF-8, which makes 62. The newcomer gets the 60 x alone, so
  // the text is cut in front of the letter and not through it.
  const std::string longId = std::string(60, 'x') + "ä";
  ada_->User->LoadServerRpc("model", kLayout, "layout", true, {"extra", longId});
  ada_->User->SetClientTransformServerRpc(kB, kA);
  ada_->User->SetDefaultCommentsPermissionsServerRpc(CommentsPermissions::Write);
  ada_->Model().SetTransformServerRpc(kA, kB, 2);
  ada_->Model().ComponentSelectServerRpc("bolt");
  PointerNetworkBehaviour& pointer = *ada_->ObjectsOf<PointerNetworkBehaviour>(1)[0];
  pointer.SetClientTransformServerRpc(kA, kB, 7);
  pointer.CurrentLaserVisualState().SetValue(PointerNetworkBehaviour::LaserVisualState::PartialLaser);
  Settle();

  SimulatedClient& late = Join("Di");
  // The user's load and model pose come before the user itself starts. Di is number 4 although 2
  // and 3 have left: numbers are not given out again.
  EXPECT_EQ(Heard(&late),
            (Lines{"1: Load 3 [extra " + std::string(60, 'x') + "] model layout True", "1: Model 1,2,3 4,5,6 2",
                   "1: StartClient", "1: Head 4,5,6 1,2,3", "1: Pointer 1,2,3 4,5,6 7", "1: Pointer 0,0,0 0,0,0 0",
                   "4: StartClient", "4: Head 0,0,0 0,0,0", "4: StartLocalPlayer", "4: Pointer 0,0,0 0,0,0 0",
                   "4: Pointer 0,0,0 0,0,0 0", "4: Head 1.2,0,0 0,0,0"}));
  EXPECT_EQ(late.ObjectsOf<UserNetworkBehaviour>(1)[0]->AvatarData().userName, "Ada");
  EXPECT_TRUE(late.User->CanWriteComments() && !late.User->CanEditComments() && !late.User->IsActiveHost());
  const auto pointers = late.ObjectsOf<PointerNetworkBehaviour>(1);
  EXPECT_TRUE(pointers[0]->IsPrimaryPointer().Value() && !pointers[1]->IsPrimaryPointer().Value());
  EXPECT_EQ(pointers[0]->CurrentLaserVisualState().Value(), PointerNetworkBehaviour::LaserVisualState::PartialLaser);

  // States go to the channels and the selection arrives without a call, so nothing is added to
  // Heard.
  late.User->RequestStateServerRpc();
  EXPECT_THAT(Heard(&late), IsEmpty());
  EXPECT_EQ(late.Model().SelectedComponent(), "bolt");
  ada_->Model().ComponentSelectServerRpc("nut");
  Settle();
  EXPECT_EQ(late.Model().SelectedComponent(), "nut");
  // Each channel gets exactly one state, channel 3 none. Ada, who did not ask, gets none on any of
  // them.
  for (const int number : {2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 50}) {
    const NetworkedActionType channel{number};
    EXPECT_EQ(simulated::ChannelOf(late.Relay(), channel).States.size(), number == 3 ? 0 : 1) << number;
    EXPECT_THAT(simulated::ChannelOf(ada_->Relay(), channel).States, IsEmpty());
  }
}

TEST_F(SessionServerTest, EveryLoadReachesThePresenterToo) {
  ada_->User->LoadServerRpc("", {}, "", false, std::nullopt);
  ada_->User->LoadServerRpc("model", {}, "", false, std::nullopt);
  ada_->User->LoadServerRpc("model", kLayout, "new", false, std::nullopt);
  // An unset experience type reads 0, and an empty text leaves two spaces side by side. Unlike
  // most calls of a presenter, a load comes back to its sender as well.
  const Lines loads{"1: Load 0 []   False", "1: Load 0 [] model  False", "1: Load 3 [] model new False"};
  EXPECT_EQ(Heard(ada_), loads);
  EXPECT_EQ(Heard(bo_), loads);
}

TEST_F(SessionServerTest, CallsGoToWhomTheyConcern) {
  const UserNetworkBehaviour& ada = *ada_->User;
  ada.SetClientControllerTransformServerRpc(kA, kB, kB, kA);
  ada.SetClientPointerServerRpc(true, kA, kB, 9);
  ada.CreateClientPointerPinServerRpc("bolt", 4, kA, kB, -1);
  // A missing name has to stay distinct from an empty one, hence "absent" in the expected line.
  ada.CreateClientPointerPinServerRpc(std::nullopt, 5, kA, kB, -1);
  ada.DeleteClientPointerPinServerRpc(4);
  // 5,000,000,000 does not fit into 32 bits, so a narrower number anywhere on the way would show.
  ada.LoadDocumentServerRpc("id", 5'000'000'000, "Manual");
  ada.HostViewRequestServerRpc(1);
  ada.NotifyCommentsChangedServerRpc();
  ada_->Model().SetTransformServerRpc(kA, kB, 2);
  ada_->Relay().AnyActionServerRpc(2, 8, 21, {true}, std::nullopt, {"a", "b"}, {kA});
  // The second, equal selection changes nothing and is not passed on: the expected lines have it
  // once.
  for (int twice = 0; twice < 2; ++twice) ada_->Model().ComponentSelectServerRpc("");
  ada.NotifyCommentsChangedServerRpc(1, true);
  // The response names user 3, so Cy hears it and Bo does not. It is sent last, which lets the
  // test append it to the lines that both share.
  ada.HostViewResponseServerRpc(3, true, "secret", 640, 480);

  Lines expected{"1: Controllers 1,2,3 4,5,6 4,5,6 1,2,3",
                 "1: Ray True 1,2,3 4,5,6 9",
                 "1: CreatePin bolt 4 1,2,3 4,5,6 -1",
                 "1: CreatePin absent 5 1,2,3 4,5,6 -1",
                 "1: DeletePin 4",
                 "1: Document id 5000000000 Manual",
                 "1: ViewRequest 1",
                 "1: Comments",
                 "1: Model 1,2,3 4,5,6 2",
                 "1: Any 8 21 [True] [] [a b] [1,2,3]",
                 "1: Selected ",
                 "1: Comments 1 True"};
  EXPECT_EQ(Heard(bo_), expected);
  expected.push_back("1: ViewResponse 3 True secret 640 480");
  EXPECT_EQ(Heard(cy_), expected);
  // Of all these calls, the selection and the comment notice with arguments come back to Ada
  // herself.
  EXPECT_THAT(Heard(ada_), ElementsAre("1: Selected ", "1: Comments 1 True"));

  ada.SetUserCommentsPermissionsServerRpc(2, CommentsPermissions::Edit);
  // There is no user 99. The call must have no effect, neither on Bo's permissions nor on the
  // sender's connection.
  ada.SetUserCommentsPermissionsServerRpc(99, CommentsPermissions::Edit);
  EXPECT_THAT(Heard(bo_), ElementsAre("2: Permissions 2"));
  EXPECT_FALSE(cy_->User->CanWriteComments());
}

TEST_F(SessionServerTest, WhatWasDeliveredReachesTheOthersThoughItsSenderLeavesAtOnce) {
  // A mebibyte cannot be through at once, which makes HasDelivered false right after the call.
  // Shutting down before it turns true could lose the rest.
  ada_->Relay().ByteArrayActionServerRpc(NetworkedActionType::Undo, 0, 12, Bytes(1 << 20, 'x'));
  EXPECT_FALSE(ada_->Network().HasDelivered());
  RunUntil([&] { return ada_->Network().HasDelivered(); });
  ada_->Network().Shutdown();
  Settle();
  EXPECT_EQ(simulated::ChannelOf(cy_->Relay(), NetworkedActionType::Undo).Received.size(), 1 << 20);
}

TEST_F(SessionServerTest, CarriesLongMessagesAndVoice) {
  Bytes large(3 << 20);
  // 251 does not divide any power of two, so a block that is lost, doubled or swapped breaks the
  // pattern: byte 256 is 5, not 0.
  for (size_t i = 0; i < large.size(); ++i) large[i] = static_cast<uint8_t>(i % 251);
  ada_->Relay().ByteArrayActionServerRpc(NetworkedActionType::Undo, 0, 12, large);
  Settle();
  EXPECT_TRUE(simulated::ChannelOf(cy_->Relay(), NetworkedActionType::Undo).Received == large);

  std::map<SimulatedClient*, std::string> voices;
  for (SimulatedClient* client : {ada_, bo_, cy_})
    client->Network().UnreliableReceived.Add(client, [&, client](ClientId sender, std::span<const uint8_t> packet) {
      voices[client] = fmt::format("{} {}", sender, AsText(packet));
    });
  // Unreliable packets may get lost, so Bo repeats his until both others have one. The handlers
  // overwrite their entry, which makes repeats harmless.
  RunUntil([&] {
    bo_->Network().SendUnreliable(AsBytes("hello"));
    return voices.contains(ada_) && voices.contains(cy_);
  });
  EXPECT_EQ(voices[cy_], "2 hello");
  EXPECT_FALSE(voices.contains(bo_));
}

TEST_F(SessionServerTest, HandOverMovesOwnershipBeforeTheFlag) {
  ada_->ObjectsOf<PointerNetworkBehaviour>(1)[0]->SetClientTransformServerRpc(kA, kB, 7);
  ada_->User->SetHostServerRpc(99);
  ada_->User->SetHostServerRpc(3);
  // Ada sends this while she still takes herself for the owner, but the server has already handled
  // the hand-over. The action is dropped, as Cy's lines show, and she stays connected.
  ada_->Relay().IntActionServerRpc(2, 0, 5, 1);  // crosses the hand-over
  Lines heard = Heard(cy_);
  // Folds equal neighbours, so the test does not depend on how often a cleared pointer is
  // reported.
  heard.erase(std::unique(heard.begin(), heard.end()), heard.end());
  // When the flag of user 3 arrives, Cy already owns the objects ("owning"). In the other order he
  // would be presenter for a moment without being able to act through the relay.
  EXPECT_THAT(heard, ElementsAre("1: Pointer 1,2,3 4,5,6 7", "1: Pointer 0,0,0 0,0,0 0", "1: Host False -",
                                 "1: Pointer 0,0,0 0,0,0 0", "3: Host True owning"));

  // Handing over to oneself must change nothing: the action behind it still gets through. Contains
  // is used because Ada has heard the hand-over as well.
  cy_->User->SetHostServerRpc(3);
  cy_->Relay().IntActionServerRpc(2, 0, 5, 2);
  EXPECT_THAT(Heard(ada_), Contains("3: Int 0 5 2"));
  EXPECT_TRUE(cy_->User->IsActiveHost());
}

TEST_F(SessionServerTest, AnotherTakesOverFromAPresenterWhoLeaves) {
  ada_->User->SetAnchorCreatorServerRpc(0.5f, kA, kB);
  EXPECT_THAT(Heard(bo_), ElementsAre("1: Floor 0.5", "1: Origin 1,2,3 4,5,6"));
  ada_->Network().Shutdown();
  // Nobody has asked for the state here, so it falls to Bo, who joined before Cy.
  EXPECT_THAT(Heard(bo_), ElementsAre("1: Remove", "2: Host True owning"));
  EXPECT_THAT(bo_->ObjectsOf<NetworkBehaviour>(1), IsEmpty());

  // With everybody gone, the relay and the model must still be there and pass to the next one who
  // joins.
  bo_->Network().Shutdown();
  cy_->Network().Shutdown();
  SimulatedClient& next = Join("Di");
  Settle();
  EXPECT_TRUE(next.User->IsActiveHost() && next.Relay().IsOwner() && next.Model().IsOwner());
}

TEST_F(SessionServerTest, PrefersAPresenterWhoHasTheState) {
  cy_->User->RequestStateServerRpc();
  Settle();
  ada_->Network().Shutdown();
  // Cy comes before Bo, who joined earlier, because he has asked for the state. The dash says that
  // the objects did not become Bo's.
  EXPECT_THAT(Heard(bo_), ElementsAre("1: Remove", "3: Host True -"));
  bo_->User->RequestStateServerRpc();
  Settle();
  // A load makes the earlier requests worthless. Bo's therefore no longer counts, and Di, who asks
  // after it, takes over as number 4.
  cy_->User->LoadServerRpc("model", kLayout, "", false, std::nullopt);  // of which nobody has the state
  Join("Di").User->RequestStateServerRpc();
  Settle();
  cy_->Network().Shutdown();
  EXPECT_THAT(Heard(bo_), Contains("4: Host True -"));
}

TEST_F(SessionServerTest, IgnoresTheWrongSenderWhoStays) {
  const UserNetworkBehaviour& bo = *bo_->User;
  // From a follower each of these has to be dropped without a trace, and without costing him the
  // connection.
  bo.LoadServerRpc("model", {}, "", false, std::nullopt);
  bo.SetHostServerRpc(2);
  bo.SetUserCommentsPermissionsServerRpc(2, CommentsPermissions::Edit);
  bo.SetDefaultCommentsPermissionsServerRpc(CommentsPermissions::Edit);
  bo.LoadDocumentServerRpc("id", 1, "Manual");
  bo.HostViewResponseServerRpc(3, true, "mine", 1, 1);
  bo.HostViewRequestServerRpc(1);
  bo.NotifyCommentsChangedServerRpc(1, true);
  SendRaw(bo_, "51 06 09 8bd4aa06 21 01 51 71");  // an action on Ada's relay
  SendRaw(bo_, "21 05 31 03 01");                 // its own presenter flag
  SendRaw(bo_, "39 05 21 04 00000000");           // the laser of Ada's pointer
  EXPECT_THAT(Heard(cy_), IsEmpty());
  EXPECT_EQ(cy_->User->DefaultCommentsPermissions(), CommentsPermissions::None);
  EXPECT_EQ(cy_->ObjectsOf<PointerNetworkBehaviour>(1)[0]->CurrentLaserVisualState().Value(),
            PointerNetworkBehaviour::LaserVisualState::NotSet);
  EXPECT_TRUE(bo_->Network().IsConnectedClient());

  // Shows that the bytes themselves are good and that it was the sender who made the difference.
  SendRaw(ada_, "51 06 09 8bd4aa06 21 01 51 71");  // the same bytes from the owner
  EXPECT_THAT(Heard(cy_), ElementsAre("1: Int 0 5 7"));
}

TEST_F(SessionServerTest, DisconnectsWhoSendsUnreadableBytesAndGoesOn) {
  // No length; cut short; a despawn; a call that doesn't exist.
  for (const char* bytes : {"00", "51 06", "11 03 09", "31 06 09 01020304"}) {
    // A new client for each message, as the sender loses its connection. Settle then proves that
    // the server still serves the other three.
    SimulatedClient& rogue = Join("Rogue");
    SendRaw(&rogue, bytes);
    RunUntil([&] { return !rogue.Network().IsClient(); });
    Settle();
  }
  EXPECT_TRUE(ada_->User->IsActiveHost());
}

TEST_F(SessionServerTest, EndlessTextsOfOneUserKeepNobodyOut) {
  const std::string endless(Transport::kMaxPacketSize / 3, 'x');  // two bytes a letter: both together fit no packet
  bo_->User->SetUserDataServerRpc({.userName = endless});
  bo_->User->SetAnchorIdServerRpc(endless);
  // Waits on the text itself, because Settle would overwrite this very anchor id with its mark.
  RunUntil([&] { return bo_->User->AnchorId().starts_with('x'); });
  const UserNetworkBehaviour& bo = *Join("Di").ObjectsOf<UserNetworkBehaviour>(2)[0];
  // The server cuts each text, here to 160 and 1024 bytes, so that what a newcomer is sent stays
  // within a packet.
  EXPECT_EQ(bo.AvatarData().userName.size(), 160);
  EXPECT_EQ(bo.AnchorId().size(), 1024);
}

TEST_F(SessionServerTest, EndsAfterItsLastUserButNotBeforeTheFirst) {
  const SessionServerProcess brief("0");
  // Gives the second server time in which it could wrongly end. From here on Settle must not be
  // called: the visitor is in the same world but on another server, so the number of users would
  // never match.
  Settle();
  SimulatedClient& visitor = SimulatedClient::Create("Visitor");
  visitor.Network().StartClient("127.0.0.1", brief.Port());
  RunUntil([&] { return visitor.HasJoined(); });
  EXPECT_FALSE(brief.HasEnded());
  visitor.Network().Shutdown();
  RunUntil([&] { return brief.HasEnded(); });
}

TEST_F(SessionServerTest, ClientsNoticeAServerThatDies) {
  Lines events;
  bo_->Network().ClientDisconnected.Add(bo_, [&](ClientId) { events.push_back("disconnected"); });
  bo_->Network().ClientStopped.Add(bo_, [&] { events.push_back("stopped"); });
  // The process gets no chance to say goodbye, so the client has to find out by itself. Settle
  // would wait in vain afterwards.
  server_.Signal(SIGKILL);
  RunUntil([&] { return !bo_->Network().IsClient(); });
  EXPECT_THAT(events, ElementsAre("disconnected", "stopped"));
  // The users are removed in the reverse order of their joining, Bo's own among them.
  EXPECT_THAT(bo_->Heard, ElementsAre("3: Remove", "2: Remove", "1: Remove"));
}

// The states, against bytes written by hand ---------------------------------------------------------------

class StateKeepersTest : public SessionServerTest {
 protected:
  using enum NetworkedActionType;
  using Vectors = std::vector<Vec3>;

  // Asks through Bo for what the server keeps of Ada's actions. Settle comes first so that they
  // have all arrived, and the old states are cleared, or a second call in one test would return
  // the first answer.
  Bytes StateOf(NetworkedActionType channel) {
    Settle();
    std::vector<Bytes>& states = simulated::ChannelOf(bo_->Relay(), channel).States;
    states.clear();
    bo_->User->RequestStateServerRpc();
    RunUntil([&] { return !states.empty(); });
    return states.front();
  }

  const std::string kIdText = "00112233-4455-6677-8899-aabbccddeeff", kId = "33221100 5544 7766 8899aabbccddeeff ";
  // 1.0f and 2.0f with the lowest byte first, three times each.
  const std::string kOnes = "0000803f 0000803f 0000803f ", kTwos = "00000040 00000040 00000040 ";
  // Ada presents and owns the relay, so the server accepts the actions that go through hers.
  NetworkedBehaviourManager& relay = ada_->Relay();
};

TEST_F(StateKeepersTest, ALayoutKeepsTheLatestOfEachEditAndNothingOfWhatIsGone) {
  for (const int id : {7, 8}) {
    relay.IntBoolTextTextArrayActionServerRpc(Layout, 0, 1, id, true, kIdText, Lines{kIdText});
    relay.IntVectorArrayActionServerRpc(Layout, 0, 3, id, Vectors{Vec3(2), Vec3(2)});
    relay.IntActionServerRpc(Layout, 0, 5, id);
    // The first vector claims nine but two vectors follow. The kept record says one, the number
    // that fits them.
    relay.IntVectorArrayActionServerRpc(Layout, 0, 19, id, Vectors{Vec3(9, 1, 1), Vec3(2), Vec3(2)});  // a wrong count
  }
  relay.IntVectorArrayActionServerRpc(Layout, 0, 3, 7, Vectors{Vec3(1), Vec3(2)});
  relay.IntActionServerRpc(Layout, 0, 6, 7);
  relay.IntBoolActionServerRpc(Layout, 0, 2, 8, true);
  // Comes after the removal of 8 and must not bring it back; the same goes for action 22 below.
  relay.IntVectorArrayActionServerRpc(Layout, 0, 3, 8, Vectors{Vec3(1), Vec3(1)});  // a grab's last pose
  relay.IntActionServerRpc(Layout, 0, 22, 8);
  // "no id" cannot be parsed as an id, so 9 leaves no record at all.
  relay.IntBoolTextTextArrayActionServerRpc(Layout, 0, 1, 9, true, "no id", Lines{});
  // Records stand in the order of their latest edit: the pose of 7 was sent again and so follows
  // record 13. Action 6 leaves nothing of action 5, and of 8 just its removal remains.
  EXPECT_EQ(StateOf(Layout), FromHex("01 0700" + kId + "01 0100" + kId + "13 0700" + kOnes + kTwos + kTwos + "03 0700" +
                                     kOnes + kTwos + "06 0700  02 0800 01"));
}

TEST_F(StateKeepersTest, UngroupsComeBeforeTheirPartAndASceneryComesBackWithItsParts) {
  relay.IntIntTextActionServerRpc(Layout, 0, 4, 3, 5, "p");
  relay.IntVectorArrayActionServerRpc(Layout, 0, 3, 5, Vectors{Vec3(1), Vec3(2)});
  for (const char* node : {"a", "b"}) relay.IntStringActionServerRpc(Layout, 0, 11, 5, node);
  relay.IntStringActionServerRpc(Layout, 0, 12, 5, "b");
  const std::string part = "04 0300 0500 0170  03 0500" + kOnes + kTwos;
  // The node b was taken back by action 12. The ungroup was sent after the part's record and yet
  // has to come before it.
  EXPECT_EQ(StateOf(Layout), FromHex("0b 0500 0100 0161" + part));
  relay.IntBoolActionServerRpc(Layout, 0, 2, 3, false);
  EXPECT_EQ(StateOf(Layout), FromHex("02 0300 00"));
  // Adding 3 again brings back its part 5 with the part's move, but not the ungroup of node a.
  relay.IntBoolTextTextArrayActionServerRpc(Layout, 0, 1, 3, false, kIdText, Lines{});
  EXPECT_EQ(StateOf(Layout), FromHex("02 0300 00  01 0300" + kId + "00 0000" + part));
}

TEST_F(StateKeepersTest, APartThatGetsTheIdOfARemovedComponentKeepsItsMoves) {
  relay.IntBoolActionServerRpc(Layout, 0, 2, 5, true);
  relay.IntIntTextActionServerRpc(Layout, 0, 4, 0, 5, "p");
  relay.IntVectorArrayActionServerRpc(Layout, 0, 3, 5, Vectors{Vec3(1), Vec3(2)});
  // The removal of the old 5 stays in front. If it were applied after the part is made, it would
  // take the new 5 and its move away.
  EXPECT_EQ(StateOf(Layout), FromHex("02 0500 01  04 0000 0500 0170  03 0500" + kOnes + kTwos));
}

TEST_F(StateKeepersTest, ChecklistEditsFollowTheirSteps) {
  relay.IntIntTextActionServerRpc(Layout, 0, 17, 0, 6, "old");
  // Action 15 drops the edits before it, here "old".
  relay.BoolStringActionServerRpc(Layout, 0, 15, true, "c");
  relay.IntIntTextActionServerRpc(Layout, 0, 17, 0, 6, "a");
  relay.IntIntTextActionServerRpc(Layout, 0, 17, 1, 6, "b");
  relay.IntIntTextActionServerRpc(Layout, 0, 17, 0, 4, "");
  // Modification 4 on step 0 drops that step's "a" and moves the later steps down by one. The "b"
  // sent for step 1 is thus kept for step 0, behind the modification.
  EXPECT_EQ(StateOf(Layout), FromHex("0f 01 0163  11 0000 0400 00  11 0000 0600 0162"));
}

TEST_F(StateKeepersTest, StepsMoveTheUndoRecords) {
  for (const uint8_t id : {1, 2, 3}) relay.ByteArrayActionServerRpc(Undo, 0, 5, Bytes{id, 0});
  relay.ByteArrayActionServerRpc(Undo, 0, 9, Bytes{1, 0});  // cut short
  relay.ByteArrayActionServerRpc(Undo, 0, 15, std::nullopt);
  relay.ByteArrayActionServerRpc(Undo, 0, 14, std::nullopt);
  // Two lists, each with its count in front. The two steps have taken 3 and then 2 from the first
  // into the second, and the record that was cut short is in neither.
  EXPECT_EQ(StateOf(Undo), FromHex("0100 05 0100  0200 05 0300 05 0200"));
  // A new record empties the second list, so the step after it finds 4 alone to move.
  relay.ByteArrayActionServerRpc(Undo, 0, 6, Bytes{4, 0});
  relay.ByteArrayActionServerRpc(Undo, 0, 13, std::nullopt);
  EXPECT_EQ(StateOf(Undo), FromHex("0100 05 0100  0100 06 0400"));
}

TEST_F(StateKeepersTest, TheOtherChannelsHaveTheirRecordsUntilTheNextLoad) {
  using Points = std::vector<StringVector3Struct>;
  relay.IntIntActionServerRpc(Animation, -1, 0, 1, 2);
  // The later command replaces the earlier one: just 4 is in the state.
  for (const int command : {6, 4}) relay.IntBoolActionServerRpc(Animation, -1, command, 10, false);
  for (const int number : {1, 2})
    relay.IntStringVector3StructArrayActionServerRpc(Measurement, 0, 3, number, Points{{"a", Vec3(1)}});
  // Number 1 comes again with a blank point and drops out, which leaves number 2.
  relay.IntStringVector3StructArrayActionServerRpc(Measurement, 0, 3, 1, Points{{}});
  relay.BoolStringActionServerRpc(HideShow, 0, 0, false, "a");
  // Action 1 clears what was hidden before it, so the text kept is "False,b|", eight bytes,
  // without a.
  relay.BoolStringActionServerRpc(HideShow, 0, 1, true, "");
  relay.BoolStringActionServerRpc(HideShow, 0, 0, false, "b");
  relay.IntBoolActionServerRpc(Manipulation, 0, 0, 3, true);
  relay.IntVectorArrayActionServerRpc(Manipulation, 0, 0, 0, Vectors{Vec3(2), Vec3(2)});
  // A single vector replaces the first of the two and leaves the second: 2,2,2 and 2,2,2 become
  // 1,1,1 and 2,2,2.
  relay.IntVectorArrayActionServerRpc(Manipulation, 0, 0, 0, Vectors{Vec3(1)});
  relay.IntVectorActionServerRpc(Manipulation, 0, 0, 4, Vec3(1));
  for (const int instance : {1, 2})
    relay.StringIntStringActionServerRpc(SwapMaterial, instance, 3, std::to_string(instance), 2, "m");
  // Takes back the swap of instance 1; the one of instance 2 stays.
  relay.IntActionServerRpc(SwapMaterial, 1, 5, 0);
  relay.IntStringActionServerRpc(Waypoints, 0, 2, 0, "a");
  relay.IntStringActionServerRpc(Waypoints, 0, 2, 1, "b");
  // The pieces a and b make up the text kept. This c, again with number 0, does not get into it.
  relay.IntStringActionServerRpc(Waypoints, 0, 2, 0, "c");
  for (const int alternative : {-2, -3}) relay.IntStringActionServerRpc(SwapComponent, 7, 0, alternative, kIdText);
  for (const char* path : {"0", "1"}) relay.BoolStringActionServerRpc(ProductStructure, 7, 1, true, path);
  relay.BoolStringActionServerRpc(ProductStructure, 7, 1, false, "0");
  relay.AnyActionServerRpc(ProductStructure, 7, 2, std::nullopt, std::nullopt, Lines{"1", "c"}, std::nullopt);

  const std::pair<NetworkedActionType, std::string> expected[] = {
      {Animation, "01 ffff 0100 0200  02 ffff 0400 0a00 00"},
      {Measurement, "03 0200 0161" + kOnes},
      {HideShow, "08 46616c7365 2c 62 7c"},
      {Manipulation, "01 01 0300 0200" + kOnes + kTwos + "0100 0400" + kOnes},
      {SwapMaterial, "03 0200 0132 0200 016d"},
      {Waypoints, "02 6162"},
      {SwapComponent, "0700 feff" + kId + "00  0700 fdff" + kId + "01"},
      {ProductStructure, "01 0700 0131  02 0700 0131 0163"}};
  for (const auto& [channel, hex] : expected) EXPECT_EQ(StateOf(channel), FromHex(hex)) << static_cast<int>(channel);
  ada_->User->LoadServerRpc("", ExperienceType{}, "", false, std::nullopt);
  // A load empties every one of these channels, but an empty state is not zero bytes long for
  // Manipulation: it is a single 00.
  for (const auto& [channel, hex] : expected) EXPECT_EQ(StateOf(channel), FromHex(channel == Manipulation ? "00" : ""));
}

}  // namespace
