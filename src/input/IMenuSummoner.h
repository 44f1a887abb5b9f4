/*
 * Lets controllers ask for the menu through a shared Instance, without knowing its implementation.
 */
#pragma once

#include "engine/core/Ref.h"

namespace brindlow {

class IMenuSummoner {
 public:
  static inline engine::Ref<IMenuSummoner> Instance;
  virtual ~IMenuSummoner() = default;
  virtual void SummonMenuInFrontOfUser() = 0;
};

}  // namespace brindlow
