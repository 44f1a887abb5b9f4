#pragma once

#include "engine/core/SceneObject.h"

namespace brindlow {

class ComponentInstance;
class GuidesObject;

// What the pointer means in a guide when it rests on a scene object. An author points at single parts; an operator at
// the node or group that is to be moved or selected, of which the part may be only a piece.
struct GuideTarget {
  enum class Role { Author, Operator, Selector };  // a selector is an operator in select mode

  static GuideTarget At(engine::SceneObject& focused, Role role);

  bool IsMovable() const;  // as far as the layout's record says
  bool IsHandHeldCamera() const;

  engine::Ref<GuidesObject> Object;
  engine::Ref<ComponentInstance> Instance;  // what a grab would move
  bool IsInScenery = false;                 // in a guide's assembly, or in the surroundings
  bool IsUndetachedNode = false;            // a part of an assembly that the guide doesn't move on its own
};

}  // namespace brindlow
