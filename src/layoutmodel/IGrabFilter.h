#pragma once

#include "engine/core/Ref.h"
#include "engine/core/SceneObject.h"

namespace brindlow {

// Restricts what the user can pick. Motion analysis uses it to allow only its targets.
class IGrabFilter {
 public:
  static inline engine::Ref<IGrabFilter> Instance;  // set only while it applies
  virtual ~IGrabFilter() = default;

  virtual bool CanBeGrabbed(const engine::SceneObject& focused) const = 0;
};

}  // namespace brindlow
