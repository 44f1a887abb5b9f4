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

// Moves one object of a guide from its grab to its release. Meanwhile the object is a child of a holder, with its
// colliders off; the subclasses differ in how they move the holder. The whole move is one undo record.
class GuideGrab {
 public:
  virtual ~GuideGrab() = default;

  virtual void Update() = 0;  // each frame while the button is held
  void Release();
  ComponentInstance* Held() const { return instance_; }

 protected:
  GuideGrab(GuidesGrabBehaviour& hand, ComponentInstance& instance);

  void Carry();  // to be called when the holder has its pose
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
  std::vector<engine::Ref<engine::SceneObject>> carriedMeshes_;
};

}  // namespace brindlow
