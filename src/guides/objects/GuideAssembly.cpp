/*
 * Turns a loaded CAD model into a guide object whose parts and groups can be moved on their own,
 * from stored records or as a new assembly. Loading runs in a fixed order: the record is paired,
 * Initialise reads the model, old part references are upgraded, and then the nodes and after them
 * the groups are made. Nodes are found through the CAD tree, where each part points to its guide
 * node, while groups are kept in groups_ and found by name. Delete takes this apart again, groups
 * before nodes.
 */
#include "guides/objects/GuideAssembly.h"

#include <unordered_map>

#include <fmt/ranges.h>

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/data/Text.h"
#include "engine/render/Camera.h"
#include "guides/model/GuideDataManager.h"
#include "guides/objects/AssemblyNodeGroup.h"
#include "guides/objects/GuideAssemblyNode.h"
#include "guides/ui/GuideStartPanel.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/components/SceneryAssembly.h"
#include "model/tree/AssemblyDictionary.h"
#include "model/tree/CADAssembly.h"
#include "shell/SceneObjectExtensions.h"

namespace brindlow {

using engine::Log;
using engine::SceneObject;

namespace {

constexpr double kSliceMilliseconds = 2;

// Older files counted two children for each part.
std::string WithLastIndexHalved(const std::string& nodeRef) {
  // Without a comma rfind gives npos, and adding 1 wraps round to 0, so the whole text is read as
  // the index. "0,6" becomes "0,3" and "6" becomes "3"; an odd index is rounded down, and a last
  // piece that is no number leaves the reference as it is.
  const size_t last = nodeRef.rfind(',') + 1;
  const auto index = engine::ParseInt(std::string_view(nodeRef).substr(last));
  return index ? nodeRef.substr(0, last) + std::to_string(*index / 2) : nodeRef;
}

// Finds the parts of an older file. A lost part must not be taken for another one, so the names have to agree.
// Where they have shown the age of the file, the rest may have names that the author gave them.
class NodeRefUpgrade {
 public:
  NodeRefUpgrade(const CADAssembly& assembly, const Data::RecordList<Data::AssemblyNode>& records)
      : assembly_(assembly), records_(records) {}

  // The first run takes lost records whose name is empty or agrees with the part found at the
  // halved index. Only when a name has agreed does the second run take records with differing
  // names, and then just for parts that no other record claims.
  void Run() {
    const bool isOlderFile = UpgradeWhere([](const Data::AssemblyNode& record, const CADNode& node) {
      return record.Name().empty() || record.Name() == node.CADName();
    });
    if (isOlderFile) UpgradeWhere([this](const Data::AssemblyNode&, const CADNode& node) { return IsFree(node); });
  }

 private:
  bool IsLost(const Data::AssemblyNode& record) const { return !assembly_.GetNode(record.ChildRef); }

  // Whether no other record is of this node, or lost and of its name.
  bool IsFree(const CADNode& node) const {
    // The record being fitted is among those checked, but it can't stand in its own way: had its
    // name agreed with this node, the first run would have upgraded it already.
    return std::ranges::none_of(records_, [&](const auto& record) {
      return IsLost(*record) ? record->Name() == node.CADName() : assembly_.GetNode(record->ChildRef) == &node;
    });
  }

  // Tells whether a name was among the reasons.
  template <class Fits>
  bool UpgradeWhere(const Fits& fits) {
    bool hasNamed = false;
    for (const auto& record : records_) {
      if (!IsLost(*record)) continue;
      const std::string upgraded = WithLastIndexHalved(record->ChildRef);
      const CADNode* node = assembly_.GetNode(upgraded);
      if (!node || !fits(*record, *node)) continue;
      // Takes effect at once: the record is no longer lost, so IsFree sees its node as taken when
      // the next records are tried.
      record->SetNodeRef(upgraded);
      // A record without a name may be upgraded in the first run, but it is no evidence of the
      // file's age and does not open the way to the second.
      hasNamed = hasNamed || record->Name() == node->CADName();
    }
    return hasNamed;
  }

