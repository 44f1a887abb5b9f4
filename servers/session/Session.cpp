/*
 * Runs the server's side of one session: it makes the objects that all clients share, and a user
 * object with two pointers for each client that joins. Start ties the network's events to Admit
 * and Dismiss, which keep members_ in order of joining. Remote calls come in through ServerUser
 * and ServerPointer, which find the session with Of. The relay and the model belong to the
 * presenter, so their ownership moves with that role.
 */
#include "Session.h"

#include "channels/StateKeepers.h"
#include "protocol/NetworkedActionManager.h"
#include "protocol/RegisterSessionObjects.h"
#include "ServerAnchor.h"
#include "ServerModel.h"
#include "ServerPointer.h"
#include "ServerUser.h"

namespace brindlow::server {

using namespace engine;

namespace {

// Side by side, alternately right and left of the first user, and then in rows behind: all face the model, and nobody
// starts inside another.
Vec3 StartPosition(int place) {
  constexpr int kRowLength = 7;
  constexpr float kSpacing = 1.2f;
  // Places 0, 1 and 2 lie at 0, 1.2 and -1.2 sideways, and places 5 and 6 at 3.6 and -3.6. Place 7
  // starts the next row, 1.2 behind place 0.
  const int seat = place % kRowLength, row = place / kRowLength;
  const int sideways = seat % 2 ? (seat + 1) / 2 : -seat / 2;
  return Vec3(sideways, 0, -row) * kSpacing;
}

}  // namespace

void Session::Start(std::unique_ptr<Transport> transport, bool isVerbose) {
  isVerbose_ = isVerbose;
  ClientServerManager::CreateInstance(this);
  network_ = Owner().Get<NetworkManager>();
  RegisterSessionObjects(*network_);
  // The handlers are added before the server starts, so that no client can join unnoticed.
  network_->ClientConnected.Add(this, &Session::Admit);
  network_->ClientDisconnected.Add(this, &Session::Dismiss);
  network_->UnreliableReceived.Add(network_.Get(), &NetworkManager::RelayUnreliable);
  network_->StartServer(std::move(transport));

  relay_ = network_->Instantiate<NetworkedBehaviourManager>();
  network_->Spawn(*relay_);
  model_ = network_->Instantiate<CADModelNetworkBehaviour>();
  network_->Spawn(*model_);
}

Session& Session::Of(const Component& companion) {
  // Expects the component's object to lie below the session's; the result is used without a check.
  return *companion.Owner().GetInParents<Session>(Reach::InactiveToo);
}

void Session::Admit(ClientId client) {
  Log::Info("[Session] Client {} has joined", client);
  // Stays true from now on, and makes the main loop apply the linger time instead of the wait
  // time.
  hasHadUsers_ = true;
  Member member{.client = client, .place = FreePlace(), .user = network_->Instantiate<UserNetworkBehaviour>()};
  network_->SpawnAsPlayerObject(*member.user, client);
  for (const bool isPrimary : {true, false}) {
    auto* pointer = network_->Instantiate<PointerNetworkBehaviour>();
    pointer->IsPrimaryPointer().SetValue(isPrimary);
    network_->Spawn(*pointer, client);
    member.pointers.push_back(pointer);
  }
  member.user->Initialise(StartPosition(member.place), Vec3(0));
  // Comes last, because PrepareUser recognises the first user by the list still being empty when
  // the user object is set up.
  members_.push_back(std::move(member));
}

void Session::PrepareUser(UserNetworkBehaviour& user) {
  user.SetDefaultCommentsPermissions(defaultPermissions_);
  user.SetInitialCommentsPermissions(defaultPermissions_);
  // Whoever joins an empty session presents, also after everybody else has left.
  if (members_.empty()) user.SetActiveHost();
}

void Session::Dismiss(ClientId client) {
  Log::Info("[Session] Client {} has left", client);
  const auto found = std::ranges::find(members_, client, &Member::client);
  if (found == members_.end()) return;
  // A copy, since erasing ends the life of the found element. It is erased before a successor is
  // sought, so the one who leaves can't be chosen.
  const Member member = *found;
  members_.erase(found);
  const bool wasPresenter = member.user->IsActiveHost();
  for (const auto& pointer : member.pointers) network_->Despawn(*pointer);
  network_->Despawn(*member.user);

  if (!wasPresenter) return;
  // With nobody left to present, the server itself takes the shared objects until somebody joins.
  if (members_.empty()) return GiveSharedObjects(kServerClientId);
  NextPresenter().user->SetActiveHost();
}

// Who has been here longest, of those who are furthest in joining.
Session::Member& Session::NextPresenter() {
  // Having the state counts before having avatar data, and among equals the first in the list
  // wins. If A has only avatar data, while B and then C have both, B is chosen. The list must not
  // be empty.
  const auto progress = [](const Member& member) { return std::pair(member.hasState, member.user->HasAvatarData()); };
  return *std::ranges::max_element(members_, {}, progress);
}

void Session::StateAnswered(ClientId client) {
  const auto member = std::ranges::find(members_, client, &Member::client);
  // The client may have left in the meantime; then there is nothing to mark.
  if (member != members_.end()) member->hasState = true;
}

void Session::ModelChanged() {
  for (Member& member : members_) member.hasState = false;
}

int Session::FreePlace() const {
  // Takes the lowest place that nobody has: with 0 and 2 in use it gives 1, so gaps are filled
  // before the rows grow.
  int place = 0;
  while (std::ranges::count(members_, place, &Member::place)) ++place;
  return place;
}

bool Session::IsPresenter(ClientId client) const {
  const auto member = std::ranges::find(members_, client, &Member::client);
  return member != members_.end() && member->user->IsActiveHost();
}

// Runs before the new flag is sent, so a presenter owns relay and model by the time it learns of its role.
void Session::PresenterRoleChanged(ClientId client, bool isPresenter) {
  if (isPresenter) return GiveSharedObjects(client);
  // Only the presenter's pointers are moved: left as they are, their beams would stay in the air.
  const auto member = std::ranges::find(members_, client, &Member::client);
  if (member == members_.end()) return;
  for (const auto& pointer : member->pointers) pointer->ResetTransform();
}

void Session::GiveSharedObjects(ClientId owner) {
  network_->ChangeOwnership(*relay_, owner);
  network_->ChangeOwnership(*model_, owner);
}

void Session::SetDefaultCommentsPermissions(CommentsPermissions permissions) {
  // Kept for those who join later, whom PrepareUser gives it, and passed on to those already here.
  defaultPermissions_ = permissions;
  for (const Member& member : members_) member.user->SetDefaultCommentsPermissions(permissions);
}

void Session::OfferAnchor(ClientId creator, float floorHeight, Vec3 position, Vec3 rotation) {
  // The first offer wins, and later ones are ignored as long as its anchor is spawned.
  if (anchor_ && anchor_->IsSpawned()) return;
  anchor_ = network_->Instantiate<AnchorNetworkBehaviour>();
  anchor_->SetInitialData(floorHeight, position, rotation);
  network_->Spawn(*anchor_, creator);
}

// Gives a network behaviour the server's counterpart for the interface it asks for, on the same
// scene object. A new kind needs a line here, or it gets null.
Component* Session::CreateBehaviour(const std::type_info& kind, NetworkBehaviour& owner) {
  SceneObject& object = owner.Owner();
  if (kind == typeid(INetworkedActionManager)) return object.Add<NetworkedActionManager>();
  if (kind == typeid(IUserBehaviour)) return object.Add<ServerUser>();
  if (kind == typeid(ICADModel)) return object.Add<ServerModel>();
  if (kind == typeid(IPointerBehaviour)) return object.Add<ServerPointer>();
  if (kind == typeid(IAnchorBehaviour)) return object.Add<ServerAnchor>();
  return nullptr;
}

const ComponentClass* Session::GetNetworkBehaviour(NetworkedActionType actionType) const {
  return StateKeeperOf(actionType);
}

}  // namespace brindlow::server
