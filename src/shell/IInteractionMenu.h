/*
 * Gives callers separate control of the interaction menu's mode and its active state, through a
 * shared reference to the interface.
 */
#pragma once

#include "engine/core/Ref.h"
#include "shell/InteractionMenuMode.h"

namespace brindlow {

class IInteractionMenu {
 public:
  static inline engine::Ref<IInteractionMenu> Instance;
  virtual ~IInteractionMenu() = default;
  virtual void SetInteractionMenuMode(InteractionMenuMode mode) = 0;
  virtual void SetInteractionMenuActiveState(bool isActive) = 0;
};

}  // namespace brindlow
