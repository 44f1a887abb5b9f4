// Clients of a session without an application around them. Any number can run in one world.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/core/World.h"
#include "engine/net/NetworkManager.h"
#include "protocol/AnchorNetworkBehaviour.h"
#include "protocol/BaseNetworkedBehaviour.h"
#include "protocol/CADModelNetworkBehaviour.h"
#include "protocol/NetworkedActionManager.h"
#include "protocol/NetworkedBehaviourManager.h"
#include "protocol/PointerNetworkBehaviour.h"
#include "protocol/RegisterSessionObjects.h"
#include "protocol/UserNetworkBehaviour.h"

namespace brindlow {

// Introduces itself as the application does, and records the calls that its companions get.
class SimulatedClient : public engine::Component {
 public:
  using Requires = engine::Companions<engine::NetworkManager>;

  // Not started yet: see Network().
  static SimulatedClient& Create(std::string name);

  engine::NetworkManager& Network() const { return *Owner().Get<engine::NetworkManager>(); }
  engine::ClientId Id() const { return Network().LocalClientId(); }
  // User is empty until StartLocalPlayer() has run on this client's own user object. The avatar
  // data is a second condition, so this can still be false after that.
  bool HasJoined() const { return User && User->HasAvatarData(); }
  // Dereferences what it finds, as Model() does: call it only once the object exists below this
  // client. SetHostState() looks for both itself because it must cope with their absence.
  NetworkedBehaviourManager& Relay() const { return *Owner().GetBelow<NetworkedBehaviourManager>(); }
  CADModelNetworkBehaviour& Model() const { return *Owner().GetBelow<CADModelNetworkBehaviour>(); }
  template <class T>
  std::vector<T*> ObjectsOf(engine::ClientId owner) const {
    // Searches only below this client's own object, so several clients in one world don't get each
    // other's copies.
    std::vector<T*> objects = Owner().GetAllBelow<T>();
    std::erase_if(objects, [&](T* object) { return object->OwnerClientId() != owner; });
    return objects;
  }

  engine::Ref<UserNetworkBehaviour> User;  // its own
  // "owner of the object: call", as "2: DeletePin 7".
  std::vector<std::string> Heard;
  // While false, Note() returns before it formats anything. Other effects of a call, such as
  // IntActionReceived, still take place.
  bool IsRecording = true;
  // Carries the value alone, without the model or the action id.
  engine::Event<int> IntActionReceived;
};

namespace simulated {

using engine::ClientId;
using engine::Vec3;

// Turns calls into lines of Heard. The base is a parameter because Channel has to extend
// BaseNetworkedBehaviour, while the others are plain components.
template <class Base>
class Recorder : public Base {
 protected:
  // Walks up from the object that the component sits on, so that object must be below a
  // SimulatedClient; the result is dereferenced unchecked.
  SimulatedClient& Client() const { return *this->Owner().template GetInParents<SimulatedClient>(); }
  template <class... Values>
  void Note(const Values&... values) const {
    if (!Client().IsRecording) return;
    const ClientId owner = engine::NetworkID(&this->Owner());
    // Each value gets a space in front, and the fold joins them: for owner 2, "DeletePin" and 7
    // become " DeletePin" and " 7", which gives "2: DeletePin 7". The fold needs at least one
    // value.
    Client().Heard.push_back(fmt::format("{}:{}", owner, ((" " + Text(values)) + ...)));
  }

