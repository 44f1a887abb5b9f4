#pragma once

#include "engine/core/Ref.h"

namespace brindlow {

// The menu's switch of the manipulation box, which is not offered while a stage has taken the model apart.
class IManipulationBoxToggle {
 public:
  static inline engine::Ref<IManipulationBoxToggle> Instance;
  virtual ~IManipulationBoxToggle() = default;
  virtual void DisableManipulationBoxToggle() = 0;  // also switches it off
  virtual void EnableManipulationBoxToggle() = 0;
};

}  // namespace brindlow
