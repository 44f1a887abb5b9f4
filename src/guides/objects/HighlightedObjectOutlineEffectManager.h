#pragma once

#include <vector>

#include "model/outline/IOutlinable.h"

namespace engine {
class SceneObject;
}

namespace brindlow {

class GuidesObject;

// Outlines in white what an author points at.
class HighlightedObjectOutlineEffectManager {
 public:
  // What is outlined for the object: the part behind a node, the parts behind a group's members, else the object.
  static std::vector<IOutlinable*> OutlineCarriers(IOutlinable* outlinable);

  // Outlines that others have set on these objects: hovering neither changes nor removes them.
  static void AddToExclusionList(IOutlinable* outlinable);
  static void RemoveFromExclusionList(IOutlinable* outlinable);

  // In Author mode only. Without `hovered`, the assembly above `transform` counts as hovered but is not outlined.
  static void SetCurrentlyHoveredObject(const engine::SceneObject* transform, IOutlinable* hovered);
  static void ClearCurrentlyHoveredObject();
  // While something is hovered, asks the info panel to show the object, or its assembly's node at `hoveredTransform`.
  static void HighlightHoveredObject(GuidesObject* object, engine::SceneObject* hoveredTransform);
};

}  // namespace brindlow
