/*
 * Carries out an author's commands on assembly parts by finding the guide object behind a CAD node
 * and passing the work on to it, to the guide data or to the group manager. The walking commands
 * each pick a neighbour of a node and hand it to one helper, which shows it on the info panel. No
 * state is kept here. The singletons used must exist before a command runs, as they are not
 * checked.
 */
#include "guides/author/commands/AssemblyMethods.h"

#include "engine/render/MeshRenderer.h"
#include "guides/author/groups/NodeGroupManager.h"
#include "guides/author/info/AuthorMenuInfoPanel.h"
#include "guides/model/GuideData.h"
#include "guides/model/GuideDataManager.h"
#include "guides/model/GuidesManager.h"
#include "guides/objects/AssemblyNodeGroup.h"
#include "guides/objects/GuideAssembly.h"
#include "guides/objects/GuideAssemblyNode.h"
#include "guides/objects/GuidesObject.h"
#include "layoutmodel/undo/MoveRecorder.h"
#include "model/tree/AssemblyDictionary.h"
#include "model/tree/CADAssembly.h"
#include "model/tree/CADNode.h"

namespace brindlow {

namespace {

// A null node leaves the panel as it is, which lets the walking commands pass on a neighbour
// without checking it. A node without a transform is ignored too.
void ShowInfo(const CADNode* node) {
  if (node && node->Transform())
    AuthorMenuInfoPanel::Instance->ShowInfoForNode(*AssemblyMethods::GuideAssemblyOf(*node), *node->Transform());
}

}  // namespace

// The object's own entry wins. Its parent is tried for an object with a mesh renderer, and one
// level up at most: a mesh object directly below a part gives that part, an object without a mesh
// gives none.
CADNode* AssemblyMethods::NodeAt(const engine::SceneObject& object) {
  CADNode* node = AssemblyDictionary::Instance->GetNode(object);
  if (node || !object.Parent() || !object.Get<engine::MeshRenderer>()) return node;
  return AssemblyDictionary::Instance->GetNode(*object.Parent());
}

// The cast is unchecked, so whatever an assembly holds here must be a GuideAssembly. Null stays
// null.
GuideAssembly* AssemblyMethods::GuideAssemblyOf(const CADNode& node) {
  return static_cast<GuideAssembly*>(node.Assembly().GuideAssembly());
}

// Gives null for an object that is neither a node, a group nor an assembly.
GuideAssembly* AssemblyMethods::GuideAssemblyOf(GuidesObject& object) {
  if (object.IsAssemblyNode()) return object.AsAssemblyNode()->ParentAssembly();
  if (object.IsGroup()) return object.AsGroup()->ParentAssembly();
  return object.IsAssembly() ? object.AsAssembly() : nullptr;
}

// Both the guide assembly and the detached node are dereferenced, so the node's model must belong
// to the guide.
GuideAssemblyNode& AssemblyMethods::DetachNode(CADNode& node) {
  return *GuideAssemblyOf(node)->DetachNode(node);
}

// The recorder is made before the part moves and committed after it, so that the move falls
// between the two.
void AssemblyMethods::RestoreToCADPosition(GuidesObject& object) {
  ComponentInstance* const moved[] = {object.CompInstance()};
  MoveRecorder recorder(moved);
  if (object.IsAssemblyNode()) object.AsAssemblyNode()->MoveToOriginalPosition();
  if (object.IsGroup()) object.AsGroup()->MoveToOriginalPosition();
  recorder.Commit();
}

// The removal runs as a routine of the manager, so the group may still have members when this
// returns.
void AssemblyMethods::DeleteGroup(AssemblyNodeGroup& group) {
  NodeGroupManager& groups = *NodeGroupManager::Instance;
  groups.StartRoutine(groups.RemoveAllMembers(&group));
}

// Walking the tree ------------------------------------------------------------------------------------

const CADNode* AssemblyMethods::NodeToWalkFrom(GuidesObject& object, const CADNode* node) {
  // Any other object gets its node back unchanged, null included. A group without a core node
  // gives null, and there is then nothing to walk from.
  if (!object.IsGroup()) return node;
  const GuideAssemblyNode* core = object.AsGroup()->CoreNode();
  return core ? core->CADNode() : nullptr;
}

void AssemblyMethods::GoToTop(const CADNode& node) {
  ShowInfo(node.Assembly().TopNode());
}

void AssemblyMethods::WalkUpTree(const CADNode& node) {
  ShowInfo(node.Parent());
}

// Goes to the first child; the others are reached from there with NextSibling. The check keeps
// front() off an empty list.
void AssemblyMethods::WalkDownTree(const CADNode& node) {
  if (!node.Children().empty()) ShowInfo(node.Children().front());
}

void AssemblyMethods::NextSibling(const CADNode& node) {
  ShowInfo(node.NextSibling());
}

void AssemblyMethods::PreviousSibling(const CADNode& node) {
  ShowInfo(node.PreviousSibling());
}

// The assembled state ---------------------------------------------------------------------------------

void AssemblyMethods::ToggleAssembledState(AssemblyNodeGroup& group, bool isAssembled) {
  group.SetAssembledState(isAssembled, true);
}

void AssemblyMethods::ToggleAssembledState(GuideAssemblyNode& node, bool isAssembled) {
  node.SetAssembledState(isAssembled, true);
}

// Copies the state that the group has at the time of the call, so a toggle has to come first to be
// included.
void AssemblyMethods::CopyAssembledStateToFutureSteps(const AssemblyNodeGroup& group) {
  GuideData().CopyAssembledStateToFutureSteps(group, group.IsAssembled());
}

void AssemblyMethods::CopyAssembledStateToFutureSteps(const GuideAssemblyNode& node) {
  GuideData().CopyAssembledStateToFutureSteps(node, node.IsAssembled());
}

void AssemblyMethods::CopyAssembledStateToPrevousSteps(const AssemblyNodeGroup& group) {
  GuideData().CopyAssembledStateToPreviousSteps(group, group.IsAssembled());
}

void AssemblyMethods::CopyAssembledStateToPrevousSteps(const GuideAssemblyNode& node) {
  GuideData().CopyAssembledStateToPreviousSteps(node, node.IsAssembled());
}

}  // namespace brindlow