 private:
  static std::string Text(Vec3 value) { return fmt::format("{},{},{}", value.x, value.y, value.z); }
  static std::string Text(const StringVector3Struct& value) {
    return value.StringValue + "@" + Text(value.VectorValue);
  }
  // Tells an absent text from an empty one, which leaves nothing but the space before it.
  static std::string Text(const TextArgument& value) { return value.IsAbsent() ? "absent" : value; }
  template <class T>
  static std::string Text(const std::vector<T>& array) {
    // Each element goes through the overload for its own type, and the brackets keep an array
    // apart from the values around it. An empty array gives "[]".
    std::vector<std::string> texts;
    for (const T& element : array) texts.push_back(Text(element));
    return fmt::format("[{}]", fmt::join(texts, " "));
  }
  // Takes whatever has no closer overload. A std::string lands here too, because an exact match of
  // the template beats a conversion to TextArgument.
  template <class T>
  static std::string Text(const T& value) {
    return LogText(value);
  }
};

// Stands in for a user's avatar. Calls with an empty body below leave no trace in Heard, so a test
// can't wait for them there.
class User : public Recorder<engine::Component>, public IUserBehaviour {
 public:
  void StartServer() override { Note("StartServer"); }
  void StartClient() override { Note("StartClient"); }
  void StartLocalPlayer() override {
    Note("StartLocalPlayer");
    // Set before the name is sent, since the next line goes through it. The name is that of the
    // scene object, as given to Create().
    Client().User = Owner().Get<UserNetworkBehaviour>();
    Client().User->SetUserDataServerRpc({.userName = Client().Owner().Name()});
  }
  void RemoveFromSession() override { Note("Remove"); }
  void SetTransform(Vec3 position, Vec3 rotation) override { Note("Head", position, rotation); }
  void Load(const std::string&, ExperienceType, const std::string&, bool, const ArrayArgument<std::string>&) override {}
  void SetHostState(bool isHost) override {
    const auto* relay = Client().Owner().GetBelow<NetworkedBehaviourManager>();
    const auto* model = Client().Owner().GetBelow<CADModelNetworkBehaviour>();
    // The last word tells whether the new host already owned both the relay and the model at the
    // moment of this call. It is "-" when either is missing or belongs to someone else, and also
    // when isHost is false.
    Note("Host", isHost, isHost && relay && relay->IsOwner() && model && model->IsOwner() ? "owning" : "-");
  }
  void SetAnchorCreator(float, Vec3, Vec3) override {}
  void RequestState() override {}
  void SetControllerTransform(Vec3 a, Vec3 b, Vec3 c, Vec3 d) override { Note("Controllers", a, b, c, d); }
  void SetPointerTransform(bool transmit, Vec3 position, Vec3 rotation, float length) override {
    // "Ray" is the pointer as part of the user; the separate pointer object notes "Pointer".
    Note("Ray", transmit, position, rotation, length);
  }
  void CreatePointerPin(const TextArgument& mesh, int index, Vec3 position, Vec3 rotation, int instance) override {
    Note("CreatePin", mesh, index, position, rotation, instance);
  }
  void DeletePointerPin(int index) override { Note("DeletePin", index); }
  void HostViewRequest(ClientId client) override { Note("ViewRequest", client); }
  void HostViewResponse(ClientId client, bool ready, const TextArgument& address, int width, int height) override {
    Note("ViewResponse", client, ready, address, width, height);
  }
  void LoadDocument(const TextArgument& id, int64_t size, const TextArgument& name) override {
    Note("Document", id, size, name);
  }
  void SetDefaultCommentsPermissions(CommentsPermissions) override {}
  void SetUserCommentsPermissions(CommentsPermissions permissions) override { Note("Permissions", permissions); }
  void NotifyCommentsChanged() override { Note("Comments"); }
  // Shares its first word with the overload above; only the client and the flag after it tell the
  // two apart in Heard.
  void NotifyCommentsChanged(ClientId client, bool listing) override { Note("Comments", client, listing); }
};

class Model : public Recorder<engine::Component>, public ICADModel {
 public:
  void ComponentAllShown() override {}
  void ComponentHidden(const std::string&) override {}
  void ComponentSelected(const std::string& name) override { Note("Selected", name); }
  void ComponentShown(const std::string&) override {}
  void LoadModel(ExperienceType type, const std::vector<std::string>& additional, const std::string& model,
                 const std::string& experience, bool useOffset) override {
    Note("Load", type, additional, model, experience, useOffset);
  }
  void RefreshTransform() override {}
  // Stays empty even after ComponentSelected() or SelectComponent(), as neither keeps the name.
  std::string SelectedComponent() const override { return {}; }
  void SelectComponent(const std::string&) override {}
  void SetTransform(Vec3 position, Vec3 rotation, float scale) override { Note("Model", position, rotation, scale); }
};

class Pointer : public Recorder<engine::Component>, public IPointerBehaviour {
 public:
  void SetTransform(Vec3 position, Vec3 rotation, float length) override {
    Note("Pointer", position, rotation, length);
  }
};

class Anchor : public Recorder<engine::Component>, public IAnchorBehaviour {
 public:
  void SetClientSharedFloorLevel(float height) override { Note("Floor", height); }
  void SetClientSharedWorldOrigin(Vec3 position, Vec3 rotation) override { Note("Origin", position, rotation); }
};

// The receiving end of relayed actions. It replaces the base's handling of the calls below, except
// for the alert, which it passes on.
class Channel : public Recorder<BaseNetworkedBehaviour> {
 public:
  void PerformAnyAction(int modelRef, int actionId, const std::vector<bool>& bools, const std::vector<int>& ints,
                        const std::vector<std::string>& strings, const std::vector<Vec3>& vectors) override {
    Note("Any", modelRef, actionId, bools, ints, strings, vectors);
  }
  void PerformIntAction(int modelRef, int actionId, int value) override {
    Note("Int", modelRef, actionId, value);
    // Raised after the note, so a handler finds the call in Heard if recording is on.
    Client().IntActionReceived(value);
  }
  // Keeps only the latest array and notes nothing in Heard.
  void PerformByteArrayAction(int, int, const engine::Bytes& value) override { Received = value; }
  void PerformIntStringVector3StructArrayAction(int modelRef, int actionId, int value,
                                                const std::vector<StringVector3Struct>& points) override {
    Note("Points", modelRef, actionId, value, points);
  }
  void ReceiveStateAlert(int chunks) override {
    Note("Alert", chunks);
    // The base still has to act on the alert; noting it alone would replace that handling.
    BaseNetworkedBehaviour::ReceiveStateAlert(chunks);
  }
  // Appends, so a state that is delivered twice shows up as two entries.
  void SetState(const engine::Bytes& state) override { States.push_back(state); }
  // Gives no state until a test fills Kept.
  std::optional<engine::Bytes> GetState() override { return Kept; }

