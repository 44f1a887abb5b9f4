/*
 * Builds the records of an assembly, its nodes and its node groups, either from a guide file or
 * from live scene objects. Reading also converts older data, so that the assembled state ends up
 * on the step records. Nodes and groups keep a link back to their assembly, and lookups go by node
 * reference or group name instead of by scene object.
 */
#include "guides/model/records/Assembly.h"

#include "engine/core/Log.h"
#include "guides/model/GuideSteps.h"
#include "guides/objects/AssemblyNodeGroup.h"
#include "guides/objects/GuideAssembly.h"
#include "guides/objects/GuideAssemblyNode.h"
#include "model/tree/CADNode.h"
#include "shell/StringExtensions.h"

namespace brindlow::Data {

using engine::Guid;
using engine::Log;

namespace {

// Older files name one step, after which the node counts as assembled.
Guid AssembleStepOf(const GuideXML::AssemblyNode& read, const GuideSteps& steps) {
  // The older reference wins when a file carries both; AssembleStepId counts only when it is
  // empty.
  if (read.AssembleStepRef.empty()) return read.AssembleStepId;
  Log::Warning("Old data found (AssembleStepRef); converting...");
  return steps.StepIdFromStepRef(read.AssembleStepRef);
}

StepDataCollection::Records ReadNodeSteps(const GuideXML::AssemblyNode& read, const GuideSteps& steps) {
  StepDataCollection::Records records = SkipEmptySteps(ReadSteps(read.Positions, steps));
  const Guid assembleStep = AssembleStepOf(read, steps);
  // A step that the guide doesn't have leaves the records as they were read.
  if (!steps.HasStep(assembleStep)) return records;
  // Only existing records are marked. With steps A, B and C, assemble step A and a record on C
  // alone, C is marked and B gets no record here.
  for (StepData& record : records)
    if (steps.StepIsAfter(record.StepId(), assembleStep)) record.SetAssembledState(true);
  return records;
}

}  // namespace

// Runs while the parent is still being built, so the parent's address is stored but nothing is
// read from it.
AssemblyNode::AssemblyNode(const GuideXML::AssemblyNode& read, Assembly& parent, const GuideSteps& steps)
    : PartRecord(read, ReadNodeSteps(read, steps)),
      GroupName_(read.Group),
      ChildRef(read.ChildRef),
      parentAssembly_(&parent),
      assembledPosition_(read.OriginalPosition.Value),
      assembledRotation_(read.OriginalRotation.Value) {}

// The node must have its CADNode, as both the reference and the name are read through it.
AssemblyNode::AssemblyNode(GuideAssemblyNode& node, Assembly& parent)
    : LinkedNode_(&node),
      ChildRef(node.CADNode()->NodeRefString()),
      parentAssembly_(&parent),
      assembledPosition_(node.Owner().LocalPosition()),
      assembledRotation_(node.Owner().LocalAngles()) {
  SetName(node.CADNode()->Name());
}

Guid AssemblyNode::GetFirstActiveStep(const GuideSteps& steps) const {
  // The guide must have a step, since back() needs a list that isn't empty.
  Guid first = steps.Steps().back();
  // No order among the records is assumed. In a guide of five steps, with visible records on steps
  // 4 and 2, first goes from 5 to 4 to 2.
  for (const StepData& record : StepRecords().All())
    if (record.Visible() && steps.StepIsBefore(record.StepId(), first)) first = record.StepId();
  return first;
}

NodeGroup::NodeGroup(const GuideXML::NodeGroup& read, Assembly& parent, const GuideSteps& steps)
    : SteppedRecord(ReadSteps(read.Positions, steps)), parentAssembly_(parent), nodes_(read.Nodes) {
  // GetGroup compares names exactly, so a group read as "Left arm" is found only as "Leftarm".
  if (read.GroupName) SetGroupName(StringExtensions::RemoveWhitespace(*read.GroupName));
}

NodeGroup::NodeGroup(AssemblyNodeGroup& group, Assembly& parent)
    : GroupName_(group.Name()), LinkedGroup_(&group), parentAssembly_(parent) {
  for (const GuideAssemblyNode* node : group.NodesInGroup()) nodes_.push_back(node->CADNode()->NodeRefString());
}

void NodeGroup::AddNodeToNodeGroup(const std::string& reference) {
  // Duplicates are refused only here: a list read from a file is taken as it stands.
  if (std::ranges::find(nodes_, reference) == nodes_.end())
    nodes_.push_back(reference);
  else
    Log::Error("'{}' is already in the group '{}' - aborting", reference, GroupName());
}

void NodeGroup::UpgradeNodeRefs(const std::unordered_map<std::string, std::string>& upgraded) {
  // Each entry is looked up once by its old value, so exchanged references come out right: with
  // "0,1" to "0,2" and "0,2" to "0,1" the two swap and don't merge. Entries that aren't in the map
  // stay.
  for (std::string& reference : nodes_)
    if (const auto found = upgraded.find(reference); found != upgraded.end()) reference = found->second;
}

Assembly::Assembly(const GuideXML::Assembly& read, Data::Model& model, const GuideSteps& steps) : model_(model) {
  for (const GuideXML::AssemblyNode& node : read.Nodes) Append(nodes_, node, *this, steps);
  for (const GuideXML::NodeGroup& group : read.NodeGroups) Append(nodeGroups_, group, *this, steps);
}

Assembly::Assembly(GuideAssembly& assembly, Data::Model& model) : LinkedAssembly_(&assembly), model_(model) {}

// Compares references, not LinkedNode, so a record from a file is found before it is linked to a
// scene node.
AssemblyNode* Assembly::GetNodeData(GuideAssemblyNode& node) const {
  const std::string reference = node.CADNode()->NodeRefString();
  for (const auto& record : nodes_)
    if (record->ChildRef == reference) return record.get();
  Log::Warning("Noderef {} not found in Nodes for assembly {}", reference,
               LinkedAssembly() ? LinkedAssembly()->Name() : "");
  return nullptr;
}

NodeGroup* Assembly::GetGroup(const std::string& name) const {
  for (const auto& record : nodeGroups_)
    if (record->GroupName() == name) return record.get();
  Log::Warning("Group '{}' not found!", name);
  return nullptr;
}

// The list owns its records, so the reference passed in must not be used after the removal.
void Assembly::RemoveNodeData(const AssemblyNode& record) {
  if (!Remove(nodes_, record)) Log::Error("The node wasn't in the data!");
}

void Assembly::RemoveGroupData(const NodeGroup& record) {
  if (!Remove(nodeGroups_, record)) Log::Error("The group wasn't in the data!");
}

}  // namespace brindlow::Data
