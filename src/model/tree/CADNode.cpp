/*
 * Answers questions about a node's place in the tree and keeps its outline, visibility state and
 * picture. Positions come from the parent pointers and child indices that the assembly sets while
 * building. Outline changes are passed on to ActiveOutlineEffects, while visibility is worked out
 * from the children and carried up to the top. The outline and the picture are made when first
 * asked for.
 */
#include "model/tree/CADNode.h"
#include "model/tree/AssemblyDictionary.h"

#include "engine/core/Log.h"
#include "model/NodePhotographer.h"
#include "model/outline/ActiveOutlineEffects.h"
#include "model/tree/CADAssembly.h"
#include "model/tree/MeshNodeViewModel.h"
#include "shell/ApplicationManager.h"

namespace brindlow {

using engine::Log;

CADNode::CADNode(std::string cadName, std::string displayName, CADNode* parent, int index, CADAssembly& assembly,
                 NodeType type)
    : assembly_(assembly),
      cadName_(std::move(cadName)),
      displayName_(std::move(displayName)),
      parent_(parent),
      index_(index),
      type_(type) {}

std::vector<int> CADNode::NodeRef() const {
  std::vector<int> reference;
  // Collected from the bottom up, then turned round: the second child of the top's third child
  // gives 1, 2, 0 and so {0, 2, 1}.
  for (const CADNode* node = this; node; node = node->parent_) reference.push_back(node->index_);
  std::reverse(reference.begin(), reference.end());
  return reference;
}

std::string CADNode::NodeRefString() const {
  return CADAssembly::GetStringFromNodeRef(NodeRef());
}

std::vector<CADNode*> CADNode::Ancestors() const {
  std::vector<CADNode*> ancestors;
  for (CADNode* node = parent_; node; node = node->parent_) ancestors.push_back(node);
  return ancestors;
}

bool CADNode::IsAncestorOf(const CADNode& node) const {
  const CADNode* above = node.parent_;
  while (above && above != this) above = above->parent_;
  return above != nullptr;
}

bool CADNode::IsDescendantOf(const CADNode& node) const {
  return &node == assembly_.TopNode() || node.IsAncestorOf(*this);
}

void CADNode::LinkSiblings(const std::vector<CADNode*>& siblings) {
  for (size_t i = 0; i < siblings.size(); ++i) {
    // The remainder closes the ring: with three siblings the last, at 2, gets (2 + 1) % 3 = 0 as
    // its next. One sibling alone becomes its own neighbour.
    siblings[i]->nextSibling_ = siblings[(i + 1) % siblings.size()];
    siblings[i]->nextSibling_->previousSibling_ = siblings[i];
  }
}

void CADNode::SetNodeVM(MeshNodeViewModel& meshNode) {
  if (type_ == NodeType::Leaf) Log::Warning("Use SetTransform rather than SetNodeVM here.");
  meshNode_ = &meshNode;
  transform_ = &meshNode.Owner();
  meshNode.SetAssemblyNode(this);
}

void CADNode::SetTransform(engine::SceneObject* transform) {
  if (type_ == NodeType::Part) Log::Warning("Use SetNodeVM rather than SetTransform here.");
  // meshNode_ stays empty, and by that StateOfChildren tells a mesh from a bound part.
  transform_ = transform;
}

// Outline ---------------------------------------------------------------------------------------

OutlineExt* CADNode::Outline() {
  // Without a scene object nothing is kept, so a later call tries again once the node is bound.
  if (!outline_ && transform_) outline_ = OutlineExt::AddSwitchedOff(*transform_);
  return outline_;
}

bool CADNode::IsHighlighted() const {
  return ActiveOutlineEffects::Contains(this);
}

void CADNode::SetOutlineEffectActive(bool active) {
  ActiveOutlineEffects::SetOutlineEffectActive(this, active, true);
  OnOutlineStateChanged();
}

void CADNode::SetOutlineEffectColor(const engine::Color& colour, bool updateOutline) {
  outlineEffectColor_ = colour;
  if (updateOutline) ActiveOutlineEffects::UpdateColor(this, colour);
  OnOutlineStateChanged();
}

engine::Color CADNode::GetOutlineEffectColor(bool setIfMissing) {
  const engine::Color colour = outlineEffectColor_.value_or(ApplicationManager::Instance().DefaultHighlightColor());
  // Fixes the default on this node, so a later change of the user's default no longer reaches it.
  if (setIfMissing) outlineEffectColor_ = colour;
  return colour;
}

void CADNode::SetOutlineEffectVisuals(float width, const engine::Color& colour, OutlineMode mode) {
  ActiveOutlineEffects::UpdateVisuals(this, colour, width, mode);
}

void CADNode::SetOutlineEffectMode(OutlineMode mode) {
  ActiveOutlineEffects::UpdateMode(this, mode);
}

void CADNode::OnAssemblyDeleted() {
  ActiveOutlineEffects::Remove(this, false);
}

// Visibility ------------------------------------------------------------------------------------

void CADNode::ShowState(VisStates state) {
  visibilityState_ = state;
  if (panelNode_) panelNode_->SetToggleVisuals(static_cast<int>(state));
}

// The node's own state is set before the parent is told, as the parent reads it to work out its
// own.
void CADNode::SetComponentHideState(bool isHidden, bool updateParents) {
  isHidden_ = isHidden;
  ShowState(isHidden ? VisStates::Hidden : VisStates::Visible);
  if (updateParents && parent_) parent_->ChildsVisibilityStateChanged();
}

CADNode::VisStates CADNode::StateOfChildren() const {
  // The node's own meshes count as one child. With them shown and one of two parts hidden, 2 of 3
  // are visible, which gives SomeChildrenVisible.
  int count = hasOwnMeshes_, visible = hasOwnMeshes_ && !isHidden_;
  for (const CADNode* child : children_) {
    if (child->children_.empty() && !child->meshNode_) continue;  // a mesh, which can't be hidden on its own
    if (child->visibilityState_ == VisStates::SomeChildrenVisible) return VisStates::SomeChildrenVisible;
    ++count;
    visible += child->visibilityState_ == VisStates::Visible;
  }
  // Also true for 0 of 0, so a node with nothing to count is Visible.
  if (visible == count) return VisStates::Visible;
  return visible > 0 ? VisStates::SomeChildrenVisible : VisStates::Hidden;
}

void CADNode::ChildsVisibilityStateChanged() {
  for (CADNode* node = this; node; node = node->parent_) {
    // Taken before ShowState overwrites it: only a change to Visible is reported, not one from
    // Hidden to SomeChildrenVisible.
    const VisStates before = node->visibilityState_;
    node->ShowState(node->StateOfChildren());
    const bool hasAppeared = before != VisStates::Visible && node->visibilityState_ == VisStates::Visible;
    if (hasAppeared && node->transform_) AssemblyDictionary::NodeShown(node->transform_);
  }
}

// Picture ---------------------------------------------------------------------------------------

engine::Task<std::shared_ptr<engine::Texture>> CADNode::GetThumbnail() {
  if (regenerateThumbnail_ && transform_ && NodePhotographer::Instance) {
    thumbnail_ = co_await NodePhotographer::Instance->GetThumbnail(transform_, false);
    // A failed picture leaves the flag set, so the next call tries again.
    regenerateThumbnail_ = !thumbnail_;
  }
  if (guidesNodeComponent_) guidesNodeComponent_->SetThumbnail(thumbnail_);
  co_return thumbnail_;
}

void CADNode::MarkForThumbnailRegeneration() {
  // The picture itself waits for the next GetThumbnail, while an existing outline is updated at
  // once.
  regenerateThumbnail_ = true;
  if (outline_) outline_->UpdateRenderers();
}

}  // namespace brindlow
