#include "guides/objects/GuideAssembly.h"

#include <unordered_map>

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
  const size_t last = nodeRef.rfind(',') + 1;
  const auto index = engine::ParseInt(std::string_view(nodeRef).substr(last));
  return index ? nodeRef.substr(0, last) + std::to_string(*index / 2) : nodeRef;
}

// Groups know their members by the references of the nodes' records.
void UpgradeMembers(const Data::RecordList<Data::NodeGroup>& groups, const Data::RecordList<Data::AssemblyNode>& nodes,
                    const std::vector<std::string>& formerRefs) {
  std::unordered_map<std::string, std::string> upgraded;
  for (size_t i = 0; i < nodes.size(); ++i)
    if (nodes[i]->ChildRef != formerRefs[i]) upgraded.emplace(formerRefs[i], nodes[i]->ChildRef);
  if (upgraded.empty()) return;
  for (const auto& group : groups) group->UpgradeNodeRefs(upgraded);
}

}  // namespace

// Beginning and end -----------------------------------------------------------------------------------

void GuideAssembly::Initialise(std::shared_ptr<brindlow::CADAssembly> assembly) {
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
  if (!UpgradeNodeRefs()) {
    GuideStartPanel::Instance->ShowErrorPanel(
        "Assembly upgrades:",
        fmt::format("Data for {} is no longer compatible and has been deleted from the guide. \n Please re-import the "
                    "assembly.",
                    name_));
    Delete();
    co_return false;
  }
  engine::TimeSlice slice(kSliceMilliseconds);
  co_await CreateNodes(&slice);
  co_await CreateNodeGroups(&slice);
  co_return true;
}

void GuideAssembly::InitialiseAsNew(std::shared_ptr<brindlow::CADAssembly> assembly, int modelsIndex,
                                    bool inCADPosition) {
  InitialiseAs(GuideObjectType::Assembly, Owner());
  DataManager().CreateNewAssemblyData(*this, modelsIndex);
  Initialise(std::move(assembly));
  SceneObject& top = *cadAssembly_->TopNodeObject();
  if (!inCADPosition) {
    const SceneObject& head = engine::Camera::Main()->Owner();
    top.SetPosition(head.Position() + ViewingDistance(assemblyBounds_) * head.Forward());
  }
  top.Add<GuideAssemblyNode>()->InitialiseAsNew(*cadAssembly_->TopNode(), *this);
}

// False when a record names a node that the model doesn't have.
bool GuideAssembly::UpgradeNodeRefs() {
  const auto& records = DataManager().GetNodes(*this);
  std::vector<std::string> stored;
  for (const auto& record : records) stored.push_back(record->ChildRef);
  if (!records.empty() && records.front()->ChildRef == "0,0") DataManager().FixOutdatedNodeRefs(*this);
  for (const auto& record : records) {
    if (cadAssembly_->GetNode(record->ChildRef)) continue;
    const std::string upgraded = WithLastIndexHalved(record->ChildRef);
    if (!cadAssembly_->GetNode(upgraded)) return false;
    record->SetNodeRef(upgraded);
  }
  UpgradeMembers(DataManager().GetNodeGroups(*this), records, stored);
  return true;
}

engine::Task<> GuideAssembly::CreateNodes(engine::TimeSlice* slice) {
  for (size_t i = 0; i < DataManager().GetNodes(*this).size(); ++i) {
    CADNode& node = *cadAssembly_->GetNode(DataManager().GetNodes(*this)[i]->ChildRef);
    if (!node.Transform())
      throw std::runtime_error(fmt::format("The part {} of {} can't be used.", node.NodeRefString(), name_));
    if (node.GuidesNodeComponent())
      Log::Warning("[Guide] The part {} of {} is stored twice; its first record counts", node.NodeRefString(), name_);
    else
      node.Transform()->Add<GuideAssemblyNode>()->InitialiseFromData(node, *this);
    co_await *slice;
  }
}

engine::Task<> GuideAssembly::CreateNodeGroups(engine::TimeSlice* slice) {
  for (size_t i = 0; i < DataManager().GetNodeGroups(*this).size(); ++i) {
    const std::string name = DataManager().GetNodeGroups(*this)[i]->GroupName();
    CreateGroup("GROUP " + name).InitialiseFromData(*this, static_cast<int>(i));
    co_await *slice;
  }
}

void GuideAssembly::Delete() {
  if (!HasRecord()) return;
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

void GuideAssembly::SetActiveState(bool active) {
  if (GuideAssemblyNode* top = TopNode()) top->SetActiveState(active);
}

GuideAssemblyNode* GuideAssembly::DetachNode(CADNode& node) {
  if (GuideAssemblyNode* detached = GuideAssemblyNode::Of(&node)) return detached;
  GuideAssemblyNode* top = TopNode();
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
  groups_.emplace_back(group);
  return *group;
}

AssemblyNodeGroup* GuideAssembly::FindGroup(const std::string& groupName) const {
  const auto found = std::ranges::find_if(groups_, [&](const auto& group) { return group->Name() == groupName; });
  return found == groups_.end() ? nullptr : found->Get();
}

void GuideAssembly::AddNodeToGroup(GuideAssemblyNode& node, const std::string& groupName) {
  if (node.Group() && node.Group()->Name() == groupName) return;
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
  std::erase_if(groups_, [&](const auto& listed) { return listed.Get() == group; });
  group->Dissolve();
}

void GuideAssembly::ChangeGroupName(const std::string& oldName, const std::string& newName) {
  AssemblyNodeGroup* group = FindGroup(oldName);
  if (!group) return Log::Error("Group {} not found in dictionary; can't update name.", oldName);
  if (newName != oldName && GroupExists(newName)) return Log::Error("There is a group {} already.", newName);
  group->SetName(newName);
}

}  // namespace brindlow
