#pragma once

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {

// Keeps its owner at the world position and rotation of another object, without making it that object's child.
// It follows after the frame's updates and routines, while it is enabled and has a source.
class ParentConstraint : public Component {
  RECORD(ParentConstraint);

  SceneObject* Source() const { return source_; }
  void SetSource(SceneObject* source) { source_ = source; }
  const Pose& RestPose() const { return restPose_; }  // the owner's in the world, when this woke
  void Apply();                                       // follows now, for those who read the pose earlier in the frame

 protected:
  void OnWake() override;
  void OnLateUpdate() override { Apply(); }

 private:
  Ref<SceneObject> source_;
  Pose restPose_;
  Pose followed_;   // the source's at the last move
  Mat4 result_{0};  // the owner's world matrix after it
};

}  // namespace engine
