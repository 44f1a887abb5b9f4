/*
 * Switches branches of a scene on or off, moves them between layers and measures what they draw,
 * largely by walking from an object to its children or parents. Two readings of activity are used:
 * the child count looks at an object's own switch, while the walks that skip inactive branches ask
 * for its state in the whole hierarchy.
 */
#include "shell/SceneObjectExtensions.h"

#include "engine/core/World.h"
#include "engine/render/Renderable.h"
#include "engine/ui/Layout.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/ScrollView.h"

namespace brindlow {

using engine::Bounds;
using engine::Renderable;
using engine::SceneObject;

void SceneObjectExtensions::EnsureActive(SceneObject* object) {
  while (object && !object->IsActiveInHierarchy()) {
    object->SetActive(true);
    object = object->Parent();
  }
}

void SceneObjectExtensions::DeactivateParentHierarchy(SceneObject* object) {
  object->SetActive(false);
  // The object is already off here, so its parent no longer counts it; otherwise the loop would
  // end at once.
  for (SceneObject* parent = object->Parent(); parent && TransformExtensions::GetActiveChildCount(parent) == 0;
       parent = parent->Parent())
    parent->SetActive(false);
}

void SceneObjectExtensions::SetLayerRecursively(SceneObject* object, int layer,
                                                std::span<SceneObject* const> toExclude) {
  if (!object->IsActiveInHierarchy()) return;
  // A listed object keeps its layer, but its children are still visited and changed unless they
  // are listed too.
  if (std::find(toExclude.begin(), toExclude.end(), object) == toExclude.end()) object->SetLayer(layer);
  for (SceneObject* child : object->Children()) SetLayerRecursively(child, layer, toExclude);
}

SceneObject* TransformExtensions::FindTransformInDescendents(const SceneObject* transform, std::string_view name) {
  if (!transform->IsActiveInHierarchy()) return nullptr;
  for (SceneObject* child : transform->Children()) {
    // The name is compared before the child's activity is tested, so a switched-off child can
    // itself be returned, though nothing below it.
    if (child->Name() == name) return child;
    if (SceneObject* found = FindTransformInDescendents(child, name)) return found;
  }
  return nullptr;
}

Bounds TransformExtensions::RendererBounds(const SceneObject* transform) {
  Bounds bounds;
  for (Renderable* renderer : SceneObjectExtensions::GetComponentsInChildrenOnLayer<Renderable>(transform, "CADModel"))
    bounds.Grow(renderer->WorldBounds());
  return bounds.IsEmpty() ? Bounds{engine::Vec3(0), engine::Vec3(0)} : bounds;
}

void TransformExtensions::RemoveContents(SceneObject* container) {
  // SetParent takes a child out of the list being walked, so both loops run on a copy.
  const std::vector<SceneObject*> children(container->Children().begin(), container->Children().end());
  for (SceneObject* child : children) {
    child->SetActive(false);
    child->SetParent(nullptr);
  }
  for (auto child = children.rbegin(); child != children.rend(); ++child) container->World().Destroy(*child);
}

void TransformExtensions::DeactivateChildren(SceneObject* parent) {
  for (SceneObject* child : parent->Children()) child->SetActive(false);
}

int TransformExtensions::GetActiveChildCount(const SceneObject* transform) {
  const auto children = transform->Children();
  return static_cast<int>(
      std::count_if(children.begin(), children.end(), [](auto* child) { return child->IsActive(); }));
}

void ScrollRectExtensions::BringChildIntoView(engine::ScrollView& instance, const engine::RectTransform& child) {
  if (!instance.Window() || !instance.Content()) return;
  engine::Layout::Finish();
  const engine::Rect window = instance.Window()->LocalRect();
  const float hidden = instance.Content()->Size().y - window.Height();
  // Content no taller than the window has nothing to scroll, and leaving here also keeps the
  // divisor below above zero.
  if (hidden <= 0) return;
  const float top = instance.Window()->Owner().ToLocal(child.WorldCorners()[1]).y;
  // Lower positions show content further down. With content 300 high in a window of 100, hidden is
  // 200, so a child 50 below the window's top moves the position from 1 to 0.75.
  instance.SetVerticalPosition(std::clamp(instance.Position().y - (window.max.y - top) / hidden, 0.0f, 1.0f));
}

void VantorHelpers::SetLayerRecursively(SceneObject* object, int layerToSet, engine::LayerMask layersToLeaveUnchanged) {
  if (!layersToLeaveUnchanged.Has(object->Layer())) object->SetLayer(layerToSet);
  for (SceneObject* child : object->Children()) SetLayerRecursively(child, layerToSet, layersToLeaveUnchanged);
}

void VantorHelpers::SetObjectsToLayer(std::span<SceneObject* const> objects, int layer) {
  for (SceneObject* object : objects) object->SetLayer(layer);
}

void VantorHelpers::SwapMaterials(SceneObject* object, const std::shared_ptr<engine::Material>& swapMaterial,
                                  engine::LayerMask layerMask) {
  // The new list is as long as the old one: a renderer with three materials gets the same one
  // three times.
  for (Renderable* renderer : object->GetAllBelow<Renderable>())
    if (layerMask.Has(renderer->Owner().Layer()))
      renderer->SetSharedMaterials(Renderable::Materials(renderer->SharedMaterials().size(), swapMaterial));
}

Bounds VantorHelpers::GetCADModelAABB(const SceneObject* transform) {
  Bounds bounds;
  if (const Renderable* renderer = transform->Get<Renderable>()) {
    // Only an object with a renderer has its layer tested; a plain group on another layer is still
    // searched.
    if (transform->Layer() != engine::kCadModelLayer) return bounds;
    bounds = renderer->WorldBounds();
  }
  for (const SceneObject* child : transform->Children()) bounds.Grow(GetCADModelAABB(child));
  return bounds;
}

}  // namespace brindlow
