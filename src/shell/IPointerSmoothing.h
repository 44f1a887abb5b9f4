/*
 * Takes a pointer smoothing level as a number, through a shared reference to the interface.
 */
#pragma once

#include "engine/core/Ref.h"

namespace brindlow {

class IPointerSmoothing {
 public:
  static inline engine::Ref<IPointerSmoothing> Instance;
  virtual ~IPointerSmoothing() = default;
  virtual void SetPointerSmoothingSetting(int level) = 0;
};

}  // namespace brindlow
