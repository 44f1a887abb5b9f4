// A model that is shown node by node. Nodes are named by their reference: the child indices from the root, "0,3,1".
#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "guides/model/records/PartRecord.h"

namespace brindlow {
class AssemblyNodeGroup;
class GuideAssembly;
class GuideAssemblyNode;
}  // namespace brindlow

namespace brindlow::Data {

class Assembly;
class Model;

class AssemblyNode : public PartRecord {
  TEXT_PROPERTY(GroupName)
  PROPERTY(engine::Ref<GuideAssemblyNode>, LinkedNode)

 public:
  AssemblyNode(const GuideXML::AssemblyNode& read, Assembly& parent, const GuideSteps& steps);
  AssemblyNode(GuideAssemblyNode& node, Assembly& parent);  // assembled where it is now

  std::string ChildRef;
  void SetNodeRef(std::string reference) { ChildRef = std::move(reference); }

  Assembly& ParentAssembly() const { return *parentAssembly_; }
  engine::Vec3 AssembledPosition() const { return assembledPosition_; }  // both local to the parent node
  engine::Vec3 AssembledRotation() const { return assembledRotation_; }
  engine::Guid GetFirstActiveStep(const GuideSteps& steps) const;  // the final step when it is never visible

  // No caller yet.
  void AssignParentAssembly(Assembly& assembly) { parentAssembly_ = &assembly; }

 private:
  Assembly* parentAssembly_;
  engine::Vec3 assembledPosition_, assembledRotation_;
};

// Nodes that act as one object.
class NodeGroup : public SteppedRecord {
  TEXT_PROPERTY(GroupName)
  PROPERTY(engine::Ref<AssemblyNodeGroup>, LinkedGroup)

 public:
  NodeGroup(const GuideXML::NodeGroup& read, Assembly& parent, const GuideSteps& steps);
  NodeGroup(AssemblyNodeGroup& group, Assembly& parent);  // with the group's name and present members

  Assembly& ParentAssembly() const { return parentAssembly_; }
  const std::vector<std::string>& Nodes() const { return nodes_; }
  void AddNodeToNodeGroup(const std::string& reference);
  void RemoveNodeFromGroup(const std::string& reference) { std::erase(nodes_, reference); }
  void UpgradeNodeRefs(const std::unordered_map<std::string, std::string>& upgraded);  // the new by the old

 private:
  Assembly& parentAssembly_;
  std::vector<std::string> nodes_;
};

class Assembly {
  PROPERTY(engine::Ref<GuideAssembly>, LinkedAssembly)

 public:
  Assembly(const GuideXML::Assembly& read, Data::Model& model, const GuideSteps& steps);
  Assembly(GuideAssembly& assembly, Data::Model& model);
  Assembly(const Assembly&) = delete;

  Data::Model& Model() const { return model_; }
  const RecordList<AssemblyNode>& Nodes() const { return nodes_; }
  const RecordList<NodeGroup>& NodeGroups() const { return nodeGroups_; }

  AssemblyNode* GetNodeData(GuideAssemblyNode& node) const;  // these two: none, with a warning, when there is none
  AssemblyNode& CreateNewNodeData(GuideAssemblyNode& node) { return Append(nodes_, node, *this); }
  NodeGroup& CreateNewGroupData(AssemblyNodeGroup& group) { return Append(nodeGroups_, group, *this); }
  void RemoveNodeData(const AssemblyNode& record);
  void RemoveGroupData(const NodeGroup& record);

  // No caller yet.
  NodeGroup* GetGroup(const std::string& name) const;

 private:
  Data::Model& model_;
  RecordList<AssemblyNode> nodes_;
  RecordList<NodeGroup> nodeGroups_;
};

}  // namespace brindlow::Data
