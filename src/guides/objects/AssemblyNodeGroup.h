#pragma once

#include "guides/objects/GhostParent.h"

namespace brindlow {

// Several nodes of an assembly that move as one. Its members are its children, each where it sits in the assembled
// model relative to the core node. Made, filled and dissolved through its GuideAssembly.
class AssemblyNodeGroup : public GhostParent {
 public:
  void InitialiseFromData(GuideAssembly& parentAssembly, int groupsIndex);
  void InitialiseAndAddNode(GuideAssembly& parentAssembly, const std::string& name, GuideAssemblyNode& nodeToAdd);
  void AddNodeToGroup(GuideAssemblyNode& nodeToAdd);
  void RemoveNodeFromGroup(GuideAssemblyNode& nodeToRemove);
  void Dissolve();  // lets its members go, and ends the group and its record

  GuideAssembly* ParentAssembly() const { return parentAssembly_; }
  GuideAssemblyNode* CoreNode() const { return coreNode_; }  // the first member, whose poses are the group's
  const std::vector<engine::Ref<GuideAssemblyNode>>& NodesInGroup() const { return nodesInGroup_; }
  OutlineExt* Outline() override { return nullptr; }  // its members are outlined
  std::shared_ptr<engine::Sprite> Thumbnail() override;

  bool IsAssembled() const { return isAssembled_; }
  void SetAssembledState(bool assembled, bool updateData);
  engine::Pose AssembledPose() const;  // in the world
  void SetPositionAndRotation(engine::Vec3 position, engine::Quat rotation) { Owner().SetPose(position, rotation); }
  void MoveToOriginalPosition();
  void RecreateGhosts();

  void SetActiveState(bool active) override;
  void LoadAStep(engine::Guid stepId) override;
  void SaveData(engine::Guid stepId) override;
  void SetSelectionRequirement(bool required, bool updateData) override;
  void Delete() override;  // the whole assembly

  // No caller yet.
  void SetLocalPositionAndRotation(engine::Vec3 position, engine::Quat rotation);

 protected:
  MeshNodeViewModel* LabelledNode() const override;
  GuideAssembly* OwningAssembly() const override { return parentAssembly_; }

 private:
  void Initialise(GuideAssembly& parentAssembly, const std::string& name);
  void Join(GuideAssemblyNode& node);
  void SetCore(GuideAssemblyNode& node);
  void MoveOriginTo(GuideAssemblyNode& newCore);
  void MembersChanged();
  engine::Routine FitBoxAtEndOfFrame();
  engine::Routine FetchThumbnail();

  engine::Ref<GuideAssembly> parentAssembly_;
  engine::Ref<GuideAssemblyNode> coreNode_;
  std::vector<engine::Ref<GuideAssemblyNode>> nodesInGroup_;
  // The core node's place in the tree, kept because that node may be given back to the tree.
  engine::Ref<engine::SceneObject> coreParent_;
  engine::Pose coreLocalPose_;
  engine::RoutineHandle boxFit_, photo_;
  bool isThumbnailStale_ = true;
  bool isAssembled_ = false;
};

}  // namespace brindlow
