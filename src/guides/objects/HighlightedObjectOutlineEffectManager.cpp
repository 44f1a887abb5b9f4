/*
 * Tracks which outlines hovering has put on, so that they can be taken off again while excluded
 * and manual ones stay as they are. A hover is first resolved to the objects that carry the
 * outline; then the previous hover's outlines go, except where a carrier stays the same, and the
 * new carriers turn white. The lists are shared by all callers, and exclusion is checked per
 * carrier, so excluding a group also covers its parts when they are hovered singly.
 */
#include "guides/objects/HighlightedObjectOutlineEffectManager.h"

#include "guides/model/GuidesManager.h"
#include "guides/objects/AssemblyNodeGroup.h"
#include "guides/objects/GuideAssembly.h"
#include "guides/objects/GuideAssemblyNode.h"
#include "guides/objects/GuideObjectEvents.h"
#include "model/outline/ActiveOutlineEffects.h"
#include "model/tree/CADNode.h"

namespace brindlow {
namespace {

using Outlinables = std::vector<engine::Ref<IOutlinable>>;

engine::Ref<IOutlinable> currentlyHovered;
Outlinables hoverHighlights, excluded;

bool Contains(const Outlinables& list, const IOutlinable* outlinable) {
  return std::ranges::any_of(list, [&](const auto& listed) { return listed.Get() == outlinable; });
}

// The list is emptied even of kept carriers, whose outline stays on without a flicker;
// SetCurrentlyHoveredObject lists them again. Excluded ones leave the list with their outline in
// place.
void RemoveHighlightsExcept(const std::vector<IOutlinable*>& kept) {
  for (const auto& outlined : std::exchange(hoverHighlights, {}))
    if (outlined && !Contains(excluded, outlined) && std::ranges::find(kept, outlined.Get()) == kept.end())
      ActiveOutlineEffects::Remove(outlined, false);
}

}  // namespace

std::vector<IOutlinable*> HighlightedObjectOutlineEffectManager::OutlineCarriers(IOutlinable* outlinable) {
  std::vector<IOutlinable*> carriers;
  if (const auto* group = dynamic_cast<AssemblyNodeGroup*>(outlinable))
    for (const auto& node : group->NodesInGroup()) carriers.push_back(node->CADNode());
  else if (const auto* node = dynamic_cast<GuideAssemblyNode*>(outlinable))
    carriers.push_back(node->CADNode());
  else if (outlinable)
    carriers.push_back(outlinable);
  return carriers;
}

void HighlightedObjectOutlineEffectManager::AddToExclusionList(IOutlinable* outlinable) {
  // Entries are unique, so one removal undoes any number of additions.
  for (IOutlinable* carrier : OutlineCarriers(outlinable))
    if (!Contains(excluded, carrier)) excluded.emplace_back(carrier);
}

void HighlightedObjectOutlineEffectManager::RemoveFromExclusionList(IOutlinable* outlinable) {
  for (IOutlinable* carrier : OutlineCarriers(outlinable))
    std::erase_if(excluded, [&](const auto& listed) { return !listed || listed.Get() == carrier; });
}

void HighlightedObjectOutlineEffectManager::SetCurrentlyHoveredObject(const engine::SceneObject* transform,
                                                                      IOutlinable* hovered) {
  if (!GuidesManager::Instance || !GuidesManager::Instance->IsAuthorMode()) return;
  const std::vector<IOutlinable*> carriers = OutlineCarriers(hovered);
  RemoveHighlightsExcept(carriers);
  // Set even when nothing gets outlined, because HighlightHoveredObject asks for info only while
  // this is set. With neither argument it becomes null.
  currentlyHovered = hovered || !transform ? hovered : transform->GetInParents<GuideAssembly>();
  for (IOutlinable* carrier : carriers) {
    if (Contains(excluded, carrier) || ActiveOutlineEffects::IsManual(carrier)) continue;
    // An outline kept from the previous hover is reused, not added twice. If Add refuses, the
    // carrier is not listed and so not removed later.
    if (!ActiveOutlineEffects::Contains(carrier) && !ActiveOutlineEffects::Add(carrier, false)) continue;
    hoverHighlights.emplace_back(carrier);
    ActiveOutlineEffects::UpdateVisuals(carrier, {1, 1, 1, 1}, 1, OutlineMode::OutlineVisible);
  }
}

void HighlightedObjectOutlineEffectManager::ClearCurrentlyHoveredObject() {
  RemoveHighlightsExcept({});
  currentlyHovered = nullptr;
}

void HighlightedObjectOutlineEffectManager::HighlightHoveredObject(GuidesObject* object,
                                                                   engine::SceneObject* hoveredTransform) {
  if (!currentlyHovered || !object) return;
  if (!hoveredTransform)
    GuideObjectEvents::InfoRequested(*object);
  else if (GuideAssembly* assembly = object->AsAssembly())
    GuideObjectEvents::NodeInfoRequested(*assembly, *hoveredTransform);
}

}  // namespace brindlow
