/*
 * Declares a pair of calls for each shape of payload that an action can have: a public one to the
 * server and a private reply with the same arguments for the clients. Callers pick the pair by
 * payload, while the leading action type, model reference and action id say what the call means.
 * Channel states go to a client by separate calls, as a whole or in chunks. The routines that send
 * chunks are kept by client, so that they can be cancelled.
 */
#pragma once

#include <map>
#include <type_traits>

#include "engine/net/RemoteCall.h"
#include "protocol/INetworkedActionManager.h"
#include "protocol/NetworkValues.h"
#include "protocol/SessionObject.h"

namespace brindlow {

// A channel or an action id in a call: an int or any enumeration, sent packed.
struct ActionNumber {
  // Both constructors convert implicitly, so callers pass LayoutAction::LockComponent or a plain
  // int without a cast. The default of 0 lets one be made before Read fills it.
  ActionNumber(int number = 0) : value(number) {}
  template <class Enum>
    requires std::is_enum_v<Enum>
  ActionNumber(Enum number) : value(static_cast<int>(number)) {}

  // Only the number travels, not its enumeration, so the receiver needs the action type of the
  // same call to know what an action id means.
  void Write(engine::NetworkWriter& writer) const { writer.Write(value); }
  void Read(engine::NetworkReader& reader) { reader.Read(value); }
  int value;
};

// Called with (actionType, modelRef, actionId, payload…).
template <class... Payload>
struct ActionServerRpc : engine::ServerRpc<ActionNumber, int, ActionNumber, Payload...> {
  using engine::ServerRpc<ActionNumber, int, ActionNumber, Payload...>::ServerRpc;
  using Reply = engine::ClientRpc<ActionNumber, int, ActionNumber, Payload...>;
};

// The relay through which every shared edit travels: from the presenter's client, which owns it, to the server's
// channel controllers and on to those of all other clients. It also sends late joiners the channels' states.
//   relay->IntActionServerRpc(NetworkedActionType::Layout, 0, LayoutAction::LockComponent, instanceId);
class NetworkedBehaviourManager : public SessionObject<INetworkedActionManager> {
 public:
  // Both sizes are in bytes. A chunk is smaller than the largest whole state; cut by 1300, a state
  // of 3000 bytes gives chunks of 1300, 1300 and 400.
  static constexpr size_t kWholeStateLimit = 1340;
  static constexpr size_t kChunkSize = 1300;

  NetworkedBehaviourManager();

  // The template arguments name only the payload, as ActionServerRpc puts the three leading
  // numbers in front. This call carries four lists, for actions whose values fit none of the
  // shapes below.
  ActionServerRpc<ArrayArgument<bool>, ArrayArgument<int>, ArrayArgument<std::string>, ArrayArgument<engine::Vec3>>
      AnyActionServerRpc{*this, 1873776010};
  ActionServerRpc<int> IntActionServerRpc{*this, 111858827};
  ActionServerRpc<bool> BoolActionServerRpc{*this, 582359723};
  ActionServerRpc<ArrayArgument<uint8_t>> ByteArrayActionServerRpc{*this, 1191714657};
  ActionServerRpc<int, bool> IntBoolActionServerRpc{*this, 2431293854};
  ActionServerRpc<int, bool, TextArgument> IntBoolTextActionServerRpc{*this, 1803566600};
  ActionServerRpc<int, bool, TextArgument, ArrayArgument<std::string>> IntBoolTextTextArrayActionServerRpc{*this,
                                                                                                           3949929375};
  ActionServerRpc<int, int, TextArgument> IntIntTextActionServerRpc{*this, 3575990503};
  ActionServerRpc<int, ArrayArgument<engine::Vec3>> IntVectorArrayActionServerRpc{*this, 628823453};
  ActionServerRpc<int, engine::Vec3> IntVectorActionServerRpc{*this, 1815279884};
  ActionServerRpc<int, TextArgument> IntStringActionServerRpc{*this, 3196550398};
  ActionServerRpc<int, int> IntIntActionServerRpc{*this, 824713092};
  ActionServerRpc<int, int, engine::Vec3> IntIntVectorActionServerRpc{*this, 3459524495};
  ActionServerRpc<bool, TextArgument> BoolStringActionServerRpc{*this, 1456368944};
  ActionServerRpc<int, ArrayArgument<StringVector3Struct>> IntStringVector3StructArrayActionServerRpc{*this,
                                                                                                      3612964634};
  ActionServerRpc<TextArgument, TextArgument, bool> StringStringBoolActionServerRpc{*this, 3413986676};
  ActionServerRpc<TextArgument, int, TextArgument> StringIntStringActionServerRpc{*this, 1151674874};

