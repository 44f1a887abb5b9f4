// Helpers for scene objects: switching on and off, layers, measuring what is drawn. Main thread.
#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "engine/core/Layers.h"
#include "engine/core/SceneObject.h"

namespace engine {
class Material;
class RectTransform;
class ScrollView;
}  // namespace engine

namespace brindlow {

namespace SceneObjectExtensions {

// Switches on the object and as many of its ancestors as it takes for it to be active.
void EnsureActive(engine::SceneObject* object);
// Switches off the object, and its ancestors up to the first that has another child switched on.
void DeactivateParentHierarchy(engine::SceneObject* object);
// Active objects only, unlike VantorHelpers::SetLayerRecursively; the listed ones keep their layer.
void SetLayerRecursively(engine::SceneObject* object, int layer, std::span<engine::SceneObject* const> toExclude = {});

template <class T>
std::vector<T*> GetComponentsInChildrenOnLayer(const engine::SceneObject* object, std::string_view layerName) {
  std::vector<T*> found = object->GetAllBelow<T>();
  const int layer = engine::LayerNumber(layerName);
  std::erase_if(found, [&](T* component) { return component->Owner().Layer() != layer; });
  return found;
}

template <class T>
std::vector<T*> GetComponentsInDirectChildren(const engine::SceneObject* object) {
  std::vector<T*> found;
  for (const engine::SceneObject* child : object->Children())
    if (T* component = child->Get<T>()) found.push_back(component);
  return found;
}

}  // namespace SceneObjectExtensions

namespace TransformExtensions {

// The first descendant of exactly this name, depth first. Searches active objects only.
engine::SceneObject* FindTransformInDescendents(const engine::SceneObject* transform, std::string_view name);
// The box of all parts of models at and below the object; an empty box at the origin without any.
engine::Bounds RendererBounds(const engine::SceneObject* transform);
void RemoveContents(engine::SceneObject* container);  // destroys all children
void DeactivateChildren(engine::SceneObject* parent);
int GetActiveChildCount(const engine::SceneObject* transform);

}  // namespace TransformExtensions

namespace ScrollRectExtensions {

// Scrolls up or down until the child stands at the top, or as near to it as the content reaches.
void BringChildIntoView(engine::ScrollView& instance, const engine::RectTransform& child);

}  // namespace ScrollRectExtensions

namespace VantorHelpers {

// Switched-off objects too, except those on a layer of `layersToLeaveUnchanged`.
void SetLayerRecursively(engine::SceneObject* object, int layerToSet, engine::LayerMask layersToLeaveUnchanged);
void SetObjectsToLayer(std::span<engine::SceneObject* const> objects, int layer);
// Every renderer at and below on these layers shows the material on all its parts.
void SwapMaterials(engine::SceneObject* object, const std::shared_ptr<engine::Material>& swapMaterial,
                   engine::LayerMask layerMask);
// The box of all parts of models at and below, switched-off ones too. What is drawn on another layer ends the
// search there. Empty without any.
engine::Bounds GetCADModelAABB(const engine::SceneObject* transform);

}  // namespace VantorHelpers

}  // namespace brindlow
