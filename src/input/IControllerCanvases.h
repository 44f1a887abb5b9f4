#pragma once

#include "engine/core/Ref.h"

namespace brindlow {

// The small menus on the controllers themselves.
class IControllerCanvases {
 public:
  static inline engine::Ref<IControllerCanvases> Instance;
  virtual ~IControllerCanvases() = default;
  virtual void PositionControllerCanvas() = 0;
};

}  // namespace brindlow
