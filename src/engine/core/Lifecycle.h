#pragma once

#include <cstddef>
#include <memory>
#include <span>
#include <vector>

#include "engine/core/ComponentClass.h"
#include "engine/core/SceneObject.h"

namespace engine {

// Wakes, starts, calls and destroys components and objects in the promised order.
//
// Every call may change the scene in any way. So each entry of a list is checked again right before its turn, and the
// memory of destroyed objects stays until Sweep, though every Ref to them reads none at once.
class Lifecycle {
 public:
  // The own flag or the parent of these has changed.
  void UpdateActivity(std::span<SceneObject* const> objects);
  void ComponentAdded(Component& component);
  void EnabledChanged(Component& component);

  void RunStarts();
  void RunCalls(ComponentClass::Call call);  // update, late update or before render

  void DestroyLater(SceneObject& object);
  void DestroyLater(Component& component);
  void DestroyPending();
  void Destroy(std::span<SceneObject* const> objects);
  void Destroy(Component& component);
  // Frees the memory of a part of what was destroyed, so that no frame pays for a whole model.
  void Sweep();
  bool HasDead() const { return !deadObjects_.empty() || !deadComponents_.empty(); }
  void SweepAll();

 private:
  struct RunningClass {
    const ComponentClass* componentClass;
    std::vector<Component*> components;  // in the order of enabling, with holes
    size_t holes = 0;
  };

  void UpdateActivityBelow(SceneObject& object, bool isParentActive, std::vector<Component*>& appearing,
                           std::vector<SceneObject*>& vanishing);
  void Appear(std::vector<Component*>& components);
  void Vanish(const std::vector<SceneObject*>& objects);
  void Wake(Component& component);
  void Enable(Component& component);
  void Disable(Component& component);
  void AddRunning(Component& component);
  void RemoveRunning(Component& component);
  void SortClasses();
  void TellDestroyed(Component& component);  // once
  void GatherDying(SceneObject& object, std::vector<SceneObject*>& withCalls);
  void ExpireBelow(SceneObject& object);
  void Free(Component& component);
  void Free(SceneObject& object);

  std::vector<Component*> starting_;
  std::vector<std::unique_ptr<RunningClass>> running_;  // by ComponentClass::Index
  std::vector<RunningClass*> inOrder_;
  bool isUnsorted_ = false;

  std::vector<SceneObject*> doomedObjects_;
  std::vector<Component*> doomedComponents_;
  std::vector<SceneObject*> deadObjects_;
  std::vector<Component*> deadComponents_;
};

}  // namespace engine
