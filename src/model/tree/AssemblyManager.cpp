/*
 * Mirrors the main model's scene objects in a tree of MeshTree nodes and answers questions about
 * its parts from that tree. ManageAssembly builds the tree in slices and installs it at the end,
 * Clear drops it together with the scene objects, and both then raise AssemblyChanged. Exploding
 * only moves activeParent_, a plain pointer into the tree, so it has to be reset whenever the tree
 * goes.
 */
#include "model/tree/AssemblyManager.h"

#include <deque>
#include <memory_resource>
#include <unordered_set>

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "model/tree/MeshNodeViewModel.h"
#include "web/records/CADFile.h"

namespace brindlow {

constexpr size_t kManyNodes = 2000;

// Parents first. An instance whose name `accept` refuses is left out, with everything below it.
template <class Accept>
static std::vector<MeshTree*> InstancesBelow(const MeshTree& root, Accept accept) {
  std::vector<MeshTree*> instances, open;
  const auto openChildren = [&](const MeshTree& node) {
    // Pushed in reverse, so that the first child is popped first and the list keeps the order of
    // the siblings.
    for (auto child = node.Children().rbegin(); child != node.Children().rend(); ++child) open.push_back(child->get());
  };
  openChildren(root);
  while (!open.empty()) {
    MeshTree* node = open.back();
    open.pop_back();
    if (!node->NodeVM() || !accept(node->InstanceName())) continue;
    instances.push_back(node);
    openChildren(*node);
  }
  return instances;
}

using engine::SceneObject;

AssemblyManager& AssemblyManager::Instance() {
  static AssemblyManager instance;
  return instance;
}

engine::Task<> AssemblyManager::ManageAssembly(engine::Ref<SceneObject> container, std::shared_ptr<CADFile> file,
                                               engine::TimeSlice* slice) {
  // An empty container leaves the current model in place. The slice is dereferenced below, so it
  // must not be null and must outlive the task.
  if (!container || container->ChildCount() == 0) co_return;
  IMainModel::Instance = this;
  container_ = container;
  cadFile_ = std::move(file);
  // It points into the old tree, which is freed when the new one is installed.
  activeParent_ = nullptr;
  auto tree = std::make_unique<MeshTree>(nullptr, *container->Child(0));
  std::vector<MeshTree*> open{tree.get()};
  size_t count = 0;
  while (!open.empty()) {
    MeshTree* node = open.back();
    open.pop_back();
    if (!node->Mesh()) continue;  // removed meanwhile
    const auto children = node->Mesh()->Children();
    // The first child stands for its siblings: without a view model on it, none of them becomes a
    // node.
    if (children.empty() || !children.front()->Get<MeshNodeViewModel>()) continue;  // a part, with its meshes
    for (SceneObject* child : children) open.push_back(node->AddChild(*child));
    count += children.size();
    co_await *slice;
  }
  if (count > kManyNodes) co_await engine::NextFrame();  // the listeners of AssemblyChanged visit the whole model
  meshTree_ = std::move(tree);
  // The root is active from the start, so its children count as exploded.
  activeParent_ = meshTree_.get();
  AssemblyChanged();
}

void AssemblyManager::Clear() {
  cadFile_ = nullptr;
  // Cleared before the tree it points into.
  activeParent_ = nullptr;
  meshTree_ = nullptr;
  if (container_) {
    const auto children = container_->Children();
    // Goes through a copy, because destroying a child changes the container's own list.
    for (SceneObject* child : std::vector(children.begin(), children.end())) engine::World::Get().DestroyNow(child);
  }
  AssemblyChanged();
}

engine::Guid AssemblyManager::Id() const {
  return cadFile_ ? cadFile_->Id : engine::Guid();
}

std::string AssemblyManager::Name() const {
  const SceneObject* object = ActiveParent() ? ActiveParent() : Root();
  return object ? object->Name() : std::string();
}

engine::Vec3 AssemblyManager::RootBounds() const {
  // The x scale is applied to all three axes, which presumes a uniform scale: a size of 2 x 3 x 1
  // at 0.5 gives 1 x 1.5 x 0.5.
  return RootNode() ? RootNode()->RendererBounds().Size() * Root()->LocalScale().x : engine::Vec3(0);
}

engine::Quat AssemblyManager::AxisRotation() const {
  return cadFile_ ? cadFile_->AxisRotation() : engine::kNoRotation;
}

// Exploding -----------------------------------------------------------------------------------------

MeshTree* AssemblyManager::FindActive(const SceneObject* child) const {
  // Needs an active parent; callers check for one first.
  return activeParent_->Mesh() == child ? activeParent_ : activeParent_->GetChild(child);
}

bool AssemblyManager::CanExplodeChild(const SceneObject* child) const {
  // With nothing exploded the next step opens the root, whichever child is given.
  if (!activeParent_) return true;
  if (!activeParent_->HasChildren()) return false;
  const MeshTree* node = FindActive(child);
  return node && node->HasChildren();
}

void AssemblyManager::Top() {
  activeParent_ = nullptr;
  // Resets the whole tree, whereas Up resets just the level it leaves.
  if (meshTree_) meshTree_->ResetAll();
}

void AssemblyManager::Up() {
  if (!activeParent_) return;
  // Must come before the pointer moves, as it is the children of the level being left that go
  // back.
  activeParent_->ResetChildTransforms();
  activeParent_ = activeParent_->Parent();
}

void AssemblyManager::ExplodeChild(const SceneObject* child) {
  activeParent_ = activeParent_ ? FindActive(child) : meshTree_.get();
}

void AssemblyManager::SetActiveItem(const SceneObject* child) {
  if (activeParent_) activeParent_ = FindActive(child);
}

int AssemblyManager::ChildCount(const SceneObject* child) const {
  const MeshTree* node = activeParent_ ? FindActive(child) : meshTree_.get();
  // A part without children counts as one piece, itself; 0 means that no node was found.
  return node ? std::max(node->ChildCount(), 1) : 0;
}

SceneObject* AssemblyManager::GetActiveParent() {
  if (activeParent_) activeParent_->ResetChildTransforms();
  return ActiveParent();
}

AssemblyManager::Objects AssemblyManager::GetChildren() const {
  Objects objects;
  if (!activeParent_ || !activeParent_->HasChildren()) {
    objects.push_back(activeParent_ ? ActiveParent() : Root());
  } else {
    for (const auto& child : activeParent_->Children()) objects.push_back(child->Mesh());
  }
  // Nodes whose scene object is gone give null.
  std::erase(objects, nullptr);
  return objects;
}

// Parts -------------------------------------------------------------------------------------------

SceneObject* AssemblyManager::GetChild(const std::string& name) const {
  if (!meshTree_) return nullptr;
  for (const auto& child : meshTree_->Children())
    if (child->Mesh() && child->Mesh()->Name() == name) return child->Mesh();
  return nullptr;
}

SceneObject* AssemblyManager::GetInstance(const std::string& name) const {
  // Searched level by level, which makes the first match the nearest to the root. The root itself
  // can match, unlike in GetChild.
  std::deque<const MeshTree*> open;
  if (meshTree_) open.push_back(meshTree_.get());
  for (; !open.empty(); open.pop_front()) {
    const MeshTree* node = open.front();
    if (node->Mesh() && node->Mesh()->Name() == name) return node->Mesh();
    for (const auto& child : node->Children()) open.push_back(child.get());
  }
  return nullptr;
}

std::vector<MeshTree*> AssemblyManager::ListInstances() const {
  if (!meshTree_) return {};
  // Names seldom repeat, and sorting their hashes takes half the time of a set.
  std::vector<size_t> hashes;
  // The first pass accepts every name and only collects hashes; without duplicates its list is the
  // result.
  std::vector<MeshTree*> instances = InstancesBelow(*meshTree_, [&](std::string_view name) {
    hashes.push_back(std::hash<std::string_view>()(name));
    return true;
  });
  std::ranges::sort(hashes);
  // Equal hashes may also come from different names, so they only lead to the second pass, which
  // compares the names themselves.
  if (std::ranges::adjacent_find(hashes) == hashes.end()) return instances;

  std::pmr::monotonic_buffer_resource memory;
  // Sized for all instances up front, because the buffer frees nothing before its end and tables
  // outgrown on the way would pile up in it.
  std::pmr::unordered_set<std::string_view> known(instances.size(), &memory);
  return InstancesBelow(*meshTree_, [&](std::string_view name) {
    const bool isNew = known.insert(name).second;
    if (!isNew) engine::Log::Warning("Duplicate instance name: {}", name);
    // Refusing a repeated name also drops what is below it: if A occurs twice, a part C below the
    // second A is missing from the list.
    return isNew;
  });
}

AssemblyManager::Components AssemblyManager::ListComponents() const {
  Components components;
  // Past this check the root has a view model, and ListInstances returns only nodes with one, so
  // each entry is set.
  if (!RootNode()) return components;
  components.push_back(RootNode());
  for (const MeshTree* instance : ListInstances()) components.push_back(instance->NodeVM());
  return components;
}

std::map<std::string, MeshTree*> AssemblyManager::GetAllInstances() const {
  std::map<std::string, MeshTree*> instances;
  // ListInstances has already dropped repeated names, so emplace loses none here.
  for (MeshTree* instance : ListInstances()) instances.emplace(instance->InstanceName(), instance);
  return instances;
}

std::map<std::string, engine::Ref<MeshNodeViewModel>> AssemblyManager::GetAllComponents() const {
  std::map<std::string, engine::Ref<MeshNodeViewModel>> components;
  for (const auto& component : ListComponents()) components.emplace(component->InstanceName(), component);
  return components;
}

}  // namespace brindlow
