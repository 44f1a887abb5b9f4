/*
 * Holds the nodes picked for a group, and keeps their outlines and the rows of the groups panel in
 * step with that list. Pick() and Drop() change the list and the outlines together. The methods
 * around them add the checks and sounds, and tell the view for a new or an existing group.
 */
#include "guides/author/groups/GroupMultiSelectHandler.h"

#include <algorithm>

#include "engine/math/Types.h"
#include "engine/render/Camera.h"
#include "guides/author/groups/GroupsPanel.h"
#include "guides/author/groups/NodeGroupManager.h"
#include "guides/objects/AssemblyNodeGroup.h"
#include "guides/objects/GuideAssembly.h"
#include "guides/objects/GuideAssemblyNode.h"
#include "guides/objects/HighlightedObjectOutlineEffectManager.h"
#include "model/outline/ActiveOutlineEffects.h"
#include "model/outline/OutlineExt.h"
#include "model/tree/CADAssembly.h"
#include "model/tree/CADNode.h"
#include "ui/feedback/AudioFeedbackManager.h"

using namespace engine;

namespace brindlow {

namespace {

constexpr Color kPickedColour{1, 0.92156863f, 0.015686275f, 1};
constexpr float kPickedWidth = 2;

void RemoveHighlight(CADNode& node) {
  HighlightedObjectOutlineEffectManager::RemoveFromExclusionList(&node);
  ActiveOutlineEffects::Remove(&node, false);
}

GroupsPanel& Panel() {
  return *NodeGroupManager::Instance->GroupsPanel();
}

}  // namespace

GroupMultiSelectHandler::GroupMultiSelectHandler(GuideAssembly& assembly) : assembly_(&assembly), isNewGroup_(true) {}

GroupMultiSelectHandler::GroupMultiSelectHandler(AssemblyNodeGroup& group)
    : assembly_(group.ParentAssembly()), name_(group.Name()), isNewGroup_(false) {
  // Members go straight to Pick(): AddNode() would refuse them as nodes already in a group, and
  // the edit view has rows for them.
  for (const auto& member : group.NodesInGroup()) Pick(*member->CADNode());
}

void GroupMultiSelectHandler::AddNode(CADNode& node, bool isCoreNode) {
  const Vec3 head = Camera::Main()->Owner().Position();
  const bool isPicked = std::ranges::count(selectedNodes_, &node, &Ref<CADNode>::Get) > 0;
  // A missing assembly is refused too, and is tested first because the next test reads it.
  if (!assembly_ || &node.Assembly() != assembly_->CADAssembly() || !node.Parent() || isPicked ||
      NodeGroupManager::NodeAlreadyInGroup(node))
    return AudioFeedbackManager::Instance()->Fail(head);
  AudioFeedbackManager::Instance()->Tap(head);
  // The node is picked before the panel hears of it, because the create button depends on the
  // number of picks: the second one makes 2, which is enough.
  Pick(node);
  if (isNewGroup_)
    Panel().AddNodeToMultiSelectPanel(node, isCoreNode);
  else
    Panel().AddNodeToEditGroupMultiSelectPanel(node);
}

void GroupMultiSelectHandler::RemoveNodeFromGroupCreationPanel(CADNode& node) {
  if (Drop(node)) Panel().RemoveNodeFromMultiSelectPanel(node);
}

void GroupMultiSelectHandler::RemoveNodeFromEditGroupPanel(CADNode& node) {
  if (Drop(node)) Panel().RemoveNodeFromEditGroupMultiSelect(node);
}

// The list itself stays, so SelectedNodes() can still be read afterwards. An entry may be null by
// now, and is skipped.
void GroupMultiSelectHandler::RemoveHighlights() const {
  for (CADNode* node : selectedNodes_)
    if (node) RemoveHighlight(*node);
}

// Sets two marks, the outline and the exclusion, which RemoveHighlight() takes back. A mark added
// here needs its counterpart there.
void GroupMultiSelectHandler::Pick(CADNode& node) {
  selectedNodes_.emplace_back(&node);
  ActiveOutlineEffects::Add(&node, false);
  ActiveOutlineEffects::UpdateVisuals(&node, kPickedColour, kPickedWidth, OutlineMode::OutlineAll);
  HighlightedObjectOutlineEffectManager::AddToExclusionList(&node);
}

bool GroupMultiSelectHandler::Drop(CADNode& node) {
  if (std::erase_if(selectedNodes_, [&](const auto& picked) { return picked.Get() == &node; }) == 0) return false;
  RemoveHighlight(node);
  return true;
}

}  // namespace brindlow
