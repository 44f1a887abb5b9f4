#pragma once

#include "guides/objects/GhostParent.h"
#include "model/IGuideNode.h"

namespace brindlow {

class CADNode;

// A node of an assembly's product structure that a guide moves on its own. On each step it is either assembled, in
// its place in the tree, or stands apart at a stored pose. In a group it ignores its own records. While it is assembled
// it is drawn only with the guide node that carries it, unless the step asks for its selection.
class GuideAssemblyNode : public GhostParent, public IGuideNode {
 public:
  static GuideAssemblyNode* Of(const brindlow::CADNode* node);  // none unless the guide uses that node

  void InitialiseFromData(brindlow::CADNode& node, GuideAssembly& parentAssembly);
  void InitialiseAsNew(brindlow::CADNode& node, GuideAssembly& parentAssembly);

  GuideAssembly* ParentAssembly() const { return parentAssembly_; }
  brindlow::CADNode* CADNode() const { return cadNode_; }
  bool IsTopNode() const;
  engine::SceneObject* Parent() const;  // in the product structure; none for the top node
  engine::Vec3 CADPosition();           // its assembled pose under that parent
  engine::Quat CADRotation();
  engine::Pose AssembledPose();  // in the world. The top node's is where it stands.
  OutlineExt* Outline() override;
  std::shared_ptr<engine::Sprite> Thumbnail() override;
  void SetThumbnail(std::shared_ptr<engine::Texture> thumbnail) override;

  bool IsAssembled() const { return isAssembled_; }
  void SetAssembledState(bool assembled, bool updateData);
  bool LinkAutomovers() const { return linkAutomovers_; }  // only ever on the top node
  void SetLinkAutomoversState(bool link, bool updateData);

  AssemblyNodeGroup* Group() const { return group_; }
  bool IsInGroup() const { return Group(); }
  void SetGroup(AssemblyNodeGroup* group);  // for the group to call

  void SetParent(engine::SceneObject* parent);  // none: the assembly's SceneryTransform
  void MoveToOriginalPosition();  // to its assembled pose, which is stored for this step unless it is in a group
  void Reattach();                // gives the part back to the tree, and ends this component and its record
  void MarkAncestorsForNewThumbnails() const;

  void SetActiveState(bool active) override;
  void SetMaterialState(bool onShowHidden);  // after the setting for hidden objects has changed
  void LoadAStep(engine::Guid stepId) override;
  void SaveData(engine::Guid stepId) override;

  // No caller yet.
  void SetNodePosition(engine::Vec3 position, engine::Quat rotation) { Owner().SetPose(position, rotation); }
  void SetNodePosition(engine::Vec3 position, engine::Vec3 angles);
  void SetNodeLocalPosition(engine::Vec3 position, engine::Vec3 angles);

 protected:
  GuideAssembly* OwningAssembly() const override { return parentAssembly_; }
  void OnFinalPositionReached() override { SetParent(Parent()); }

 private:
  void Initialise(brindlow::CADNode& node, GuideAssembly& parentAssembly);
  void AssemblePartsBelow(engine::Guid stepId);
  GuideAssemblyNode* CarryingNode() const;  // the nearest guide node above it in the tree
  bool ShouldBeDrawn() const;
  void UpdateVisibility();
  static void UpdateVisibilityBelow(const brindlow::CADNode& node);
  static void ShowOwnMeshes(engine::SceneObject& object, bool isShown);
  engine::Routine FetchThumbnail();

  engine::Ref<GuideAssembly> parentAssembly_;
  engine::Ref<brindlow::CADNode> cadNode_;
  engine::Ref<AssemblyNodeGroup> group_;
  bool hasAskedForPhoto_ = false;
  bool isAssembled_ = false;
  bool isDrawn_ = false;
  bool linkAutomovers_ = false;
};

}  // namespace brindlow
