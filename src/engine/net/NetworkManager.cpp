/*
 * Keeps the network objects of a server and its clients in step over one transport. OnUpdate takes
 * events in: reliable packets are split into messages, checked against what this side may receive,
 * and applied to the objects. Outgoing messages gather in an outbox for each peer, which
 * OnLateUpdate flushes, while unreliable packets go out at once. The server decides on spawning,
 * ownership and despawning, and relays the variables that owners write. Shutdown drops the
 * transport and peers but leaves the objects to OnUpdate, as it can be reached in the middle of an
 * event.
 */
#include "engine/net/NetworkManager.h"

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/data/DataError.h"
#include "engine/data/Fields.h"
#include "engine/net/NetworkVariable.h"
#include "engine/net/RemoteCall.h"
#include "engine/net/UdpTransport.h"

namespace engine {
namespace {

constexpr uint32_t kFramingVersion = 1;
constexpr size_t kBatchSize = 64 << 10;
constexpr size_t kMaxUnreliableSize = 4 << 10;

// A failure in an object's own code is not the peer's fault.
template <class Step>
void Guarded(std::string_view what, Step step) {
  // Everything is caught, so that the steps after it, such as entering or destroying the object,
  // still run.
  try {
    step();
  } catch (...) {
    Log::Failure(what);
  }
}

}  // namespace

COMPONENT(NetworkManager)

// Starting and stopping ----------------------------------------------------------------------

bool NetworkManager::StartClient(const std::string& address, uint16_t port) {
  return role_ == Role::None && StartClient(UdpTransport::Connect(address, port));
}

bool NetworkManager::StartClient(std::unique_ptr<Transport> transport) {
  if (!Start(Role::Client, std::move(transport))) return false;
  // The server's entry must exist before the first update: Send queues to it, and Take skips peers
  // without one.
  peers_[kServerClientId];
  return true;
}

bool NetworkManager::StartServer(std::unique_ptr<Transport> transport) {
  return Start(Role::Server, std::move(transport));
}

bool NetworkManager::Start(Role role, std::unique_ptr<Transport> transport) {
  // After Shutdown this still refuses, until FinishShutdown has reset the role.
  if (role_ != Role::None || !transport) return false;
  role_ = role;
  transport_ = std::move(transport);
  return true;
}

void NetworkManager::Shutdown() {
  transport_.reset();
  peers_.clear();
}

bool NetworkManager::HasDelivered() const {
  const auto isFlushed = [](const auto& peer) { return peer.second.outbox.Data().empty(); };
  return !transport_ || (std::ranges::all_of(peers_, isFlushed) && transport_->HasDelivered());
}

void NetworkManager::FinishShutdown() {
  while (!objects_.empty()) {
    // Each object leaves the map before its handler runs, highest id first, so a handler can
    // change the map without breaking the loop.
    const auto last = objects_.extract(std::prev(objects_.end()));
    if (last.mapped()) Remove(*last.mapped());
  }
  // The role is reset before the event is raised, so a handler can start anew.
  localId_ = kServerClientId;
  (std::exchange(role_, Role::None) == Role::Server ? ServerStopped : ClientStopped)();
}

void NetworkManager::OnUpdate() {
  if (transport_) {
    // A handler may shut the manager down halfway; the events left are then skipped.
    for (const Transport::Event& event : transport_->Poll())
      if (transport_) Take(event);
  }
  if (role_ != Role::None && !transport_) FinishShutdown();
}

void NetworkManager::OnLateUpdate() {
  for (auto& [id, peer] : peers_) Flush(id, peer);
}

// Objects ------------------------------------------------------------------------------------

const NetworkManager::NetworkClient* NetworkManager::FindClient(ClientId client) const {
  const auto found = peers_.find(client);
  return IsServer() && found != peers_.end() ? &found->second.client : nullptr;
}

NetworkBehaviour* NetworkManager::FindObject(uint32_t id) const {
  const auto found = objects_.find(id);
  return found == objects_.end() ? nullptr : found->second.Get();
}

NetworkBehaviour* NetworkManager::Instantiate(const ComponentClass& objectClass) {
  SceneObject* holder = World::Get().Create(std::string(objectClass.Name()), &Owner());
  return static_cast<NetworkBehaviour*>(holder->Add(objectClass));
}

void NetworkManager::Spawn(NetworkBehaviour& object, ClientId owner) {
  assert(IsServer() && !object.IsSpawned());
  // Attach comes first, as values that OnNetworkSpawn sets are to travel in the spawn message.
  Attach(object, nextObjectId_++, owner);
  SendSpawn(object, Recipients::All());
}

void NetworkManager::SpawnAsPlayerObject(NetworkBehaviour& object, ClientId owner) {
  peers_.at(owner).client.PlayerObject = &object;
  Spawn(object, owner);
}

void NetworkManager::Attach(NetworkBehaviour& object, uint32_t id, ClientId owner) {
  object.manager_ = this;
  object.objectId_ = id;
  object.ownerId_ = owner;
  // The object enters the map after its handler: until then SendVariable does not find it on the
  // server and sends nothing, as the spawn message will carry the value.
  Guarded("Spawning a network object", [&] { object.OnNetworkSpawn(); });
  objects_[id] = &object;
}

void NetworkManager::ChangeOwnership(NetworkBehaviour& object, ClientId owner) {
  assert(object.IsServer());
  if (std::exchange(object.ownerId_, owner) == owner) return;
  NetworkWriter message;
  message.WriteAll(Message::Ownership, object.objectId_, owner);
  Send(Recipients::All(), message);
}

void NetworkManager::Despawn(NetworkBehaviour& object) {
  assert(object.IsServer());
  NetworkWriter message;
  message.WriteAll(Message::Despawn, object.objectId_);
  Send(Recipients::All(), message);
  Remove(object);
}

void NetworkManager::Remove(NetworkBehaviour& object) {
  objects_.erase(object.objectId_);
  // The handler may destroy the object itself, and then nothing is left to do.
  const Ref<NetworkBehaviour> alive = &object;
  Guarded("Despawning a network object", [&] { object.OnNetworkDespawn(); });
  if (!alive) return;
  object.manager_ = nullptr;
  World::Get().Destroy(&object.Owner());
}

bool NetworkManager::CheckOwner(const NetworkBehaviour& object, ClientId caller) const {
  if (object.ownerId_ == caller) return true;
  Log::Error("Only the owner can invoke a ServerRpc that requires ownership!");
  return false;
}

// Sending ------------------------------------------------------------------------------------

void NetworkManager::Send(Recipients recipients, const NetworkWriter& message) {
  for (auto& [id, peer] : peers_) {
    // A client's one peer is the server, so the recipients matter on the server alone.
    if (IsServer() && !recipients.Include(id)) continue;
    // With 65,000 bytes waiting, a message of 1,000 would pass 65,536, so the outbox goes out
    // first. A message that is larger on its own still goes out whole.
    if (peer.outbox.Data().size() + message.Data().size() > kBatchSize) Flush(id, peer);
    peer.outbox.Write(static_cast<uint32_t>(message.Data().size()));
    peer.outbox.WriteBytes(message.Data());
  }
}

void NetworkManager::Flush(ClientId id, Peer& peer) {
  if (!peer.outbox.Data().empty()) transport_->Send(id, Lane::Reliable, peer.outbox.Take());
}

void NetworkManager::SendSpawn(const NetworkBehaviour& object, Recipients recipients) {
  // The class goes out as its place in `classes_`, and the variables in order without names, so
  // server and clients must have both in the same order.
  const auto objectClass = std::ranges::find(classes_, &object.Class());
  assert(objectClass != classes_.end() && "missing in SetObjectClasses");
  NetworkWriter message;
  message.WriteAll(Message::Spawn, object.objectId_, static_cast<uint8_t>(objectClass - classes_.begin()),
                   object.ownerId_);
  for (const NetworkVariableBase* variable : object.variables_) variable->Write(message);
  Send(recipients, message);
}

void NetworkManager::SendVariable(const NetworkVariableBase& variable, Recipients recipients) {
  const uint32_t id = variable.object_.objectId_;
  if (IsServer() && !FindObject(id)) return;  // the spawn message is yet to come, and will hold the value
  NetworkWriter message;
  message.WriteAll(Message::Variable, id, variable.index_);
  variable.Write(message);
  Send(recipients, message);
}

void NetworkManager::SendCall(const RemoteCall& call, Recipients recipients, std::span<const uint8_t> arguments) {
  // A call in the wrong direction is dropped in silence: a client sends those meant for the
  // server, and a server those meant for clients.
  if (!IsListening() || IsClient() != (call.direction_ == RemoteCall::Direction::ToServer)) return;
  if (IsClient() && !CheckOwner(call.object_, localId_)) return;
  NetworkWriter message;
  message.WriteAll(Message::Call, call.object_.objectId_);
  message.WriteFixed(call.id_);
  message.WriteBytes(arguments);
  Send(recipients, message);
}

void NetworkManager::SendUnreliable(std::span<const uint8_t> packet) {
  assert(packet.size() <= kMaxUnreliableSize);
  if (IsConnectedClient()) transport_->Send(kServerClientId, Lane::Unreliable, Bytes(packet.begin(), packet.end()));
}

void NetworkManager::RelayUnreliable(ClientId sender, std::span<const uint8_t> packet) {
  assert(IsServer());
  NetworkWriter relayed;
  relayed.Write(sender);
  relayed.WriteBytes(packet);
  for (const auto& [id, peer] : peers_)
    if (id != sender) transport_->Send(id, Lane::Unreliable, relayed.Data());
}

// Receiving ----------------------------------------------------------------------------------

void NetworkManager::Take(const Transport::Event& event) {
  using Kind = Transport::Event::Kind;
  if (event.kind == Kind::Failed) return Fail();
  // This must precede the test below, as a new client has no entry yet. On a client the event does
  // nothing, as it is the hello that completes the connection.
  if (event.kind == Kind::Connected && IsServer()) return Welcome(event.peer);
  if (!peers_.contains(event.peer)) return;
  if (event.kind == Kind::Disconnected) return Lose(event.peer);
  if (event.kind != Kind::Received) return;
  try {
    ReceivePacket(event);
  } catch (const DataError& error) {
    if (IsClient()) {
      Log::Error("[Network] The server sent a message that can't be read. {}", error.what());
      return Fail();
    }
    Log::Warning("[Network] Client {} sent a message that can't be read, and is disconnected. {}", event.peer,
                 error.what());
    if (transport_) transport_->Disconnect(event.peer);
    // Done here and not left to a later Disconnected event, which Take skips once the entry is
    // gone.
    Lose(event.peer);
  }
}

void NetworkManager::Welcome(ClientId client) {
  peers_[client];
  NetworkWriter hello;
  hello.WriteAll(Message::Hello, kFramingVersion, client);
  // The hello has to come first, since a waiting client accepts nothing else. ClientConnected is
  // raised last, so objects that its handler spawns are not sent twice.
  Send(Recipients::Only(client), hello);
  for (const auto& [id, object] : objects_)
    if (object) SendSpawn(*object, Recipients::Only(client));
  ClientConnected(client);
}

void NetworkManager::Lose(ClientId peer) {
  if (IsClient()) {
    Shutdown();
    return ClientDisconnected(localId_);
  }
  // Erased first, so that the despawn messages below are not queued for it. A handler of the event
  // can keep an object by giving it to another owner.
  peers_.erase(peer);
  ClientDisconnected(peer);
  // A copy is walked, because Despawn erases from the map and its handler may remove further
  // objects.
  for (const auto& [id, object] : std::map(objects_))
    if (object && object->IsSpawned() && object->ownerId_ == peer) Despawn(*object);
}

void NetworkManager::Fail() {
  Shutdown();
  TransportFailure();
}

void NetworkManager::ReceivePacket(const Transport::Event& event) {
  NetworkReader packet(event.packet);
  if (event.lane == Lane::Unreliable) {
    // The server goes by the transport's peer, not by the packet; a client reads the id that
    // RelayUnreliable put in front.
    const ClientId sender = IsServer() ? event.peer : packet.Read<ClientId>();
    if (packet.Rest().size() > kMaxUnreliableSize) throw DataError("An unreliable packet is too long.");
    // A client drops unreliable packets that come before its hello.
    if (IsServer() || IsConnectedClient()) UnreliableReceived(sender, packet.Rest());
    return;
  }
  while (transport_ && !packet.IsAtEnd()) {
    // Each message gets a reader over its own bytes alone, so misreading one cannot run into the
    // next.
    NetworkReader message(packet.ReadBytes(packet.Read<uint32_t>()));
    ReceiveMessage(event.peer, message);
  }
}

void NetworkManager::ReceiveMessage(ClientId sender, NetworkReader& message) {
  const auto kind = message.Read<Message>();
  const bool awaitsHello = IsClient() && !IsConnectedClient();
  // What is allowed is a range of Message's values, so their order matters. A client that waits
  // for its hello accepts that alone.
  const Message first = IsServer() ? Message::Variable : awaitsHello ? Message::Hello : Message::Spawn;
  const Message last = awaitsHello ? Message::Hello : Message::Call;
  if (kind < first || kind > last)
    throw DataError(fmt::format("No message of kind {} is expected.", static_cast<int>(kind)));
  if (kind == Message::Hello) return ReceiveHello(message);

  const auto id = message.Read<uint32_t>();
  if (kind == Message::Spawn) return ReceiveSpawn(id, message);
  NetworkBehaviour* object = FindObject(id);
  if (!object) return;  // it went while the message was under way
  if (kind == Message::Despawn) return Remove(*object);
  if (kind == Message::Ownership) return message.Read(object->ownerId_);
  if (kind == Message::Variable) return ReceiveVariable(sender, *object, message);
  ReceiveCall(sender, *object, message);
}

void NetworkManager::ReceiveHello(NetworkReader& message) {
  const auto version = message.Read<uint32_t>();
  if (version != kFramingVersion)
    throw DataError(fmt::format("It speaks version {} of the protocol, not {}.", version, kFramingVersion));
  message.Read(localId_);
  if (localId_ == kServerClientId) throw DataError("The hello names no client.");
  ClientConnected(localId_);
}

void NetworkManager::ReceiveSpawn(uint32_t id, NetworkReader& message) {
  const auto objectClass = message.Read<uint8_t>();
  const auto owner = message.Read<ClientId>();
  if (objectClass >= classes_.size()) throw DataError(fmt::format("There is no object class {}.", objectClass));
  if (objects_.contains(id)) throw DataError(fmt::format("Object {} is spawned twice.", id));
  // The values are read before Attach, so OnNetworkSpawn finds them set. When reading fails, the
  // object has not been attached yet and is destroyed without a call to OnNetworkDespawn.
  NetworkBehaviour* object = Instantiate(*classes_[objectClass]);
  try {
    for (NetworkVariableBase* variable : object->variables_) variable->Read(message);
    message.ExpectEnd();
  } catch (const DataError&) {
    World::Get().Destroy(&object->Owner());
    throw;
  }
  Attach(*object, id, owner);
}

void NetworkManager::ReceiveVariable(ClientId sender, NetworkBehaviour& object, NetworkReader& message) {
  const auto index = message.Read<uint8_t>();
  if (index >= object.variables_.size()) throw DataError(fmt::format("There is no variable {}.", index));
  NetworkVariableBase& variable = *object.variables_[index];
  // Such a value is ignored and the client stays connected, unlike after a wrong index or an
  // unreadable value.
  if (IsServer() && (variable.writer_ != WrittenBy::Owner || object.ownerId_ != sender)) return;
  variable.Read(message);
  message.ExpectEnd();
  if (IsServer()) SendVariable(variable, Recipients::AllBut(sender));
}

void NetworkManager::ReceiveCall(ClientId sender, NetworkBehaviour& object, NetworkReader& message) {
  const auto id = message.ReadFixed<uint32_t>();
  const auto call = std::ranges::find(object.calls_, id, &RemoteCall::id_);
  // An unknown id or a call meant for the other side counts as an unreadable message, so on the
  // server it costs the client its connection.
  if (call == object.calls_.end() || IsServer() != ((*call)->direction_ == RemoteCall::Direction::ToServer))
    throw DataError(fmt::format("{} takes no call {}.", object.Class().Name(), id));
  // The sender stays connected: its call may have crossed a change of owner.
  if (IsServer() && !CheckOwner(object, sender)) return;
  (*call)->Receive(message);
}

}  // namespace engine