  // Server only. Both cancel the chunks that are still to be sent: to all clients, and to this one.
  void ClearStates();
  void SetStatesForUser(engine::ClientId clientId);

  static std::vector<engine::Bytes> GetSplitArrays(const engine::Bytes& state);

 protected:
  void OnNetworkSpawn() override;

 private:
  void Initialise();
  // The payload types are deduced from toServer alone, since a nested Reply can't be deduced. A
  // reply with other arguments therefore doesn't compile, which keeps calls of different shapes
  // from being paired.
  template <class Operation, class... Payload>
  void Relay(std::string_view kind, ActionServerRpc<Payload...>& toServer,
             typename ActionServerRpc<Payload...>::Reply& toClients, Operation operation);
  void SendState(engine::ClientId clientId, int actionType, const engine::Bytes& state);
  // Takes the chunks by value, so the routine has a list of its own and doesn't depend on the
  // caller's, which may be gone before the last chunk is sent.
  engine::Routine SendStates(engine::ClientId clientId, int actionType, std::vector<engine::Bytes> chunks);

  // Reply takes its types from the server call, so a change to a payload above changes both
  // directions at once. The server calls must stay declared before these lines.
  decltype(AnyActionServerRpc)::Reply AnyActionClientRpc{*this, 4069332882};
  decltype(IntActionServerRpc)::Reply IntActionClientRpc{*this, 1204203234};
  decltype(BoolActionServerRpc)::Reply BoolActionClientRpc{*this, 1452529923};
  decltype(ByteArrayActionServerRpc)::Reply ByteArrayActionClientRpc{*this, 2484211052};
  decltype(IntBoolActionServerRpc)::Reply IntBoolActionClientRpc{*this, 1401088150};
  decltype(IntBoolTextActionServerRpc)::Reply IntBoolTextActionClientRpc{*this, 2339647231};
  decltype(IntBoolTextTextArrayActionServerRpc)::Reply IntBoolTextTextArrayActionClientRpc{*this, 302728926};
  decltype(IntIntTextActionServerRpc)::Reply IntIntTextActionClientRpc{*this, 3723973223};
  decltype(IntVectorArrayActionServerRpc)::Reply IntVectorArrayActionClientRpc{*this, 2419368063};
  decltype(IntVectorActionServerRpc)::Reply IntVectorActionClientRpc{*this, 3173535591};
  decltype(IntStringActionServerRpc)::Reply IntStringActionClientRpc{*this, 3539608514};
  decltype(IntIntActionServerRpc)::Reply IntIntActionClientRpc{*this, 1825995789};
  decltype(IntIntVectorActionServerRpc)::Reply IntIntVectorActionClientRpc{*this, 2400412010};
  decltype(BoolStringActionServerRpc)::Reply BoolStringActionClientRpc{*this, 4074430835};
  decltype(IntStringVector3StructArrayActionServerRpc)::Reply IntStringVector3StructArrayActionClientRpc{*this,
                                                                                                         3425396138};
  decltype(StringStringBoolActionServerRpc)::Reply StringStringBoolActionClientRpc{*this, 583077134};
  decltype(StringIntStringActionServerRpc)::Reply StringIntStringActionClientRpc{*this, 1535789504};

  engine::ClientRpc<int, ArrayArgument<uint8_t>> TargetStateClientRpc{*this, 4226388030};
  engine::ClientRpc<int, int> TargetPrepareForStateSegmentsClientRpc{*this, 3484279841};
  engine::ClientRpc<int, ArrayArgument<uint8_t>> TargetSendChunkClientRpc{*this, 3989110724};

  // A multimap, as one client can have several states on their way in chunks at the same time.
  std::multimap<engine::ClientId, engine::RoutineHandle> chunkSenders_;
};

}  // namespace brindlow