  engine::Bytes Received;
  std::vector<engine::Bytes> States;
  std::optional<engine::Bytes> Kept;  // when it stands in for a server's keeper
};

// Supplies the recorders in place of the application's own components. Each is added to the
// network object itself, from where Client() can walk up to its client.
class Factory : public engine::Component, public IClientServer {
 public:
  bool IsVerbose() const override { return Verbose; }
  engine::Component* CreateBehaviour(const std::type_info& kind, engine::NetworkBehaviour& owner) override {
    if (kind == typeid(IUserBehaviour)) return owner.Owner().Add<User>();
    if (kind == typeid(ICADModel)) return owner.Owner().Add<Model>();
    if (kind == typeid(IPointerBehaviour)) return owner.Owner().Add<Pointer>();
    if (kind == typeid(IAnchorBehaviour)) return owner.Owner().Add<Anchor>();
    // Any kind not named above ends here, without an error: a new behaviour interface needs a line
    // of its own before this one.
    return owner.Owner().Add<NetworkedActionManager>();
  }
  const engine::ComponentClass* GetNetworkBehaviour(NetworkedActionType) const override {
    // The same class for every action type, which is what lets ChannelOf() cast any controller to
    // Channel.
    return &engine::ComponentClass::Of<Channel>();
  }
  bool Verbose = false;
};

// The relay's object must already have its NetworkedActionManager. A controller of another class
// makes the cast throw std::bad_cast.
inline Channel& ChannelOf(const NetworkedBehaviourManager& relay, NetworkedActionType type) {
  return dynamic_cast<Channel&>(*relay.Owner().Get<NetworkedActionManager>()->GetController(type));
}

}  // namespace simulated

inline SimulatedClient& SimulatedClient::Create(std::string name) {
  engine::SceneObject* object = engine::World::Get().Create(std::move(name));
  ClientServerManager::CreateInstance(object->Add<simulated::Factory>());
  // Brings the NetworkManager along through Requires, so Network() can be used in the next line.
  auto* client = object->Add<SimulatedClient>();
  RegisterSessionObjects(client->Network());
  return *client;
}

}  // namespace brindlow
