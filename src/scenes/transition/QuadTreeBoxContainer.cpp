/*
 * Fits one box around a part's renderers and decides when it is drawn. The items report the cells
 * that they enter and leave, and the container counts its items in each, joining a cell with the
 * first and leaving it with the last. Cells and items then ask for checks, which weigh all the
 * counted cells together, so a single one that asks for meshes keeps the proxy hidden.
 */
#include "scenes/transition/QuadTreeBoxContainer.h"

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Template.h"
#include "model/MeshVisibility.h"
#include "scenes/transition/QuadTree.h"
#include "scenes/transition/QuadTreeItem.h"

using namespace engine;

namespace brindlow {

COMPONENT(QuadTreeBoxContainer, FIELD(proxy_))

namespace {

constexpr float kThinnestProxy = 0.001f;  // a scale of zero can't be inverted

}  // namespace

void QuadTreeBoxContainer::DetermineBoxSize(std::span<MeshRenderer* const> renderers, SceneObject& rootParent,
                                            Template& proxy) {
  // Measured along the part's own axes: a box along the world's could not keep its shape below a turned part.
  const Mat4 toLocal = Owner().WorldToLocal();
  Bounds bounds;
  for (MeshRenderer* renderer : renderers) {
    bounds.Grow(Transformed(renderer->LocalBounds(), toLocal * renderer->Owner().LocalToWorld()));
    renderer->Owner().GetOrAdd<QuadTreeItem>()->Initialise(rootParent, *this);
  }
  // Without bounds no proxy is made, so the other methods test for it; the items are bound to this
  // container all the same.
  if (bounds.IsEmpty()) return;
  // A second call fits the existing proxy anew.
  if (!proxy_) proxy_ = proxy.Make(&Owner())->Get<MeshRenderer>();
  proxy_->SetEnabled(false);
  proxy_->Owner().SetLocalPosition(bounds.Centre());
  proxy_->Owner().SetLocalScale(glm::max(bounds.Size(), kThinnestProxy));
}

void QuadTreeBoxContainer::OnDestroy() {
  if (proxy_) Owner().World().Destroy(&proxy_->Owner());
}

bool QuadTreeBoxContainer::IsProxyShown() const {
  return proxy_ && proxy_->IsEnabled();
}

void QuadTreeBoxContainer::HideProxy() {
  if (proxy_) proxy_->SetEnabled(false);
}

std::vector<QuadTreeBoxContainer::CellCount>::iterator QuadTreeBoxContainer::Find(const QuadTree& cell) {
  return std::ranges::find_if(cells_, [&](const CellCount& known) { return known.cell.Key() == cell.Key(); });
}

bool QuadTreeBoxContainer::AnyCell(bool (QuadTree::*asks)() const) const {
  return std::ranges::any_of(cells_, [&](const CellCount& known) { return known.cell && (*known.cell.*asks)(); });
}

void QuadTreeBoxContainer::FoundParent(QuadTree& cell) {
  // A part with three meshes in one cell counts 3 there but joins it once, and leaves when the
  // third has gone.
  if (const auto known = Find(cell); known != cells_.end()) {
    ++known->items;
  } else {
    cells_.push_back({&cell, 1});
    cell.AddQuadTreeBox(*this);
  }
}

void QuadTreeBoxContainer::LostParent(QuadTree& cell) {
  if (const auto known = Find(cell); known != cells_.end() && --known->items == 0) {
    // Erased first, so that a check started by RemoveQuadTreeBox no longer finds the cell.
    cells_.erase(known);
    cell.RemoveQuadTreeBox(*this);
  }
  if (cells_.empty()) DisableCheck();
}

void QuadTreeBoxContainer::EnableCheck() {
  // Destroyed cells must go, or the test for an empty list below would count them.
  std::erase_if(cells_, [](const CellCount& known) { return !known.cell; });
  if (!proxy_) return;
  const auto isHidden = [](const MeshVisibility* mesh) { return !MeshVisibility::IsDrawnNearby(mesh->Owner()); };
  // Whether a cell asks for boxes is not tested here: the callers see to that.
  proxy_->SetEnabled(!cells_.empty() && !AnyCell(&QuadTree::MeshRenderingActive) &&
                     !Owner().EachBelow<MeshVisibility>(Reach::ActiveOnly, isHidden));
}

void QuadTreeBoxContainer::DisableCheck() {
  // With two cells asking for boxes, the proxy stays when one stops, and goes when the second
  // does.
  if (IsProxyShown() && (AnyCell(&QuadTree::MeshRenderingActive) || !AnyCell(&QuadTree::BoxRenderingActive)))
    proxy_->SetEnabled(false);
}

void QuadTreeBoxContainer::ForceReset() {
  // Without cells no one asks for boxes, so the check hides a proxy that is shown.
  cells_.clear();
  DisableCheck();
}

}  // namespace brindlow
