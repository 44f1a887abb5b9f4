#pragma once

#include <vector>

#include "engine/core/SceneObject.h"
#include "layoutmodel/undo/MoveRecorder.h"
#include "ui/ToolScope.h"

namespace brindlow {

class GrabBehaviour;

// One hand's grab of a component or its group, from the press to the release of the button. Meanwhile the components
// are children of a holder object; the subclasses differ in how they move it. However many hands take part, one undo
// record results.
class Grab {
 public:
  virtual ~Grab() = default;

  void Take();
  virtual void Update() {}  // each frame while the button is held
  // Makes the holder carry the components from where they are now: at first, and after a two-handed grab.
  void Carry();
  void Release();

  engine::SceneObject* Holder() const { return holder_; }
  const MoveRecorder& Recorder() const { return recorder_; }
  virtual bool UsesThumbstick() const { return false; }

 protected:
  Grab(GrabBehaviour& hand, ComponentInstance& candidate);

  virtual bool TurnsWithBothHands() const = 0;
  virtual void OnTaken() {}
  virtual void PlaceHolder(const engine::Bounds& around) = 0;  // while it has no children
  virtual void OnCarrying() {}
  virtual void SetDown() {}  // by the last hand, unless the component snaps to its ghost
  virtual void OnReleased() {}

  std::vector<ComponentInstance*> Components() const;  // those that still exist
  ComponentInstance* Single() const { return components_.size() == 1 ? components_.front().Get() : nullptr; }
  bool IsShared() const;  // the other hand holds the components too

  GrabBehaviour& hand_;
  engine::Ref<engine::SceneObject> holder_;
  ToolScope scope_;

 private:
  void Hold(ComponentInstance& component);
  void LetGo(ComponentInstance& component);

  engine::Ref<ComponentInstance> candidate_;
  std::vector<engine::Ref<ComponentInstance>> components_;
  MoveRecorder recorder_;
};

}  // namespace brindlow
