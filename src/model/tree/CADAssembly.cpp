/*
 * Builds the part tree of a model from its definition, ties it to the loaded scene objects, and
 * finds nodes again by reference or by scene object. Create fills the tree and must come first;
 * AssignNodeComponents then matches parts to objects by name and adds loose meshes as leaves.
 * Lookups by scene object use a map filled during that binding, while lookups by reference walk
 * the child indices from the top. The nodes are owned here, and the other lists hold plain
 * pointers to them.
 */
#include "model/tree/CADAssembly.h"

#include <charconv>

#include "engine/core/Log.h"
#include "model/ModelLayers.h"
#include "model/tree/AssemblyDictionary.h"
#include "model/tree/MeshNodeViewModel.h"
#include "web/records/CADFile.h"

namespace brindlow {

using engine::Log;
using engine::SceneObject;
using engine::Task;

// Building --------------------------------------------------------------------------------------

Task<std::shared_ptr<CADAssembly>> CADAssembly::Create(std::shared_ptr<IAssemblyDefinition> definition,
                                                       engine::TimeSlice* slice) {
  // The constructor is private, so std::make_shared can't be used. Holding the pointer across the
  // wait keeps the assembly alive while the parts are added.
  std::shared_ptr<CADAssembly> assembly(new CADAssembly(std::move(definition)));
  co_await assembly->AddParts(slice);
  co_return assembly;
}

// Appends a node behind the children its parent already has, and that count becomes its index:
// after two children the next gets 2. A missing or empty instance name falls back to `name` for
// display. The caller has to put the node into allNodes_.
CADNode* CADAssembly::AddNode(const std::string& name, CADNode* parent, CADNode::NodeType type) {
  const std::string* placed = definition_->GetInstanceName(name);
  const int index = parent ? static_cast<int>(parent->children_.size()) : 0;
  CADNode* node = owned_
                      .emplace_back(std::make_unique<CADNode>(name, placed && !placed->empty() ? *placed : name, parent,
                                                              index, *this, type))
                      .get();
  if (parent) parent->children_.push_back(node);
  return node;
}

Task<> CADAssembly::AddParts(engine::TimeSlice* slice) {
  struct Visit {
    CADNode* node;
    const std::vector<std::string>* children;
    size_t next = 0;
  };
  // An explicit stack instead of recursion, so that the walk can pause between parts. The newest
  // entry is worked on first, which puts a part into allNodes_ ahead of those below it.
  std::vector<Visit> open;
  const auto add = [&](const std::string& name, CADNode* parent, const std::string* objectName) {
    CADNode* node = AddNode(name, parent, CADNode::NodeType::Part);
    allNodes_.push_back(node);
    if (objectName && definition_->HasChildren(*objectName))
      open.push_back({node, definition_->GetInstances(*objectName)});
  };
  add(definition_->RootName(), nullptr, &definition_->RootName());
  // As guides know it: the top of a model of one part is not found by its reference.
  TopNode()->isPruned_ = open.empty();
  while (!open.empty()) {
    Visit& visit = open.back();
    if (visit.next == visit.children->size()) {
      CADNode::LinkSiblings(visit.node->children_);
      open.pop_back();
      continue;
    }
    // The position moves on before add runs, because add may push onto the stack and leave `visit`
    // dangling.
    const std::string& key = (*visit.children)[visit.next++];
    add(key, visit.node, definition_->GetInstanceName(key));
    co_await *slice;
  }
}

// Binding ---------------------------------------------------------------------------------------

Task<> CADAssembly::AssignNodeComponents(Components components, std::shared_ptr<brindlow::CADFile> cadFile,
                                         int instanceId, engine::TimeSlice* slice) {
  const bool isMainModel = instanceId == 0;
  // Without components the tree stays unbound and unregistered, and HasInitialised keeps saying
  // false.
  if (components.empty()) {
    Log::Error("Top MNVM not found!");
    co_return;
  }
  nodesFromTransforms_.reserve(components.size() * 2);
  if (MeshNodeViewModel* top = components.front()) {
    top->SetAssembly(this);
    TopNode()->SetNodeVM(*top);
    if (isMainModel && TopNode()->isPruned_)
      Log::Warning("Noderef 0 not found for {}", top->InstanceName());  // so with every model of one part
    else
      nodesFromTransforms_[top->Owner().Key()] = TopNode();
  }
  // A component gets its node when its parent's children are matched, so parents have to come
  // before what is below them.
  for (const auto& component : components) {
    if (component) MatchChildren(*component);
    co_await *slice;
  }
  // Needs the matching finished, since it goes by which nodes have a transform. In a model placed
  // by a layout, unmatched parts can still be found by reference.
  if (isMainModel) PruneNodes();
  co_await AddLeaves(slice);
  cadFile_ = std::move(cadFile);
  instanceId_ = instanceId;
  hasInitialised_ = true;
  // Comes last, so that the assembly is registered with its file and id already set.
  // shared_from_this needs a shared_ptr to hold the assembly, which Create provides.
  if (AssemblyDictionary::Instance) AssemblyDictionary::Instance->AddAssembly(shared_from_this());
}

Task<> CADAssembly::AssignNodeComponents(const SceneObject& root, std::shared_ptr<brindlow::CADFile> cadFile,
                                         int instanceId, engine::TimeSlice* slice) {
  const auto found = root.GetAllBelow<MeshNodeViewModel>(engine::Reach::InactiveToo);
  return AssignNodeComponents(Components(found.begin(), found.end()), std::move(cadFile), instanceId, slice);
}

// The scene's children are in the definition's order, but some of the definition have no scene object.
void CADAssembly::MatchChildren(MeshNodeViewModel& component) {
  const CADNode* node = component.AssemblyNode();
  // With A, B, C in the definition and A, C in the scene, A binds at 0, B is passed over, and C
  // binds at 2. Equal names are taken in order, as the position moves on after a match.
  size_t position = 0;
  for (SceneObject* child : component.Owner().Children()) {
    auto* childComponent = child->Get<MeshNodeViewModel>();
    if (childComponent) {
      childComponent->SetAssembly(this);
      while (node && position < node->children_.size() && node->children_[position]->cadName_ != child->Name())
        ++position;
      if (node && position < node->children_.size())
        Bind(*node->children_[position], *childComponent);
      else
        Log::Warning("[Assign Nodes] Failed to match assembly node {}", child->Name());
    }
    ++position;
  }
}

void CADAssembly::Bind(CADNode& node, MeshNodeViewModel& component) {
  node.SetNodeVM(component);
  nodesFromTransforms_[component.Owner().Key()] = &node;
}

// Only marks the nodes, since taking them out would shift the indices of their siblings. With the
// second of three children pruned, "0,2" still names the third.
void CADAssembly::PruneNodes() {
  int count = 0;
  for (CADNode* node : allNodes_) {
    if (node->transform_ || node->isPruned_) continue;
    node->isPruned_ = true;
    ++count;
  }
  if (count > 0) Log::Info("[CADAssembly] Removing {} unreferenced nodes", count);
}

namespace {
bool IsMeshOfItsParent(const SceneObject* object) {
  return IsModelLayer(object->Layer()) && !object->Get<MeshNodeViewModel>();
}
}  // namespace

// The meshes of parts that have no parts below them become nodes too, each behind its part.
Task<> CADAssembly::AddLeaves(engine::TimeSlice* slice) {
  // Collected in a new list, since allNodes_ must not change while it is walked, and so that
  // leaves can stand right behind their part.
  std::vector<CADNode*> all;
  all.reserve(allNodes_.size() * 2);
  for (CADNode* node : allNodes_) {
    all.push_back(node);
    if (!node->transform_) continue;
    const auto& objects = node->transform_->Children();
    if (!node->children_.empty()) {
      // These meshes get no nodes; the flag lets StateOfChildren count them together as one more
      // child.
      node->hasOwnMeshes_ = std::ranges::any_of(objects, IsMeshOfItsParent);
      co_await *slice;
      continue;
    }
    for (SceneObject* child : objects) {
      if (!IsModelLayer(child->Layer()) || child->Name().ends_with("reversed")) continue;
      CADNode* leaf = AddNode(child->Name(), node, CADNode::NodeType::Leaf);
      leaf->SetTransform(child);
      nodesFromTransforms_[child->Key()] = leaf;
      all.push_back(leaf);
    }
    if (node->children_.size() > 1) CADNode::LinkSiblings(node->children_);
    co_await *slice;
  }
  allNodes_ = std::move(all);
}

void CADAssembly::AssemblyDeleted() {
  for (CADNode* node : allNodes_) node->OnAssemblyDeleted();
}

std::shared_ptr<engine::Texture> CADAssembly::Thumbnail() const {
  return cadFile_ ? cadFile_->ImageSprite() : nullptr;
}

// Finding ---------------------------------------------------------------------------------------

CADNode* CADAssembly::GetNode(std::string_view nodeRef) const {
  std::vector<int> reference;
  try {
    // The parser throws rather than return an empty list, so front() below has a value.
    reference = GetNodeRefFromString(nodeRef);
  } catch (const std::invalid_argument&) {
    return nullptr;
  }
  if (reference.front() != 0) return nullptr;
  CADNode* node = TopNode();
  for (size_t i = 1; i < reference.size(); ++i) {
    if (reference[i] < 0 || reference[i] >= static_cast<int>(node->children_.size())) return nullptr;
    node = node->children_[reference[i]];
  }
  // Only the last node is tested. In a model of one part "0" therefore finds nothing, while "0,0"
  // finds its first mesh.
  return node->isPruned_ ? nullptr : node;
}

CADNode* CADAssembly::GetNode(const SceneObject* transform) const {
  const auto found = transform ? nodesFromTransforms_.find(transform->Key()) : nodesFromTransforms_.end();
  return found == nodesFromTransforms_.end() ? nullptr : found->second;
}

namespace {
SceneObject* TransformOf(const CADNode* node) {
  return node ? node->Transform() : nullptr;
}
}  // namespace

SceneObject* CADAssembly::GetNodeTransform(std::string_view nodeRef) const {
  return TransformOf(GetNode(nodeRef));
}

SceneObject* CADAssembly::GetParentTransform(const SceneObject* transform) const {
  const CADNode* node = GetNode(transform);
  return node ? TransformOf(node->Parent()) : nullptr;
}

SceneObject* CADAssembly::GetNextSiblingTransform(const SceneObject* transform) const {
  const CADNode* node = GetNode(transform);
  return node ? TransformOf(node->NextSibling()) : nullptr;
}

SceneObject* CADAssembly::GetPreviousSiblingTransform(const SceneObject* transform) const {
  const CADNode* node = GetNode(transform);
  return node ? TransformOf(node->PreviousSibling()) : nullptr;
}

SceneObject* CADAssembly::GetChildTransform(const SceneObject* transform) const {
  const CADNode* node = GetNode(transform);
  return node && !node->Children().empty() ? TransformOf(node->Children().front()) : nullptr;
}

// References ------------------------------------------------------------------------------------

std::string CADAssembly::GetStringFromNodeRef(const std::vector<int>& nodeRef) {
  if (nodeRef.empty()) Log::Warning("[CADAssembly] GetStringFromNodeRef argument has no reference values");
  return fmt::format("{}", fmt::join(nodeRef, ","));
}

std::vector<int> CADAssembly::GetNodeRefFromString(std::string_view text) {
  std::vector<int> reference;
  for (const char *next = text.data(), *end = next + text.size();;) {
    // Reads one number straight into a new element. "0,2,1" gives {0, 2, 1}; empty text, "0,", "
    // 1" and a number too large for int throw. "-1" is read as a number, and GetNode turns it
    // down.
    const auto [after, error] = std::from_chars(next, end, reference.emplace_back());
    if (error != std::errc() || (after != end && *after != ','))
      throw std::invalid_argument(fmt::format("'{}' is no node reference", text));
    if (after == end) return reference;
    next = after + 1;
  }
}

}  // namespace brindlow
