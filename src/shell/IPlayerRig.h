/*
 * Gives access to the current VR player's scene object through a shared reference to the
 * interface.
 */
#pragma once

#include "engine/core/Ref.h"
#include "engine/core/SceneObject.h"

namespace brindlow {

class IPlayerRig {
 public:
  static inline engine::Ref<IPlayerRig> Instance;
  virtual ~IPlayerRig() = default;
  virtual engine::SceneObject* CurrentVRPlayer() const = 0;
};

}  // namespace brindlow
