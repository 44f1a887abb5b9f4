/*
 * Shows or hides one renderer by the wishes of the cells it lies in. The item lists its cells and
 * passes each change on to its container, so both judge by the same contacts. Show and Hide keep
 * the shared set of far items in step with the renderer. A carried part leaves its cells and can't
 * be hidden here until the last carrier lets go.
 */
#include "scenes/transition/QuadTreeItem.h"

#include "engine/data/Fields.h"
#include "engine/physics/Collider.h"
#include "scenes/transition/QuadTree.h"
#include "scenes/transition/QuadTreeBoxContainer.h"
#include "scenes/transition/RefSet.h"

using namespace engine;

namespace brindlow {

COMPONENT(QuadTreeItem, FIELD(rootParent_), FIELD(container_))

namespace {

RefSet<QuadTreeItem>& FarItems() {
  static RefSet<QuadTreeItem> items;
  return items;
}

}  // namespace

// `visit` must not show or hide an item, as that changes the set during the walk.
void QuadTreeItem::EachFarItem(const std::function<void(QuadTreeItem&)>& visit) {
  FarItems().ForEach(visit);
}

void QuadTreeItem::Initialise(SceneObject& rootParent, QuadTreeBoxContainer& container) {
  rootParent_ = &rootParent;
  container_ = &container;
}

bool QuadTreeItem::AnyCell(bool (QuadTree::*asks)() const) const {
  return std::ranges::any_of(cells_, [&](const QuadTree* cell) { return cell && (cell->*asks)(); });
}

void QuadTreeItem::Show() {
  if (!RendererDisabled()) return;
  MeshVisibility::Show(Owner(), MeshVisibility::Room);
  FarItems().Remove(*this);
}

void QuadTreeItem::Hide() {
  if (RendererDisabled() || IsCarried()) return;
  MeshVisibility::Hide(Owner(), MeshVisibility::Room);
  FarItems().Add(*this);
}

void QuadTreeItem::DisableCheck() {
  // No cell could ask for such a part, so it is shown.
  if (cells_.empty()) return Show();
  if (!AnyCell(&QuadTree::MeshRenderingActive)) Hide();
}

void QuadTreeItem::DisableBoxBoundsCheck() {
  if (!container_) return;
  // Within cells, the proxy needs one that asks for boxes and none that asks for meshes. The
  // container may still refuse, as it also weighs the cells of its other items.
  const bool wantsProxy = cells_.empty()
                              ? !RendererDisabled() && MeshVisibility::IsDrawnNearby(Owner())
                              : !AnyCell(&QuadTree::MeshRenderingActive) && AnyCell(&QuadTree::BoxRenderingActive);
  if (wantsProxy)
    container_->EnableCheck();
  else
    container_->DisableCheck();
}

void QuadTreeItem::AddParent(QuadTree& cell) {
  // Listed once, so that the container counts this item once for each cell.
  if (std::ranges::find(cells_, cell.Key(), &Ref<QuadTree>::Key) != cells_.end()) return;
  cells_.emplace_back(&cell);
  if (container_) container_->FoundParent(cell);
}

void QuadTreeItem::ForgetParent(QuadTree& cell) {
  const bool wasIn = std::erase_if(cells_, [&](const Ref<QuadTree>& known) { return known.Key() == cell.Key(); }) > 0;
  if (wasIn && container_) container_->LostParent(cell);
  if (cells_.empty()) Show();
}

void QuadTreeItem::ForceReset() {
  // The list is emptied before the loop, so that calls made from it find the item without cells.
  for (QuadTree* cell : std::exchange(cells_, {})) {
    if (!cell) continue;
    cell->ForgetChild(*this);
    if (container_) container_->LostParent(*cell);
  }
  Show();
}

void QuadTreeItem::BeginCarry() {
  // Counted before the reset, so that Hide already refuses.
  ++carriers_;
  ForceReset();
}

// A collider reports only the contacts that begin, so it is switched off and on to report all that it has.
void QuadTreeItem::EndCarry() {
  // With two hands the count goes from 2 to 1 and the part stays carried; the second call reaches
  // 0 and goes on.
  if (--carriers_ > 0) return;
  auto* collider = Owner().Get<engine::Collider>();
  if (!collider || !collider->IsEnabled()) return;
  collider->SetEnabled(false);
  collider->SetEnabled(true);
}

// The copy of a part lies in no cell yet, whatever the original showed.
void QuadTreeItem::OnWake() {
  if (container_) container_->DisableCheck();
}

}  // namespace brindlow
