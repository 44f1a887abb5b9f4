/*
 * Keeps two records of what is hidden: a list in the order of hiding, from which Show() takes the
 * newest part, and a map from object key to the objects that were switched with that part. An edit
 * updates both, goes to switching_, which changes the meshes over one or more frames, and is then
 * sent to the other users. Their edits come in through delayedRequests_, are matched to a part by
 * instance path and run through the same Hide and Show. Hide and Show first catch up on waiting
 * remote edits, so that the edits are applied in the order in which they were made.
 */
#include "inspection/hiding/HideShowManager.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "layoutmodel/components/SceneUpdates.h"
#include "model/tree/AssemblyDictionary.h"
#include "shell/ApplicationManager.h"
#include "shell/SessionState.h"

namespace brindlow {

using engine::Reach;
using engine::Ref;
using engine::SceneObject;
using Change = PartVisibilityQueue::Change;

COMPONENT(HideShowManager)

namespace {

IHideShowActionListener* Peers() {
  return SessionState::Publish(ApplicationManager::Instance().HideShowActionListener());
}

// Parts travel by instance path. The id is a constant 0, which the receiving SetInstanceVisibility
// ignores. An object without a MeshNodeViewModel has no path and is not sent.
void NetworkVisibilityStateChange(bool isVisible, const SceneObject& component) {
  const auto* part = component.Get<MeshNodeViewModel>();
  if (part && Peers()) Peers()->SetInstanceVisibility(0, isVisible, part->InstanceName());
}

// Erases every entry with the key, because Hide may list a part twice. True if there was at least
// one.
bool Remove(std::vector<Ref<SceneObject>>& objects, const SceneObject& object) {
  return std::erase_if(objects, [&](const Ref<SceneObject>& listed) { return listed.Key() == object.Key(); }) > 0;
}

}  // namespace

void HideShowManager::OnWake() {
  if (Instance)
    engine::Log::Error("multiple hideShowManagers found?");
  else
    Instance = this;
  MeshVisibility::SetSeeThrough(false);
  AssemblyDictionary::NodeShown.Add(this, &HideShowManager::RemoveFromHiddenStructsIfPresent);
  delayedRequests_.SetCondition([] { return ApplicationManager::Instance().IsEverythingLoaded(); });
  switching_.Finished.Add(this, [] { SceneUpdates::RenderMinimap(); });
  Changed();
}

void HideShowManager::OnDestroy() {
  switching_.Clear();
  delayedRequests_.Clear();
}

// Instance paths ----------------------------------------------------------------------------------

void HideShowManager::AddToInstances(const SceneObject& modelRoot) {
  for (MeshNodeViewModel* part : modelRoot.GetAllBelow<MeshNodeViewModel>(Reach::ActiveOnly)) AddInstance(*part);
}

void HideShowManager::AddInstance(MeshNodeViewModel& part) {
  // operator[] adds an empty reference for a new path. The test also lets a new part take over an
  // entry whose old part has been destroyed.
  if (Ref<MeshNodeViewModel>& entry = instances_[part.InstanceName()]; !entry) entry = &part;
}

void HideShowManager::RemoveFromInstances(const SceneObject& modelRoot) {
  for (const MeshNodeViewModel* part : modelRoot.GetAllBelow<MeshNodeViewModel>(Reach::ActiveOnly)) {
    const auto found = instances_.find(part->InstanceName());
    if (part->InstanceName().empty() || found == instances_.end()) continue;
    // The table may hold another object than `part` under the same path, since AddInstance keeps
    // the first. The hidden state is therefore looked up for the object in the table.
    if (const MeshNodeViewModel* tabled = found->second; tabled && Remove(hiddenComponents_, tabled->Owner())) {
      hiddenStructs_.erase(tabled->Owner().Key());
      NetworkVisibilityStateChange(true, tabled->Owner());
    }
    instances_.erase(found);
  }
  Changed();
}

SceneObject* HideShowManager::GetInstanceObject(const std::string& instanceName) const {
  const auto find = [this](const std::string& path) -> SceneObject* {
    const auto found = instances_.find(path);
    return found != instances_.end() && found->second ? &found->second->Owner() : nullptr;
  };
  if (SceneObject* part = find(instanceName)) return part;
  // "0:Axle:Wheel:MESH_7" is split at 13 into the parent path "0:Axle:Wheel:" and the child name
  // "MESH_7". A path that ends in a colon gives itself as parent, so the second search fails as
  // the first did.
  const size_t nameStart = instanceName.rfind(':') + 1;  // 0 without a colon
  const SceneObject* parent = find(instanceName.substr(0, nameStart));
  if (!parent) return nullptr;
  const auto children = parent->Children();
  const auto child = std::ranges::find(children, instanceName.substr(nameStart), &SceneObject::Name);
  return child != children.end() ? *child : nullptr;
}

// Hiding ------------------------------------------------------------------------------------------

void HideShowManager::Hide(SceneObject& component, bool updateParents) {
  delayedRequests_.CatchUp();
  // Listed even if the part is hidden already, so that hiding it again makes it the next one for
  // Show().
  hiddenComponents_.emplace_back(&component);
  if (hiddenStructs_.contains(component.Key()) && !IsPartlyShown(component)) return;
  // The record starts empty and is filled by the queue while it hides the objects. A request that
  // is still waiting keeps the record it was given, even when the map entry is replaced here.
  const auto record = hiddenStructs_[component.Key()] = std::make_shared<HiddenStruct>();
  switching_.Add({&component, Change::Hide, record, updateParents});
  NetworkVisibilityStateChange(false, component);
  Changed();
}

void HideShowManager::Show(SceneObject& component, bool updateParents) {
  delayedRequests_.CatchUp();
  Remove(hiddenComponents_, component);
  Reveal(component, updateParents);
  ForgetHiddenBelow(component);
  NetworkVisibilityStateChange(true, component);
  Changed();
}

SceneObject* HideShowManager::Show() {
  delayedRequests_.CatchUp();
  // Must come before back(), which is dereferenced and so has to be a live object.
  DropDestroyedParts();
  if (hiddenComponents_.empty()) return nullptr;
  SceneObject* component = hiddenComponents_.back();
  Show(*component, true);
  return component;
}

bool HideShowManager::ShowAll() {
  DropDestroyedParts();
  if (hiddenComponents_.empty()) return false;
  // The list is moved out of the member before the loop, because RemoveFromHiddenStructsIfPresent,
  // the handler of NodeShown, erases from hiddenComponents_. The loop's own vector is not affected
  // by that.
  for (SceneObject* component : std::exchange(hiddenComponents_, {})) Reveal(*component, true);
  hiddenStructs_.clear();
  if (IHideShowActionListener* peers = Peers()) {
    delayedRequests_.Clear();  // the other users do the same on this message
    peers->ShowAllInstances();
  }
  Changed();
  return true;
}

bool HideShowManager::CanShow() const {
  return std::ranges::any_of(hiddenComponents_, [](const SceneObject* component) { return component != nullptr; });
}

// Of its parts some may have been shown since it was hidden.
bool HideShowManager::IsPartlyShown(const SceneObject& component) const {
  auto* part = component.Get<MeshNodeViewModel>();
  const CADNode* node = part ? part->AssemblyNode() : nullptr;
  // While requests are waiting, the node's state may lag behind them, so the part counts as partly
  // shown and Hide queues it again. In an idle queue a part without a node counts as fully hidden.
  return switching_.IsBusy() || (node && node->VisibilityState() != CADNode::VisStates::Hidden);
}

void HideShowManager::SetHideMode(bool useTransparency) {
  if (useTransparency == IsTransparent()) return;
  // Has to be set before the requests are added: a small part is restyled inside Add, and by this
  // setting.
  MeshVisibility::SetSeeThrough(useTransparency);
  DropDestroyedParts();
  for (SceneObject* component : hiddenComponents_)
    if (const auto hidden = hiddenStructs_.find(component->Key()); hidden != hiddenStructs_.end())
      switching_.Add({component, Change::UpdateStyle, hidden->second});
  Changed();
}

void HideShowManager::Reset() {
  hiddenComponents_.clear();
  hiddenStructs_.clear();
  switching_.Clear();
  Changed();
}

void HideShowManager::RemoveFromHiddenStructsIfPresent(SceneObject* objectToRemove) {
  // One that is about to be hidden again stays.
  if (!objectToRemove || switching_.IsWaiting(*objectToRemove)) return;
  hiddenStructs_.erase(objectToRemove->Key());
  if (Remove(hiddenComponents_, *objectToRemove)) Changed();
}

void HideShowManager::Reveal(SceneObject& component, bool updateParents) {
  // Takes the record out of the map; the request keeps it alive until it is done. Without a record
  // the queue collects the objects now below the part.
  const auto entry = hiddenStructs_.extract(component.Key());
  const auto record = entry ? entry.mapped() : nullptr;
  switching_.Add({&component, Change::Show, record, updateParents});
}

// The parts below were shown together with the component.
void HideShowManager::ForgetHiddenBelow(const SceneObject& component) {
  std::erase_if(hiddenComponents_, [&](const SceneObject* hidden) {
    const bool isBelow = hidden && hidden != &component && hidden->IsSelfOrBelow(&component);
    if (isBelow) hiddenStructs_.erase(hidden->Key());
    return isBelow;
  });
}

void HideShowManager::DropDestroyedParts() {
  std::erase_if(hiddenComponents_, [this](const Ref<SceneObject>& component) {
    // A reference keeps its key after its object is destroyed, which is how the record can still
    // be found.
    if (!component) hiddenStructs_.erase(component.Key());
    return !component;
  });
}

// Other users' edits ------------------------------------------------------------------------------

void HideShowManager::SetInstanceVisibility(int, bool visibility, const std::string& instanceName) {
  delayedRequests_.Receive([=, this] { return ApplyRemote(visibility, instanceName); }, instanceName);
}

void HideShowManager::ShowAllInstances() {
  // Waiting edits are older than this message. If they stayed, a part that is loaded later would
  // be hidden by an edit that has been overruled.
  delayedRequests_.Clear();
  ShowAll();
}

void HideShowManager::ProcessRequests() {
  if (ApplicationManager::Instance().IsEverythingLoaded()) delayedRequests_.CatchUp();
}

bool HideShowManager::ApplyRemote(bool visibility, const std::string& instanceName) {
  const auto found = instances_.find(instanceName);
  // False keeps the edit waiting for another try. A part that was destroyed counts as not loaded
  // yet.
  if (found == instances_.end() || !found->second) return false;
  if (visibility)
    Show(found->second->Owner(), true);
  else
    Hide(found->second->Owner(), true);
  return true;
}

}  // namespace brindlow
