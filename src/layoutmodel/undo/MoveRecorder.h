#pragma once

#include <span>
#include <vector>

#include "engine/core/SceneObject.h"
#include "layoutmodel/undo/MoveActions.h"

namespace brindlow {

class ComponentInstance;

// Makes one undo record of a move of one or more components, and shares it in a session. Construct it before the
// components are moved to another parent: poses are recorded relative to their current parents. A second hand that
// joins the grab copies it.
//   MoveRecorder recorder(components);
//   ...
//   recorder.Commit();
class MoveRecorder {
 public:
  // A swapped-in alternative is recorded as its original. Parts that have no instance id get one.
  explicit MoveRecorder(std::span<ComponentInstance* const> components);
  explicit MoveRecorder(ComponentInstance& component);

  bool HasMoved() const;  // by more than the rounding of poses
  // Records the move so far and starts the next one here. The components may still be held. Without a move it does
  // nothing, so that a press alone leaves what can be redone.
  void Commit();

 private:
  struct Entry {
    engine::Ref<ComponentInstance> component;
    engine::Ref<engine::SceneObject> parent;
    int instanceId;
    engine::Pose start;  // when it was taken, perhaps in the middle of an animation
    engine::Pose place;  // to which undo returns

    engine::Pose Now() const;
  };
  void Begin(ComponentInstance& component);

  std::vector<Entry> entries_;
};

}  // namespace brindlow
