/*
 * Lets one CAD part be moved on its own. The part is assembled (a child of its CAD parent, in its
 * CAD pose), loose below the assembly's scenery object, or a member of a group, which then decides
 * its place and steps. Loading a step sets the assembled state first and then, for a loose part,
 * its pose and ghosts. Whether it is drawn follows from its own active state and the nearest guide
 * node above it, and a change is passed down the CAD tree. The CAD node points back to this object
 * from Initialise until Reattach.
 */
#include "guides/objects/GuideAssemblyNode.h"

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/math/Math.h"
#include "engine/render/MeshRenderer.h"
#include "engine/ui/Sprite.h"
#include "guides/model/GuideDataManager.h"
#include "guides/model/GuidesSettings.h"
#include "guides/objects/AssemblyNodeGroup.h"
#include "guides/objects/GuideAssembly.h"
#include "guides/objects/GuideModelsManager.h"
#include "guides/objects/GuideObjectEvents.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/constraints/TransformConstraints.h"
#include "layoutmodel/undo/UndoManager.h"
#include "model/tree/CADAssembly.h"
#include "model/tree/MeshNodeViewModel.h"

namespace brindlow {

using engine::Guid;
using engine::SceneObject;
using engine::Vec3;

namespace {

// Where the part belongs in the world as long as all that carries it, up to the top node, is in its place too.
engine::Pose PoseInModel(GuideAssemblyNode& part) {
  engine::Pose pose{part.CADPosition(), part.CADRotation()};
  // The part must not be the top node, as its parent is used without a check.
  const CADNode* above = part.CADNode()->Parent();
  for (; above->Parent(); above = above->Parent()) {
    const SceneObject& object = *above->Transform();
    GuideAssemblyNode* carrier = GuideAssemblyNode::Of(above);
    // A part with a guide node may have been moved away, so its stored CAD pose counts instead of
    // where it stands. One without keeps its place below its parent, and its local pose will do.
    const engine::Pose place = carrier ? engine::Pose{carrier->CADPosition(), carrier->CADRotation()}
                                       : engine::Pose{object.LocalPosition(), object.LocalRotation()};
    // Goes one level up: a part at (0, 1, 0) in an unturned parent at (2, 0, 0) with scale 2 comes
    // to (2, 2, 0).
    pose = {place.position + place.rotation * (object.LocalScale() * pose.position), place.rotation * pose.rotation};
  }
  return {above->Transform()->ToWorld(pose.position), above->Transform()->Rotation() * pose.rotation};
}

}  // namespace

GuideAssemblyNode* GuideAssemblyNode::Of(const brindlow::CADNode* node) {
  // The cast holds as long as Initialise is what sets this component, since it stores a
  // GuideAssemblyNode there.
  return node ? static_cast<GuideAssemblyNode*>(node->GuidesNodeComponent()) : nullptr;
}

// Beginning and end -----------------------------------------------------------------------------------

void GuideAssemblyNode::Initialise(brindlow::CADNode& node, GuideAssembly& parentAssembly) {
  InitialiseAs(GuideObjectType::AssemblyNode, Owner());
  parentAssembly_ = &parentAssembly;
  cadNode_ = &node;
  // From here on Of finds this node, which is also how CreateNodes notices a second record for the
  // same part.
  node.SetGuidesNodeComponent(this);
  name_ = node.CADName();
  compInstance_ = ComponentInstance::EnsureComponentInstance(Owner(), *parentAssembly.SceneryTransform());
  meshNode_ = Owner().Get<MeshNodeViewModel>();
  if (!meshNode_) engine::Log::Error("Mesh node not found!");
  if (IsTopNode()) thumbnail_ = parentAssembly.Thumbnail();
  GuidesSettings::Instance->OnShowHiddenChanged.Add(this, &GuideAssemblyNode::SetMaterialState);
}

void GuideAssemblyNode::InitialiseFromData(brindlow::CADNode& node, GuideAssembly& parentAssembly) {
  Initialise(node, parentAssembly);
  DataManager().PairWithData(*this);
  name_ = DataManager().GetName(*this);
  // Puts the part loose below the assembly without writing to its record. It stays inactive until
  // a step is loaded.
  SetAssembledState(false, false);
  LoadConstraints(Parent(), true);
  StartMonitoringSteps();
  SetActiveState(false);
}

void GuideAssemblyNode::InitialiseAsNew(brindlow::CADNode& node, GuideAssembly& parentAssembly) {
  Initialise(node, parentAssembly);
  // The record has to exist before the name is read and the steps are filled in. Unlike a node
  // from a file, a new one is active at once.
  DataManager().CreateNewAssemblyNodeData(*this);
  name_ = DataManager().GetName(*this);
  SetAssembledState(false, false);
  FillStepsOfNewNode(parentAssembly.TopNode());
  StartMonitoringSteps();
  SetActiveState(true);
}

void GuideAssemblyNode::Reattach() {
  if (!HasRecord()) return;
  // The order matters: the group is left and the ghosts are deleted while the record still exists,
  // and SetAssembledState reads the CAD pose from the data, so RemoveFromData can only follow it.
  if (group_) parentAssembly_->RemoveNodeFromGroup(*this, group_->Name());
  GuideObjectEvents::Reattaching(*this);
  DeleteGhostsOnAllSteps();
  SetAssembledState(true, false);
  RemoveFromData();
  // Cleared before the visibility is worked out, so that nodes below no longer find this one as
  // their carrier and look to the next one above. Its own meshes now follow that carrier too, or
  // are shown if there is none.
  cadNode_->SetGuidesNodeComponent(nullptr);
  const GuideAssemblyNode* carrier = CarryingNode();
  ShowOwnMeshes(Owner(), !carrier || carrier->isDrawn_);
  UpdateVisibilityBelow(*cadNode_);
  compInstance_->Constraints()->ResetConstraints();
  Owner().World().Destroy(this);
}

// Its place -------------------------------------------------------------------------------------------

bool GuideAssemblyNode::IsTopNode() const {
  return cadNode_ && !cadNode_->Parent();
}

SceneObject* GuideAssemblyNode::Parent() const {
  return cadNode_ && cadNode_->Parent() ? cadNode_->Parent()->Transform() : nullptr;
}

Vec3 GuideAssemblyNode::CADPosition() {
  return DataManager().GetAssembledLocalPosition(*this);
}

engine::Quat GuideAssemblyNode::CADRotation() {
  return engine::FromAngles(DataManager().GetAssembledLocalRotation(*this));
}

engine::Pose GuideAssemblyNode::AssembledPose() {
  const SceneObject* parent = Parent();
  // The top node has no parent to be assembled to, so its assembled pose is wherever it stands
  // now.
  if (!parent) return {Owner().Position(), Owner().Rotation()};
  return {parent->ToWorld(CADPosition()), parent->Rotation() * CADRotation()};
}

void GuideAssemblyNode::SetNodePosition(Vec3 position, Vec3 angles) {
  Owner().SetPose(position, engine::FromAngles(angles));
}

void GuideAssemblyNode::SetNodeLocalPosition(Vec3 position, Vec3 angles) {
  Owner().SetLocalPose(position, engine::FromAngles(angles));
}

// None: it becomes a child of its assembly, and so is destroyed with it.
void GuideAssemblyNode::SetParent(SceneObject* parent) {
  if (!parent) parent = parentAssembly_->SceneryTransform();
  // With the parent unchanged, the recorded moves are kept and no new thumbnails are asked for.
  if (Owner().Parent() == parent) return;
  UndoManager::Instance().ForgetMovesOf(Owner());
  Owner().SetParent(parent);
  MarkAncestorsForNewThumbnails();
}

void GuideAssemblyNode::SetAssembledState(bool assembled, bool updateData) {
  const bool wasAssembled = std::exchange(isAssembled_, assembled);
  SetParent(assembled ? Parent() : nullptr);
  // Follows the change of parent, because the CAD pose is local to the CAD parent. The top node
  // has none and stays where it is.
  if (assembled && Parent()) Owner().SetLocalPose(CADPosition(), CADRotation());
  // Step loading stops here: the scene has changed, but neither the record nor the visibility,
  // which the caller sees to.
  if (!updateData) return;
  if (assembled && !IsTopNode()) DeleteGhosts();
  DataManager().SetAssembledState(*this, CurrentStep(), assembled);
  // Only a part that was assembled until now gets its ghosts back, and only after the record says
  // that it is loose.
  if (wasAssembled && !assembled) BringGhostsBack();
  UpdateVisibility();
}

void GuideAssemblyNode::MoveToOriginalPosition() {
  leftAt_.reset();
  const engine::Pose pose = AssembledPose();
  Owner().SetPose(pose.position, pose.rotation);
  // A member of a group is moved in the scene, but no pose of its own is stored for the step.
  if (!group_) DataManager().SaveGuideObjectDataOnStep(*this, CurrentStep(), pose.position, Owner().Angles());
}

void GuideAssemblyNode::SetGroup(AssemblyNodeGroup* group) {
  ClearGhosts();
  group_ = group;
  if (!group) {
    SetAssembledState(false, false);
    // A part that has no step entries is treated like a newly detached one. The loose state is
    // then written for the open step, and the ghosts are fetched here because SetAssembledState
    // does so only when it updates the data.
    if (!DataManager().HasStepEntries(*this)) FillStepsOfNewNode(parentAssembly_->TopNode());
    DataManager().SetAssembledState(*this, CurrentStep(), false);
    BringGhostsBack();
    return UpdateVisibility();
  }

  // The group is moved to its core node, and the other members are moved to the group.
  if (group->CoreNode() == this) group->SetPositionAndRotation(Owner().Position(), Owner().Rotation());
  const engine::Pose own = PoseInModel(*this), core = PoseInModel(*group->CoreNode());
  // The turn from the core node's pose in the model to the group's present one. Unturned, with the
  // core at x = 1, this part at x = 3 and the group at x = 10, the part goes to 10 + (3 - 1) = 12.
  // The core itself lands exactly on the group.
  const engine::Quat turn = group->Owner().Rotation() * glm::inverse(core.rotation);
  SetParent(&group->Owner());
  Owner().SetPose(group->Owner().Position() + turn * (own.position - core.position), turn * own.rotation);
}

void GuideAssemblyNode::SetLinkAutomoversState(bool link, bool updateData) {
  // The link belongs to the assembly as a whole, so it is kept at the top node, and calls on other
  // nodes are ignored.
  if (!IsTopNode()) return;
  linkAutomovers_ = link;
  if (updateData) DataManager().SetLinkAutomoversState(*this, CurrentStep(), link);
}

// Its look --------------------------------------------------------------------------------------------

OutlineExt* GuideAssemblyNode::Outline() {
  return cadNode_ ? cadNode_->Outline() : nullptr;
}

void GuideAssemblyNode::MarkAncestorsForNewThumbnails() const {
  for (brindlow::CADNode* above = cadNode_->Parent(); above; above = above->Parent())
    above->MarkForThumbnailRegeneration();
}

std::shared_ptr<engine::Sprite> GuideAssemblyNode::Thumbnail() {
  // The exchange is reached only when a picture is wanted and there is none, and it lets the
  // routine start once. The caller gets null until then and learns of the picture through Changed.
  // The top node uses the assembly's thumbnail instead.
  if (!thumbnail_ && !IsTopNode() && !std::exchange(hasAskedForPhoto_, true)) StartRoutine(FetchThumbnail());
  return thumbnail_;
}

engine::Routine GuideAssemblyNode::FetchThumbnail() {
  co_await engine::NextFrame();  // or Changed could be raised within Thumbnail
  if (cadNode_) SetThumbnail(co_await cadNode_->GetThumbnail());
}

void GuideAssemblyNode::SetThumbnail(std::shared_ptr<engine::Texture> thumbnail) {
  // The same texture again must not raise Changed, as nothing has changed for those who listen.
  if (!thumbnail || IsTopNode() || (thumbnail_ && thumbnail_->Texture() == thumbnail)) return;
  thumbnail_ = engine::Sprite::Of(std::move(thumbnail));
  GuideObjectEvents::Changed(*this);
}

void GuideAssemblyNode::SetActiveState(bool active) {
  isCurrentlyActive_ = active;
  UpdateVisibility();
}

void GuideAssemblyNode::SetMaterialState(bool) {
  // The argument is not needed: isDrawn_ stays as it is, and is merely passed to the meshes once
  // more.
  ShowOwnMeshes(Owner(), isDrawn_);
}

GuideAssemblyNode* GuideAssemblyNode::CarryingNode() const {
  // Gives the nearest guide node above in the CAD tree, whether or not this part is assembled at
  // the moment; ShouldBeDrawn checks that separately.
  for (const brindlow::CADNode* above = cadNode_->Parent(); above; above = above->Parent())
    if (GuideAssemblyNode* node = Of(above)) return node;
  return nullptr;
}

// What has to be selected is drawn in any case: the trainee must find it.
bool GuideAssemblyNode::ShouldBeDrawn() const {
  if (!isCurrentlyActive_) return false;
  const GuideAssemblyNode* carrier = CarryingNode();
  // In a group, the group's state counts in place of the part's own. An active part assembled to a
  // hidden carrier is hidden with it, unless it has to be selected; a loose one is drawn whatever
  // the carrier does.
  const bool isCarried = carrier && (group_ ? group_->IsAssembled() : isAssembled_);
  const bool isAskedFor = group_ ? group_->SelectionRequired() : selectionRequired_;
  return !isCarried || carrier->isDrawn_ || isAskedFor;
}

void GuideAssemblyNode::UpdateVisibility() {
  const bool isDrawn = ShouldBeDrawn();
  const bool hasChanged = std::exchange(isDrawn_, isDrawn) != isDrawn;
  ShowOwnMeshes(Owner(), isDrawn);
  // Nodes below depend on isDrawn_ alone, so without a change there is no need to go down. The
  // meshes are set in either case.
  if (hasChanged) UpdateVisibilityBelow(*cadNode_);
}

void GuideAssemblyNode::UpdateVisibilityBelow(const brindlow::CADNode& node) {
  // Stops at each guide node, because its UpdateVisibility goes on from there if its own state
  // changes.
  for (const brindlow::CADNode* child : node.Children())
    if (GuideAssemblyNode* carried = Of(child))
      carried->UpdateVisibility();
    else
      UpdateVisibilityBelow(*child);
}

// Without those of the guide nodes below, which follow their own state.
void GuideAssemblyNode::ShowOwnMeshes(SceneObject& object, bool isShown) {
  if (auto* mesh = object.Get<engine::MeshRenderer>()) GuideModelsManager::Instance->ShowMesh(*mesh, isShown);
  if (auto* part = object.Get<MeshNodeViewModel>()) part->SetIsHidden(!isShown);
  for (SceneObject* child : object.Children()) {
    const auto* node = child->Get<GuideAssemblyNode>();
    // A node without a record is on its way out after Reattach, so its meshes are treated as part
    // of this one again.
    if (!node || !node->HasRecord()) ShowOwnMeshes(*child, isShown);
  }
}

// Steps -----------------------------------------------------------------------------------------------

void GuideAssemblyNode::LoadAStep(Guid stepId) {
  // Members are left to their group, which places them.
  if (group_) return;
  SetAssembledState(DataManager().GetAssembledState(*this, stepId), false);
  SetActiveState(DataManager().GetActiveState(*this, stepId));
  if (!isAssembled_) {
    LoadPoseIfStored(stepId);
    // Has to come before LoadGhosts, and is done only if there are ghosts to make.
    if (DataManager().GetNumberOfGhosts(*this, stepId) > 0) AssemblePartsBelow(stepId);
    LoadGhosts(stepId);
  }
  if (IsTopNode()) linkAutomovers_ = DataManager().GetLinkAutomoversState(*this, stepId);
  FinishStepLoad(stepId);
}

// A ghost copies what hangs below its part, which must not depend on the step that was loaded before.
void GuideAssemblyNode::AssemblePartsBelow(Guid stepId) {
  for (GuideAssemblyNode* node : DataManager().NodeObjects()) {
    if (node == this || node->parentAssembly_ != parentAssembly_ || node->group_) continue;
    // Scene only, nothing is stored. It is the state that these nodes take from the same record
    // when they load the step, so it doesn't matter which of them loads first.
    if (cadNode_->IsAncestorOf(*node->cadNode_))
      node->SetAssembledState(DataManager().GetAssembledState(*node, stepId), false);
  }
  // Takes in all groups of the assembly that have a core node, not just those below this part.
  for (const auto& group : parentAssembly_->Groups())
    if (group->CoreNode()) group->SetAssembledState(DataManager().GetAssembledState(*group, stepId), false);
}

void GuideAssemblyNode::SaveData(Guid stepId) {
  // A member's place follows from its group, so a pose of its own is not stored.
  if (!group_) SavePose(stepId);
}

}  // namespace brindlow
