#pragma once

#include <functional>
#include <vector>

#include "engine/core/Ref.h"
#include "engine/math/Types.h"

namespace engine {
class Component;
}

namespace brindlow {

class ComponentInstance;
class InteractionMenuToggle;
class MoveRecorder;

// What motion analysis and the set-up of animations both do while they are on. They only borrow the components that
// they move: whatever ends the mode first puts them back. Each has one of these.
class SetUpMode {
 public:
  struct Actions {
    std::function<void()> exit;                       // from any step
    std::function<void(ComponentInstance&)> abandon;  // a borrowed component is being deleted
  };
  // The mode is left before each save, when the layout is closed, and when the user leaves or hands over or loses the
  // presenter's role.
  void Initialise(engine::Component& owner, Actions actions);

  // Leaves the table top, ends the active tool, blocks the other panels and keeps moves out of the undo history.
  static void Begin();
  void End();

  void Borrow(ComponentInstance& component);  // notes where it stands, unless it is borrowed already
  bool HasMoved(const ComponentInstance& component) const;
  void PutBack(ComponentInstance& component);
  void Return(ComponentInstance& component);  // puts it back for good
  // They stay where they are now. This can be undone.
  void Keep(const std::vector<ComponentInstance*>& components, MoveRecorder& move);

  // A page's toggle for picking components excludes the layout's tools, and they exclude it.
  static void JoinToolToggles(InteractionMenuToggle& toggle);
  static void LeaveToolToggles(InteractionMenuToggle* toggle);

 private:
  struct Borrowed {
    engine::Ref<ComponentInstance> component;
    engine::Pose place;  // in the layout
  };
  const Borrowed* Find(const ComponentInstance& component) const;
  void Forget(const ComponentInstance& component);
  void OnComponentRemoved(int instanceId);

  std::vector<Borrowed> borrowed_;
  Actions actions_;
};

}  // namespace brindlow
