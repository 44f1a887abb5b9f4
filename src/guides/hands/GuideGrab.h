#pragma once

#include <vector>

#include "engine/core/SceneObject.h"
#include "layoutmodel/undo/MoveRecorder.h"
#include "ui/ToolScope.h"

namespace engine {
class Collider;
}

namespace brindlow {

class GuidesGrabBehaviour;

// The hold on one thing of a guide, from taking to letting go. It hangs below a holder object meanwhile, with its
// colliders off; the subclasses differ in how they move the holder. One undo record results.
class GuideGrab {
 public:
  virtual ~GuideGrab() = default;

  virtual void Update() = 0;  // each frame while the button is held
  void Release();
  ComponentInstance* Held() const { return instance_; }

 protected:
  GuideGrab(GuidesGrabBehaviour& hand, ComponentInstance& instance);

  void Carry();  // once the holder is in its place
  virtual void SetDown() {}
  virtual void OnReleased() {}

  GuidesGrabBehaviour& hand_;
  engine::Ref<ComponentInstance> instance_;
  engine::Ref<engine::SceneObject> holder_;
  ToolScope scope_;

 private:
  void GiveBack();

  MoveRecorder recorder_;
  engine::Ref<engine::SceneObject> previousParent_;
  int siblingIndex_;
  engine::Vec3 localScale_;
  std::vector<engine::Ref<engine::Collider>> disabledColliders_;
};

}  // namespace brindlow
