#pragma once

#include "engine/core/Ref.h"

namespace brindlow {

// The menu's toggle for the manipulation box, which is disabled while a stage has rearranged the model.
class IManipulationBoxToggle {
 public:
  static inline engine::Ref<IManipulationBoxToggle> Instance;
  virtual ~IManipulationBoxToggle() = default;
  virtual void DisableManipulationBoxToggle() = 0;  // also switches it off
  virtual void EnableManipulationBoxToggle() = 0;
};

}  // namespace brindlow
