#pragma once

#include <span>
#include <vector>

#include "engine/core/SceneObject.h"

namespace brindlow {

class ComponentInstance;

// Moves components as one block with a pivot. They keep their parents, so the layout can be saved or closed at any
// time. All poses are in world space.
class RigidMove {
 public:
  RigidMove(std::span<ComponentInstance* const> components, const engine::Pose& pivot);

  const engine::Pose& Pivot() const { return pivot_; }
  void SetPivot(const engine::Pose& pivot);
  void Translate(engine::Vec3 offset) { SetPivot({pivot_.position + offset, pivot_.rotation}); }
  std::vector<ComponentInstance*> Components() const;  // those that still exist

  static void Translate(ComponentInstance& component, engine::Vec3 offset);

 private:
  struct Member {
    engine::Ref<ComponentInstance> component;
    engine::Pose fromPivot;
  };
  engine::Pose pivot_;
  std::vector<Member> members_;
};

}  // namespace brindlow
