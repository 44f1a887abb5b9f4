#pragma once

#include <span>
#include <vector>

#include "engine/core/SceneObject.h"
#include "layoutmodel/undo/MoveActions.h"

namespace brindlow {

class ComponentInstance;

// Makes one undo record of a move of one or more components, and shares it in a session. Make it before they are
// put under a holder: poses are recorded under the parents they have now. A second hand takes a copy.
//   MoveRecorder recorder(components);
//   ...
//   recorder.Commit();
class MoveRecorder {
 public:
  // A swapped-in alternative is recorded as its original. Parts that have no instance id get one.
  explicit MoveRecorder(std::span<ComponentInstance* const> components);
  explicit MoveRecorder(ComponentInstance& component);

  bool HasMoved() const;
  // Records the move up to now, also an empty one, and starts anew from here. The components may still be held.
  void Commit();

 private:
  struct Entry {
    engine::Ref<ComponentInstance> component;
    engine::Ref<engine::SceneObject> parent;
    int instanceId;
    engine::Pose start;

    engine::Pose Now() const;
  };
  void Begin(ComponentInstance& component);

  std::vector<Entry> entries_;
};

}  // namespace brindlow
