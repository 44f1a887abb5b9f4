#pragma once

#include <string>
#include <vector>

#include "guides/objects/GuidesObject.h"

namespace brindlow {

class CADAssembly;
class CADNode;
class SceneryAssembly;

// A model that a guide works on part by part. Its nodes and node groups do the work of each step.
class GuideAssembly : public GuidesObject {
 public:
  // Works in slices. Parts that the model no longer has are left out and named in a message, and it gives false; their
  // records stay.
  engine::Task<bool> InitialiseFromData(std::shared_ptr<brindlow::CADAssembly> assembly, int modelsIndex,
                                        int instanceIndex);
  void InitialiseAsNew(std::shared_ptr<brindlow::CADAssembly> assembly, int modelsIndex, bool inCADPosition);

  brindlow::CADAssembly* CADAssembly() const { return cadAssembly_.get(); }
  brindlow::SceneryAssembly* SceneryAssembly() const { return sceneryAssembly_; }
  engine::SceneObject* SceneryTransform() const;  // the parent of all nodes and groups that are not assembled
  GuideAssemblyNode* TopNode() const;
  CADNode* FindNode(const std::string& nodeRef) const;  // none if the model has no such part
  GuideAssemblyNode* DetachNode(CADNode& node);         // lets one more part be moved on its own

  // Groups, in the order of their making and known by their names ---------------------------------------
  const std::vector<engine::Ref<AssemblyNodeGroup>>& Groups() const { return groups_; }
  AssemblyNodeGroup* FindGroup(const std::string& groupName) const;
  bool GroupExists(const std::string& groupName) const { return FindGroup(groupName); }
  void AddNodeToGroup(GuideAssemblyNode& node, const std::string& groupName);       // makes the group if need be
  void RemoveNodeFromGroup(GuideAssemblyNode& node, const std::string& groupName);  // the last one dissolves it
  void ChangeGroupName(const std::string& oldName, const std::string& newName);     // refused if that is taken

  void SetActiveState(bool active) override;
  void LoadAStep(engine::Guid) override {}
  void UnloadAStep(engine::Guid) override {}
  void SaveData(engine::Guid) override {}
  void SetName(const std::string&) override {}  // it has its model's name
  void Delete() override;

  // No caller yet.
  const engine::Bounds& AssemblyBounds() const { return assemblyBounds_; }

 protected:
  void OnDestroy() override;

 private:
  void Initialise(std::shared_ptr<brindlow::CADAssembly> assembly);
  void UpgradeNodeRefs();
  engine::Task<std::vector<std::string>> CreateNodes(engine::TimeSlice* slice);  // names those that are missing
  engine::Task<> CreateNodeGroups(engine::TimeSlice* slice);
  AssemblyNodeGroup& CreateGroup(const std::string& objectName);

  std::shared_ptr<brindlow::CADAssembly> cadAssembly_;
  engine::Ref<brindlow::SceneryAssembly> sceneryAssembly_;
  engine::Bounds assemblyBounds_;
  std::vector<engine::Ref<AssemblyNodeGroup>> groups_;
};

}  // namespace brindlow
