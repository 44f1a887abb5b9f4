/*
 * Carries edits and states between the clients and the channel controllers. An edit arrives at the
 * server through a server call, is applied to the companion there and then goes out to the
 * clients, where the owner skips it. A late joiner's state takes another path: SetStatesForUser
 * collects the states from the companion and sends each one whole or, when it is long, as an
 * announcement followed by chunks from a routine. The running routines are kept in chunkSenders_,
 * so that a new answer or a clearing can stop them.
 */
#include "protocol/NetworkedBehaviourManager.h"

namespace brindlow {

using namespace engine;

namespace {

constexpr double kSecondsBeforeChunks = 1;

template <class T>
std::string PayloadText(const T& value, bool) {
  return LogText(value);
}

// Preferred over the general template for arrays. Bytes appear as their count on both sides, or as
// nothing when absent; other arrays are written out or counted on the server and shortened to
// "..." on a client.
template <class T>
std::string PayloadText(const ArrayArgument<T>& array, bool onServer) {
  if constexpr (std::is_same_v<T, uint8_t>) {
    return array.IsAbsent() ? "" : LogText(array.size());
  } else if constexpr (std::is_same_v<T, StringVector3Struct>) {
    return onServer ? LogText(array.size()) : "...";
  } else {
    std::vector<std::string> texts;
    for (const T& element : array) texts.push_back(LogText(element));
    return onServer ? fmt::to_string(fmt::join(texts, ",")) : "...";
  }
}

struct Envelope {
  int actionType, modelRef, actionId;
};

// For example, an "Int" action on the server with channel 2, model 0, action 3, value 5 and owner
// 7 gives "[NetworkManager Server] IntAction(2, 0, 3, 5) [ID=7]". Two kinds also show on clients
// whether the local user is the owner.
template <class... Payload>
std::string ActionLine(const NetworkBehaviour& relay, std::string_view kind, Envelope envelope,
                       const Payload&... payload) {
  const bool onServer = relay.IsServer();
  const std::string values = kind == "Any" ? ", ..." : ((", " + PayloadText(payload, onServer)) + ...);
  const std::string isOwner = LogText(relay.IsOwner());
  return fmt::format("[NetworkManager {}] {}Action({}, {}, {}{}){} [ID={}]{}", onServer ? "Server" : "Client", kind,
                     envelope.actionType, envelope.modelRef, envelope.actionId, values,
                     !onServer && kind == "IntBoolTextTextArray" ? " owner=" + isOwner : "", relay.OwnerClientId(),
                     !onServer && kind == "StringIntString" ? " " + isOwner : "");
}

}  // namespace

// Connects one kind of action in both directions. The same handler serves server and clients, and
// `operation` is the controller method that finally receives the arguments.
template <class Operation, class... Payload>
void NetworkedBehaviourManager::Relay(std::string_view kind, ActionServerRpc<Payload...>& toServer,
                                      typename ActionServerRpc<Payload...>::Reply& toClients, Operation operation) {
  const auto apply = [=, this](ActionNumber actionType, int modelRef, ActionNumber actionId,
                               const Payload&... payload) {
    if (isVerbose_) Log(ActionLine(*this, kind, {actionType.value, modelRef, actionId.value}, payload...));
    if (IsClient() && IsOwner()) return;  // the feature has made the edit already, before sending it
    // The inner function holds copies of the arguments, because a controller may keep the action
    // and run it after this call has returned.
    Tell(&INetworkedActionManager::PerformAction, actionType.value,
         [=](INetworkedBehaviour& controller) { (controller.*operation)(modelRef, actionId.value, payload...); });
  };
  toClients.Handle(apply);
  // The server applies the action before passing it on, so its own state already contains the edit
  // when the clients hear of it. `toClients` is captured by reference and therefore has to live as
  // long as the handler; the constructor passes members.
  toServer.Handle([apply, &toClients](const auto&... arguments) {
    apply(arguments...);
    toClients(arguments...);
  });
}

// The handlers are set during construction, so they are in place before the object spawns. The
// name given to each kind is used for the log, where ActionLine compares some of them literally.
NetworkedBehaviourManager::NetworkedBehaviourManager() {
  Relay("Any", AnyActionServerRpc, AnyActionClientRpc, &INetworkedBehaviour::PerformAnyAction);
  Relay("Int", IntActionServerRpc, IntActionClientRpc, &INetworkedBehaviour::PerformIntAction);
  Relay("Bool", BoolActionServerRpc, BoolActionClientRpc, &INetworkedBehaviour::PerformBoolAction);
  Relay("ByteArray", ByteArrayActionServerRpc, ByteArrayActionClientRpc, &INetworkedBehaviour::PerformByteArrayAction);
  Relay("IntBool", IntBoolActionServerRpc, IntBoolActionClientRpc, &INetworkedBehaviour::PerformIntBoolAction);
  Relay("IntBoolText", IntBoolTextActionServerRpc, IntBoolTextActionClientRpc,
        &INetworkedBehaviour::PerformIntBoolStringAction);
  Relay("IntBoolTextTextArray", IntBoolTextTextArrayActionServerRpc, IntBoolTextTextArrayActionClientRpc,
        &INetworkedBehaviour::PerformIntBoolStringStringArrayAction);
  Relay("IntIntText", IntIntTextActionServerRpc, IntIntTextActionClientRpc,
        &INetworkedBehaviour::PerformIntIntStringAction);
  Relay("IntVectorArray", IntVectorArrayActionServerRpc, IntVectorArrayActionClientRpc,
        &INetworkedBehaviour::PerformIntVectorArrayAction);
  Relay("IntVector", IntVectorActionServerRpc, IntVectorActionClientRpc, &INetworkedBehaviour::PerformIntVectorAction);
  Relay("IntString", IntStringActionServerRpc, IntStringActionClientRpc, &INetworkedBehaviour::PerformIntStringAction);
  Relay("IntInt", IntIntActionServerRpc, IntIntActionClientRpc, &INetworkedBehaviour::PerformIntIntAction);
  Relay("IntIntVector", IntIntVectorActionServerRpc, IntIntVectorActionClientRpc,
        &INetworkedBehaviour::PerformIntIntVectorAction);
  Relay("BoolString", BoolStringActionServerRpc, BoolStringActionClientRpc,
        &INetworkedBehaviour::PerformBoolStringAction);
  Relay("IntStringVector3StructArray", IntStringVector3StructArrayActionServerRpc,
        IntStringVector3StructArrayActionClientRpc, &INetworkedBehaviour::PerformIntStringVector3StructArrayAction);
  Relay("StringStringBool", StringStringBoolActionServerRpc, StringStringBoolActionClientRpc,
        &INetworkedBehaviour::PerformStringStringBoolAction);
  Relay("StringIntString", StringIntStringActionServerRpc, StringIntStringActionClientRpc,
        &INetworkedBehaviour::PerformStringIntStringAction);

  TargetStateClientRpc.Handle(Telling(&INetworkedActionManager::SetState));
  TargetPrepareForStateSegmentsClientRpc.Handle(Telling(&INetworkedActionManager::SendStateAlert));
  TargetSendChunkClientRpc.Handle(Telling(&INetworkedActionManager::SendChunk));
}

void NetworkedBehaviourManager::OnNetworkSpawn() {
  Initialise();
  Trace("[NetworkManager] OnStartClient()");
}

void NetworkedBehaviourManager::Initialise() {
  if (!ReadVerbosity()) return;
  Trace("[NetworkManager] Initialise(...)");
  // An existing companion is kept and only emptied, so its controllers are not added a second
  // time.
  if (companion_) return ClearStates();
  CreateCompanion();
  Tell(&INetworkedActionManager::Initialise);
}

void NetworkedBehaviourManager::ClearStates() {
  // The exchange empties the member first, so the senders are stopped on a detached collection.
  // They have to end here, or they would go on sending chunks of states that are being cleared.
  for (auto& [client, sender] : std::exchange(chunkSenders_, {})) sender.Stop();
  Tell(&INetworkedActionManager::ClearStates);
}

void NetworkedBehaviourManager::SetStatesForUser(ClientId clientId) {
  if (!IsServer() || !companion_) return;
  Trace("[NetworkManager] SetStatesForUser({})", clientId);
  // Chunks of an earlier answer would be joined with those of this one.
  for (auto& [client, sender] : chunkSenders_)
    if (client == clientId) sender.Stop();
  // Removes finished senders of other users as well, which otherwise would stay until ClearStates.
  std::erase_if(chunkSenders_, [](const auto& entry) { return !entry.second.IsRunning(); });

  const INetworkedActionManager::States states = companion_->GetStatesOfSession();
  if (states.empty()) LogVerbose("[NetworkManager] No state data available");
  for (const auto& [actionType, state] : states) SendState(clientId, actionType, state);
}

// A state of exactly kWholeStateLimit bytes still goes whole. For a longer one the number of
// chunks is sent ahead, which tells the receiver how many to expect.
void NetworkedBehaviourManager::SendState(ClientId clientId, int actionType, const Bytes& state) {
  LogVerbose("[NetworkManager] Sending state (action={}, bytes={})", actionType, state.size());
  if (state.size() <= kWholeStateLimit) return TargetStateClientRpc.To(Recipients::Only(clientId), actionType, state);
  std::vector<Bytes> chunks = GetSplitArrays(state);
  TargetPrepareForStateSegmentsClientRpc.To(Recipients::Only(clientId), actionType, static_cast<int>(chunks.size()));
  // Each long state has its own routine, so chunks of different channels can alternate on the way
  // to one user; the action type sent with each chunk keeps them apart.
  chunkSenders_.emplace(clientId, StartRoutine(SendStates(clientId, actionType, std::move(chunks))));
}

// Were kChunkSize 1000, a state of 2500 bytes would give pieces of 1000, 1000 and 500; the minimum
// keeps the last one within the data. An empty state gives no pieces.
std::vector<Bytes> NetworkedBehaviourManager::GetSplitArrays(const Bytes& state) {
  std::vector<Bytes> chunks;
  for (size_t start = 0; start < state.size(); start += kChunkSize)
    chunks.emplace_back(state.data() + start, state.data() + std::min(start + kChunkSize, state.size()));
  return chunks;
}

// The chunks are taken by value so that they live in the coroutine's frame; a reference would
// dangle once SendState has returned.
Routine NetworkedBehaviourManager::SendStates(ClientId clientId, int actionType, std::vector<Bytes> chunks) {
  co_await Seconds(kSecondsBeforeChunks);
  for (const Bytes& chunk : chunks) {
    TargetSendChunkClientRpc.To(Recipients::Only(clientId), actionType, chunk);
    // Spreads the chunks over frames, one in each, instead of queueing a long state all at once.
    co_await NextFrame();
  }
}

}  // namespace brindlow
