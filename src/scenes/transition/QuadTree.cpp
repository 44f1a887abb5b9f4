/*
 * Switches a grid cell between meshes, box proxies and nothing as trigger contacts come and go. A
 * contact with a part changes the cell's sets, while one with a user sphere goes through
 * SphereChanged to DetermineRenderMode. The Begin and End methods of each mode set a flag and then
 * let the members check themselves. The members read that flag back, along with those of their
 * other cells, since a part can lie in several. InitializeQuadTreeNew has to run before Begin,
 * which lets the contacts start.
 */
#include "scenes/transition/QuadTree.h"

#include "engine/data/Fields.h"
#include "scenes/transition/QuadTreeBoxContainer.h"
#include "scenes/transition/QuadTreeItem.h"
#include "scenes/transition/TransitionLayers.h"

using namespace engine;

namespace brindlow {

COMPONENT(QuadTree)

void QuadTree::InitializeQuadTreeNew(Vec3 corner, Vec3 size, SceneObject* rootParent) {
  // Only x and z move from the corner to the middle: a corner of (-4, 0, -4) and a size of (2, 10,
  // 2) give (-3, 0, -3). The cell thus reaches equally far above and below the holder.
  Owner().SetLocalPosition(corner + Vec3(size.x, 0, size.z) / 2.0f);
  auto* collider = Owner().Get<BoxCollider>();
  collider->SetEnabled(false);
  // The collider's size is scaled with its object, so a width of 2 below a scale of 0.5 is set as
  // 4.
  collider->SetSize(size / Owner().WorldScale());
  rootParent_ = rootParent;
}

void QuadTree::Begin() {
  begun_ = true;
  Owner().Get<BoxCollider>()->SetEnabled(wantsCollider_);
}

// What the cell holds ---------------------------------------------------------------------------

QuadTreeItem* QuadTree::OwnItemOf(const Collider& collider) const {
  auto* item = collider.Owner().Layer() == kCadModelLayer ? collider.Owner().Get<QuadTreeItem>() : nullptr;
  return item && item->RootParent() == rootParent_ && !item->IsCarried() ? item : nullptr;
}

void QuadTree::OnTriggerEnter(Collider& other) {
  QuadTreeItem* item = OwnItemOf(other);
  if (!item) return SphereChanged(other, true);
  // The item has to know the cell before DisableCheck runs, which would show a part without cells.
  item->AddParent(*this);
  quadTreeContents_.Add(*item);
  if (meshRenderActive_)
    item->EnableCheck();
  else
    item->DisableCheck();
  item->DisableBoxBoundsCheck();
}

void QuadTree::OnTriggerExit(Collider& other) {
  // Whatever its layer is now: tools put a part on another layer while they move it.
  auto* item = other.Owner().Get<QuadTreeItem>();
  if (!item) return SphereChanged(other, false);
  if (item->RootParent() != rootParent_) return;
  // Forgotten first, so that the checks below weigh only the cells that remain.
  item->ForgetParent(*this);
  quadTreeContents_.Remove(*item);
  item->DisableCheck();
  item->DisableBoxBoundsCheck();
}

void QuadTree::AddQuadTreeBox(QuadTreeBoxContainer& container) {
  quadTreeBoxContainers_.Add(container);
  // A box that joins late has missed the round in BeginRenderBoxRenderers, so it is checked here.
  if (boxIndicatorsActive_) container.EnableCheck();
}

void QuadTree::RemoveQuadTreeBox(QuadTreeBoxContainer& container) {
  quadTreeBoxContainers_.Remove(container);
  if (!boxIndicatorsActive_) container.DisableCheck();
}

void QuadTree::ForgetChild(QuadTreeItem& item) {
  quadTreeContents_.Remove(item);
}

void QuadTree::ForceReset() {
  // Empties this cell's side only: the items and containers keep the cell in their own lists.
  quadTreeContents_.Clear();
  quadTreeBoxContainers_.Clear();
}

void QuadTree::SetColliderState(bool isEnabled, bool forceReset) {
  // Before Begin the wish is merely kept, and Begin applies it.
  wantsCollider_ = isEnabled;
  Owner().Get<BoxCollider>()->SetEnabled(isEnabled && begun_);
  if (!isEnabled) ClearFlags();
  if (forceReset) ForceReset();
}

void QuadTree::ClearFlags() {
  meshRenderActive_ = boxIndicatorsActive_ = userSurroundsInner_ = userSurroundsOuter_ = false;
}

void QuadTree::OnDisable() {
  EndRenderBoxRenderers();
  // ForgetParent leaves quadTreeContents_ as it is, which ForEach needs during its walk; the set
  // is emptied afterwards.
  quadTreeContents_.ForEach([this](QuadTreeItem& item) {
    item.ForgetParent(*this);
    item.DisableCheck();
  });
  quadTreeContents_.Clear();
  ClearFlags();
}

// What the cell asks for ------------------------------------------------------------------------

void QuadTree::SphereChanged(const Collider& sphere, bool isTouching) {
  const int layer = sphere.Owner().Layer();
  // Each sphere changes its own flag and passes on the other's as it stands.
  if (layer == kInnerSphereLayer) DetermineRenderMode(isTouching, userSurroundsOuter_);
  if (layer == kOuterSphereLayer) DetermineRenderMode(userSurroundsInner_, isTouching);
}

// Compares the new state with the stored one and runs at most one branch, with the inner sphere
// going first. If the outer sphere arrives while the inner one already touches, no branch runs and
// only the flag is kept.
void QuadTree::DetermineRenderMode(bool isInInner, bool isInOuter) {
  if (isInInner && !userSurroundsInner_) {
    BeginRenderQuadTree();
    EndRenderBoxRenderers();  // also hides those that a neighbouring cell has asked for
  } else if (!isInInner && userSurroundsInner_) {
    // Meshes end before boxes begin, because a container refuses its proxy while a cell still asks
    // for meshes.
    EndRenderQuadTree();
    if (userSurroundsOuter_) BeginRenderBoxRenderers();
  } else if (!isInOuter && userSurroundsOuter_) {
    EndRenderBoxRenderers();
  } else if (isInOuter && !userSurroundsOuter_ && !isInInner) {
    BeginRenderBoxRenderers();
  }
  userSurroundsInner_ = isInInner;
  userSurroundsOuter_ = isInOuter;
}

// Repeats the requests for the stored flags, where DetermineRenderMode would see no change and do
// nothing.
void QuadTree::ReestablishRenderingMode() {
  if (userSurroundsInner_) {
    BeginRenderQuadTree();
    if (userSurroundsOuter_) EndRenderBoxRenderers();
  } else if (userSurroundsOuter_) {
    BeginRenderBoxRenderers();
  } else {
    EndRenderQuadTree();
  }
}

void QuadTree::BeginRenderQuadTree() {
  meshRenderActive_ = true;
  quadTreeContents_.ForEach(std::mem_fn(&QuadTreeItem::EnableCheck));
}

void QuadTree::EndRenderQuadTree() {
  // Cleared before the round, since each item asks its cells; one that another cell still wants
  // stays shown.
  meshRenderActive_ = false;
  quadTreeContents_.ForEach(std::mem_fn(&QuadTreeItem::DisableCheck));
}

void QuadTree::BeginRenderBoxRenderers() {
  boxIndicatorsActive_ = true;
  quadTreeBoxContainers_.ForEach(std::mem_fn(&QuadTreeBoxContainer::EnableCheck));
}

void QuadTree::EndRenderBoxRenderers() {
  boxIndicatorsActive_ = false;
  quadTreeBoxContainers_.ForEach(std::mem_fn(&QuadTreeBoxContainer::DisableCheck));
}

}  // namespace brindlow