  const CADAssembly& assembly_;
  const Data::RecordList<Data::AssemblyNode>& records_;
};

// Keeps the message short: nine names give the first eight and an ellipsis, eight are listed in
// full.
std::string ListOf(const std::vector<std::string>& names) {
  constexpr size_t kMost = 8;
  const std::vector<std::string> first(names.begin(), names.begin() + std::min(names.size(), kMost));
  return fmt::format("{}{}", fmt::join(first, ", "), names.size() > kMost ? ", …" : "");
}

// Groups know their members by the references of the nodes' records.
void UpgradeMembers(const Data::RecordList<Data::NodeGroup>& groups, const Data::RecordList<Data::AssemblyNode>& nodes,
                    const std::vector<std::string>& formerRefs) {
  // The two lists are matched by index, so formerRefs has to hold the earlier references of these
  // same records in the same order. If two records shared a former reference, the first changed
  // one decides, as emplace keeps what is there.
  std::unordered_map<std::string, std::string> upgraded;
  for (size_t i = 0; i < nodes.size(); ++i)
    if (nodes[i]->ChildRef != formerRefs[i]) upgraded.emplace(formerRefs[i], nodes[i]->ChildRef);
  if (upgraded.empty()) return;
  for (const auto& group : groups) group->UpgradeNodeRefs(upgraded);
}

}  // namespace

// Beginning and end -----------------------------------------------------------------------------------

void GuideAssembly::Initialise(std::shared_ptr<brindlow::CADAssembly> assembly) {
  // The record must be paired or created before this, because the name and thumbnail are looked up
  // in the data for this object. The name is fetched before the check for the scenery assembly,
  // whose error message uses it.
  cadAssembly_ = std::move(assembly);
  cadAssembly_->SetGuideAssembly(this);
  name_ = DataManager().GetName(*this);
  thumbnail_ = DataManager().GetSprite(*this);
  sceneryAssembly_ = Owner().GetBelow<brindlow::SceneryAssembly>(engine::Reach::InactiveToo);
  if (!sceneryAssembly_) throw std::runtime_error(fmt::format("{} was not loaded as an assembly.", name_));
  Owner().SetTag(ComponentInstance::kGuideAssemblyTag);
  GetMaxTreeLevel(*SceneryTransform());
  assemblyBounds_ = TransformExtensions::RendererBounds(SceneryTransform());
}

engine::Task<bool> GuideAssembly::InitialiseFromData(std::shared_ptr<brindlow::CADAssembly> assembly, int modelsIndex,
                                                     int instanceIndex) {
  InitialiseAs(GuideObjectType::Assembly, Owner());
  DataManager().PairWithData(*this, modelsIndex, instanceIndex);
  Initialise(std::move(assembly));
  Owner().SetName(name_);
  // Has to come before CreateNodes, which looks parts up by these references and would report a
  // part with an outdated one as missing.
  UpgradeNodeRefs();
  engine::TimeSlice slice(kSliceMilliseconds);
  // One slice serves both loops, which wait on it after each record, so a large assembly is not
  // built in one go.
  const std::vector<std::string> missing = co_await CreateNodes(&slice);
  co_await CreateNodeGroups(&slice);
  if (missing.empty()) co_return true;
  GuideStartPanel::Instance->ShowErrorPanel(
      "Missing parts:", fmt::format("The model '{}' no longer has these parts, which the guide uses:\n{}\nThe guide "
                                    "goes on without them, and keeps what it stores for them.",
                                    name_, ListOf(missing)));
  co_return false;
}

void GuideAssembly::InitialiseAsNew(std::shared_ptr<brindlow::CADAssembly> assembly, int modelsIndex,
                                    bool inCADPosition) {
  InitialiseAs(GuideObjectType::Assembly, Owner());
  DataManager().CreateNewAssemblyData(*this, modelsIndex);
  Initialise(std::move(assembly));
  SceneObject& top = *cadAssembly_->TopNodeObject();
  // The distance comes from assemblyBounds_, so Initialise must have run. The move comes before
  // the top node is made, since filling in the steps of a new node takes the place where it stands
  // then.
  if (!inCADPosition) {
    const SceneObject& head = engine::Camera::Main()->Owner();
    top.SetPosition(head.Position() + ViewingDistance(assemblyBounds_) * head.Forward());
  }
  top.Add<GuideAssemblyNode>()->InitialiseAsNew(*cadAssembly_->TopNode(), *this);
}

void GuideAssembly::UpgradeNodeRefs() {
  const auto& records = DataManager().GetNodes(*this);
  // Copied before either upgrade, so that UpgradeMembers sees the sum of both changes and can
  // carry it over to the groups.
  std::vector<std::string> stored;
  for (const auto& record : records) stored.push_back(record->ChildRef);
  if (!records.empty() && records.front()->ChildRef == "0,0") DataManager().FixOutdatedNodeRefs(*this);
  NodeRefUpgrade(*cadAssembly_, records).Run();
  UpgradeMembers(DataManager().GetNodeGroups(*this), records, stored);
}

engine::Task<std::vector<std::string>> GuideAssembly::CreateNodes(engine::TimeSlice* slice) {
  std::vector<std::string> missing;
  // The list is fetched anew on each round, because other code may run while the loop waits for
  // its slice. Nothing taken from it is used after the wait.
  for (size_t i = 0; i < DataManager().GetNodes(*this).size(); ++i) {
    const Data::AssemblyNode& record = *DataManager().GetNodes(*this)[i];
    CADNode* node = FindNode(record.ChildRef);
    // A missing part is only named, by its reference if it has no name, and its record is not
    // touched. A second record for a part that has its guide node already is skipped with a
    // warning.
    if (!node || !node->Transform())
      missing.push_back(record.Name().empty() ? record.ChildRef : record.Name());
    else if (node->GuidesNodeComponent())
      Log::Warning("[Guide] The part {} of {} is stored twice; its first record counts", record.ChildRef, name_);
    else
      node->Transform()->Add<GuideAssemblyNode>()->InitialiseFromData(*node, *this);
    co_await *slice;
  }
  co_return missing;
}

engine::Task<> GuideAssembly::CreateNodeGroups(engine::TimeSlice* slice) {
  for (size_t i = 0; i < DataManager().GetNodeGroups(*this).size(); ++i) {
    const std::string name = DataManager().GetNodeGroups(*this)[i]->GroupName();
    // The index ties the group to its record, so it has to follow the order of the stored list.
    CreateGroup("GROUP " + name).InitialiseFromData(*this, static_cast<int>(i));
    co_await *slice;
  }
}

void GuideAssembly::Delete() {
  // Without a record there is nothing to take back, so a call on an assembly that has none does
  // nothing.
  if (!HasRecord()) return;
  // Loops over a copy, so groups_ may change while a group dissolves. Groups go before the nodes,
  // because Reattach on a node still in a group would look that group up by name.
  for (const auto& group : std::vector(groups_)) group->Dissolve();
  groups_.clear();
  for (GuideAssemblyNode* node : DataManager().NodeObjects())
    if (node->ParentAssembly() == this) node->Reattach();
  GuidesObject::Delete();
}

void GuideAssembly::OnDestroy() {
  if (cadAssembly_ && AssemblyDictionary::Instance)
    AssemblyDictionary::Instance->RemoveAssembly(cadAssembly_->InstanceId());
  GuidesObject::OnDestroy();
}

// Nodes -----------------------------------------------------------------------------------------------

SceneObject* GuideAssembly::SceneryTransform() const {
  return sceneryAssembly_ ? &sceneryAssembly_->Owner() : nullptr;
}

GuideAssemblyNode* GuideAssembly::TopNode() const {
  return cadAssembly_ ? GuideAssemblyNode::Of(cadAssembly_->TopNode()) : nullptr;
}

CADNode* GuideAssembly::FindNode(const std::string& nodeRef) const {
  // GetNode doesn't find the top node of a model of one part, which places the whole assembly.
  return nodeRef == "0" ? cadAssembly_->TopNode() : cadAssembly_->GetNode(nodeRef);
}

// Only the top node gets the state. Parts that it carries follow through its UpdateVisibility, and
// without a top node nothing happens.
void GuideAssembly::SetActiveState(bool active) {
  if (GuideAssemblyNode* top = TopNode()) top->SetActiveState(active);
}

GuideAssemblyNode* GuideAssembly::DetachNode(CADNode& node) {
  if (GuideAssemblyNode* detached = GuideAssemblyNode::Of(&node)) return detached;
  GuideAssemblyNode* top = TopNode();
  // The steps of the new node are filled in with the top node as a guide. If that is hidden on the
  // open step, it is set visible there just while the new node is made, and hidden again
  // afterwards.
  const bool isHidden = top && !top->IsCurrentlyActive();
  if (isHidden) top->SetVisibilityStateOnStep(true, CurrentStep());
  auto* detached = node.Transform()->Add<GuideAssemblyNode>();
  detached->InitialiseAsNew(node, *this);
  if (isHidden) top->SetVisibilityStateOnStep(false, CurrentStep());
  return detached;
}

// Groups ----------------------------------------------------------------------------------------------

AssemblyNodeGroup& GuideAssembly::CreateGroup(const std::string& objectName) {
  auto* group = Owner().World().Create(objectName, SceneryTransform())->Add<AssemblyNodeGroup>();
  // Listed before it is initialised, so the caller has to do that straight away; until then
  // FindGroup can't rely on its name.
  groups_.emplace_back(group);
  return *group;
}

AssemblyNodeGroup* GuideAssembly::FindGroup(const std::string& groupName) const {
  const auto found = std::ranges::find_if(groups_, [&](const auto& group) { return group->Name() == groupName; });
  return found == groups_.end() ? nullptr : found->Get();
}

void GuideAssembly::AddNodeToGroup(GuideAssemblyNode& node, const std::string& groupName) {
  if (node.Group() && node.Group()->Name() == groupName) return;
  // Leaving the old group first keeps a node from being in two at once. If it was the last member,
  // the old group is dissolved by this.
  if (node.Group()) RemoveNodeFromGroup(node, node.Group()->Name());
  if (AssemblyNodeGroup* group = FindGroup(groupName))
    group->AddNodeToGroup(node);
  else
    CreateGroup("GROUP: " + groupName).InitialiseAndAddNode(*this, groupName, node);
}

void GuideAssembly::RemoveNodeFromGroup(GuideAssemblyNode& node, const std::string& groupName) {
  AssemblyNodeGroup* group = FindGroup(groupName);
  if (!group)
    return Log::Error("{} is not in the group dictionary - cannot remove {} from group.", groupName, node.Name());
  group->RemoveNodeFromGroup(node);
  if (!group->NodesInGroup().empty()) return;
  // Taken off the list before it dissolves, so that FindGroup no longer gives a group that is
  // going away.
  std::erase_if(groups_, [&](const auto& listed) { return listed.Get() == group; });
  group->Dissolve();
}

void GuideAssembly::ChangeGroupName(const std::string& oldName, const std::string& newName) {
  AssemblyNodeGroup* group = FindGroup(oldName);
  if (!group) return Log::Error("Group {} not found in dictionary; can't update name.", oldName);
  // Names are the only key to a group, and FindGroup gives the first match, so a second group of
  // the same name could not be reached. Giving a group its own name again is allowed.
  if (newName != oldName && GroupExists(newName)) return Log::Error("There is a group {} already.", newName);
  group->SetName(newName);
}

}  // namespace brindlow
