/*
 * Lets callers switch the availability of animation through a shared reference to the interface.
 */
#pragma once

#include "engine/core/Ref.h"

namespace brindlow {

class IAnimationManager {
 public:
  static inline engine::Ref<IAnimationManager> Instance;
  virtual ~IAnimationManager() = default;
  virtual void SetAnimationAvailable(bool isAvailable) = 0;
};

}  // namespace brindlow
