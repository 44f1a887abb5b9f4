#pragma once

#include <memory>
#include <vector>

#include "engine/core/SceneObject.h"

namespace brindlow {

class ComponentInstance;
class GazeRayHandler;
class LayoutComponent;
class SceneryAssembly;

// What a pointer points at in a layout. Valid for this frame only.
struct PickedComponent {
  engine::SceneObject* Focused = nullptr;
  ComponentInstance* Instance = nullptr;  // the nearest at or above it; in a scenery, only a part that was split off
  ComponentInstance* Original = nullptr;  // the one to edit: Instance, or the original of a swap alternative
  SceneryAssembly* Scenery = nullptr;     // none for a component
  std::shared_ptr<LayoutComponent> Record;
  int GroupIndex = -1;
  bool IsLocked = false;  // itself, or a member of its group

  bool IsComponent() const { return Instance && !Scenery; }
  std::vector<ComponentInstance*> Members() const;  // see GroupingManager::MovedWith
};

// Finds the component under a ray, for all tools that pick one.
namespace ComponentPicker {

// Empty when the ray is on a panel or on nothing, and for what the IGrabFilter refuses.
PickedComponent UnderRay(const GazeRayHandler* ray);
PickedComponent At(engine::SceneObject* focused);

struct SplitPart {
  engine::SceneObject* Root = nullptr;  // of the component
  ComponentInstance* Part = nullptr;
};
// For layouts whose components may be split: the part that `focused` is. It gets a ComponentInstance if it has none.
SplitPart PartOfComponent(engine::SceneObject& focused);
std::vector<engine::SceneObject*> MeshesBelow(const engine::SceneObject& node);  // of the model, without boxes

}  // namespace ComponentPicker
}  // namespace brindlow
