/*
 * Lets callers switch controller tooltips on or off through a shared reference to the interface.
 */
#pragma once

#include "engine/core/Ref.h"

namespace brindlow {

class IControllerHints {
 public:
  static inline engine::Ref<IControllerHints> Instance;
  virtual ~IControllerHints() = default;
  virtual void SetControllerTooltipsEnabled(bool isEnabled) = 0;
};

}  // namespace brindlow
