/*
 * Moves several nodes of an assembly as one object with step records of its own. The group takes
 * its place in the tree from its core node, the first member to join, and keeps that node's parent
 * and local pose to find the assembled place again later. Once it monitors steps, LoadAStep either
 * hangs it into the tree or, if it is loose, gives it its pose and ghosts. Changes of membership
 * end in MembersChanged, which marks the thumbnail as stale and asks for a new bounding box.
 */
#include "guides/objects/AssemblyNodeGroup.h"

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/math/Math.h"
#include "engine/ui/Sprite.h"
#include "guides/model/GuideDataManager.h"
#include "guides/objects/GuideAssembly.h"
#include "guides/objects/GuideAssemblyNode.h"
#include "guides/objects/GuideObjectEvents.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/undo/UndoManager.h"
#include "model/NodePhotographer.h"
#include "model/outline/ActiveOutlineEffects.h"
#include "model/tree/CADAssembly.h"
#include "model/tree/MeshNodeViewModel.h"

namespace brindlow {

using engine::Guid;
using engine::Vec3;

// Beginning and end -----------------------------------------------------------------------------------

void AssemblyNodeGroup::Initialise(GuideAssembly& parentAssembly, const std::string& name) {
  InitialiseAs(GuideObjectType::AssemblyNodeGroup, Owner());
  parentAssembly_ = &parentAssembly;
  name_ = name;
  compInstance_ = ComponentInstance::EnsureComponentInstance(Owner(), Owner());
  meshNode_ = Owner().Get<MeshNodeViewModel>();
}

void AssemblyNodeGroup::InitialiseFromData(GuideAssembly& parentAssembly, int groupsIndex) {
  const auto& record = DataManager().GetNodeGroups(parentAssembly)[groupsIndex];
  Initialise(parentAssembly, record->GroupName());
  DataManager().PairWithData(*this, 0, groupsIndex);
  // An unusable member is skipped and doesn't end the load. The first usable one becomes the core,
  // so that need not be the first name in the record.
  for (const std::string& nodeRef : record->Nodes()) {
    GuideAssemblyNode* node = GuideAssemblyNode::Of(parentAssembly.CADAssembly()->GetNode(nodeRef));
    if (node && !node->IsInGroup() && !node->IsTopNode())
      Join(*node);
    else
      engine::Log::Warning("[Guide] The group {} goes without its member {}, which can't be used", name_, nodeRef);
  }
  originalRotation_ = Owner().Rotation();
  // Without a usable member there is no core node to take a place from, so the group doesn't
  // follow the steps.
  if (coreNode_) StartMonitoringSteps();
}

void AssemblyNodeGroup::InitialiseAndAddNode(GuideAssembly& parentAssembly, const std::string& name,
                                             GuideAssemblyNode& nodeToAdd) {
  Initialise(parentAssembly, name);
  // The group's record comes first, as AddNodeToGroup enters the member in it.
  DataManager().CreateNewGroupData(*this);
  AddNodeToGroup(nodeToAdd);
  originalRotation_ = Owner().Rotation();
  SetActiveState(true);
  FillStepsOfNewNode(parentAssembly.TopNode());
  StartMonitoringSteps();
  GuideObjectEvents::InfoRequested(*this);
}

void AssemblyNodeGroup::Dissolve() {
  GuideObjectEvents::Deleting(*this);
  DeleteGhostsOnAllSteps();
  // The list is emptied before the nodes are told, so none of them is still listed when it loses
  // its group.
  for (const auto& node : std::exchange(nodesInGroup_, {})) node->SetGroup(nullptr);
  RemoveFromData();
  Owner().World().Destroy(&Owner());
}

void AssemblyNodeGroup::Delete() {
  parentAssembly_->Delete();
}

// Members ---------------------------------------------------------------------------------------------

void AssemblyNodeGroup::Join(GuideAssemblyNode& node) {
  // Only the first member finds coreParent_ empty; later ones leave the core as it is.
  if (!coreParent_) SetCore(node);
  nodesInGroup_.emplace_back(&node);
  node.SetGroup(this);
  MembersChanged();
}

void AssemblyNodeGroup::SetCore(GuideAssemblyNode& node) {
  coreNode_ = &node;
  coreParent_ = node.Parent();
  coreLocalPose_ = {node.CADPosition(), node.CADRotation()};
}

// A file doesn't tell which member was the first once it has left.
void AssemblyNodeGroup::MoveOriginTo(GuideAssemblyNode& newCore) {
  // Saves the open step against the old origin and clears the ghosts before the records are
  // converted. It can also move the group, so the poses below are read after it. LoadAStep at the
  // end rebuilds the step from the converted records.
  UnloadAStep(CurrentStep());
  const engine::Pose own{Owner().Position(), Owner().Rotation()};
  const engine::Quat back = glm::inverse(own.rotation);
  const engine::Pose core{newCore.Owner().Position(), newCore.Owner().Rotation()};
  std::vector<engine::Pose> places;
  for (const auto& node : nodesInGroup_) places.push_back({node->Owner().Position(), node->Owner().Rotation()});
  // Recorded moves refer to the old origin and would put the group in the wrong place after the
  // shift.
  UndoManager::Instance().ForgetMovesOf(Owner());
  // The new origin is given in the group's old frame. With the group unrotated at (1, 0, 0) and
  // the new core at (3, 0, 0), the offset is (2, 0, 0) and the rotation is the core's own.
  DataManager().MoveGroupOrigin(*this, {back * (core.position - own.position), back * core.rotation});
  SetCore(newCore);
  Owner().SetPose(core.position, core.rotation);
  // Moving the group carries its children along, so each member is put back at the world pose
  // noted before.
  for (size_t i = 0; i < places.size(); ++i) nodesInGroup_[i]->Owner().SetPose(places[i].position, places[i].rotation);
  LoadAStep(CurrentStep());
}

// From now on the group's records count. The node's own count again when it leaves.
void AssemblyNodeGroup::AddNodeToGroup(GuideAssemblyNode& nodeToAdd) {
  // Has to precede Join: it saves the node's own step before clearing its ghosts, so those records
  // are up to date when the node leaves again.
  nodeToAdd.PutGhostsAway();
  Join(nodeToAdd);
  nodeToAdd.SetActiveState(isCurrentlyActive_);
  nodeToAdd.UpdateToolActivators();
  DataManager().AddNodeToGroup(nodeToAdd, *this);
  ActiveOutlineEffects::Remove(nodeToAdd.CADNode(), false);
}

void AssemblyNodeGroup::RemoveNodeFromGroup(GuideAssemblyNode& nodeToRemove) {
  if (std::erase_if(nodesInGroup_, [&](const auto& node) { return node.Get() == &nodeToRemove; }) == 0) return;
  DataManager().RemoveNodeFromGroup(nodeToRemove, *this);
  nodeToRemove.SetGroup(nullptr);
  // MoveOriginTo reloads the step, and the ghosts with it. When another member leaves, the ghosts
  // are copies that still contain it, so they are rebuilt if at least two members remain.
  if (coreNode_.Get() == &nodeToRemove && !nodesInGroup_.empty())
    MoveOriginTo(*nodesInGroup_.front());
  else if (nodesInGroup_.size() >= 2 && HasGhost())
    RecreateGhosts();
  ActiveOutlineEffects::Remove(nodeToRemove.CADNode(), false);
  MembersChanged();
}

// Members often come by the hundred, so what depends on all of them is done once in a frame.
void AssemblyNodeGroup::MembersChanged() {
  isThumbnailStale_ = true;
  if (!boxFit_) boxFit_ = StartRoutine(FitBoxAtEndOfFrame());
}

engine::Routine AssemblyNodeGroup::FitBoxAtEndOfFrame() {
  co_await engine::EndOfFrame();
  // The last member may have left since the fit was asked for, and then there is nothing to
  // enclose.
  if (nodesInGroup_.empty()) co_return;
  compInstance_->SetBoundingBox(Bounds());
  GuideObjectEvents::Changed(*this);
}

std::shared_ptr<engine::Sprite> AssemblyNodeGroup::Thumbnail() {
  // The caller gets at once what there is, which is null before the first picture, and hears of a
  // newer one through Changed. The stale flag is cleared as the fetch starts, so a change during
  // the fetch leads to another one on a later call.
  if (!photo_ && std::exchange(isThumbnailStale_, false)) photo_ = StartRoutine(FetchThumbnail());
  return thumbnail_;
}

engine::Routine AssemblyNodeGroup::FetchThumbnail() {
  co_await engine::NextFrame();  // or Changed could be raised within Thumbnail
  if (!NodePhotographer::Instance) co_return;
  const auto picture = co_await NodePhotographer::Instance->GetThumbnail(&Owner(), true);
  if (!picture) co_return;
  thumbnail_ = engine::Sprite::Of(picture);
  GuideObjectEvents::Changed(*this);
}

MeshNodeViewModel* AssemblyNodeGroup::LabelledNode() const {
  if (coreNode_) return coreNode_->MeshNode();
  return nodesInGroup_.empty() ? nullptr : nodesInGroup_.front()->MeshNode();
}

// Its place -------------------------------------------------------------------------------------------

engine::Pose AssemblyNodeGroup::AssembledPose() const {
  // Worked out from the parent's present pose, so it follows an assembly that has been moved. With
  // an unscaled, unrotated parent at (5, 0, 0) and a local position of (0, 1, 0), the result is
  // (5, 1, 0).
  if (!coreParent_) return {Owner().Position(), Owner().Rotation()};
  return {coreParent_->ToWorld(coreLocalPose_.position), coreParent_->Rotation() * coreLocalPose_.rotation};
}

void AssemblyNodeGroup::SetLocalPositionAndRotation(Vec3 position, engine::Quat rotation) {
  Owner().SetLocalPose(position, rotation);
}

void AssemblyNodeGroup::MoveToOriginalPosition() {
  // Makes StandsWhereItWasLeft false, so that this place counts as chosen even if the group stood
  // there already.
  leftAt_.reset();
  const engine::Pose pose = AssembledPose();
  Owner().SetPose(pose.position, pose.rotation);
}

// With updateData false, as from LoadAStep, only the parent and the place change, while the
// records and ghosts are left alone.
void AssemblyNodeGroup::SetAssembledState(bool assembled, bool updateData) {
  const bool wasAssembled = std::exchange(isAssembled_, assembled);
  // A core node's parent that is a member itself can't become the group's parent.
  const bool hangsInTree = assembled && coreParent_ && !coreParent_->IsSelfOrBelow(&Owner());
  engine::SceneObject* parent = hangsInTree ? coreParent_.Get() : parentAssembly_->SceneryTransform();
  if (Owner().Parent() != parent) {
    UndoManager::Instance().ForgetMovesOf(Owner());
    Owner().SetParent(parent);
    for (const auto& node : nodesInGroup_) node->MarkAncestorsForNewThumbnails();
  }
  if (hangsInTree) Owner().SetLocalPose(coreLocalPose_.position, coreLocalPose_.rotation);
  if (!updateData) return;
  if (assembled) DeleteGhosts();
  DataManager().SetAssembledState(*this, CurrentStep(), assembled);
  // Only a change from assembled to loose brings ghosts back; a repeated call with false doesn't.
  if (wasAssembled && !assembled) BringGhostsBack();
  SetActiveState(isCurrentlyActive_);
}

// Steps -----------------------------------------------------------------------------------------------

void AssemblyNodeGroup::SetActiveState(bool active) {
  isCurrentlyActive_ = active;
  for (const auto& node : nodesInGroup_) node->SetActiveState(active);
}

void AssemblyNodeGroup::LoadAStep(Guid stepId) {
  // The assembled state is settled first, because only a loose group uses a stored pose and
  // ghosts. The active state comes before LoadGhosts, which may switch a hidden group on again.
  SetAssembledState(DataManager().GetAssembledState(*this, stepId), false);
  SetActiveState(DataManager().GetActiveState(*this, stepId));
  if (!isAssembled_) {
    LoadPoseIfStored(stepId);
    LoadGhosts(stepId);
  }
  FinishStepLoad(stepId);
}

// Without any part that the model still has, it keeps its records as they are.
void AssemblyNodeGroup::SaveData(Guid stepId) {
  if (coreNode_) SavePose(stepId);
}

void AssemblyNodeGroup::RecreateGhosts() {
  UnloadAStep(CurrentStep());
  LoadAStep(CurrentStep());
}

void AssemblyNodeGroup::SetSelectionRequirement(bool required, bool updateData) {
  // The base class is told not to store the requirement, as the group writes its whole step record
  // itself.
  GhostParent::SetSelectionRequirement(required, false);
  if (updateData) DataManager().SaveGuideObjectDataOnStep(*this, CurrentStep(), Owner().Position(), Owner().Angles());
}

}  // namespace brindlow
