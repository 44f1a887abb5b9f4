#pragma once

#include "engine/math/Types.h"
#include "model/outline/OutlineExt.h"

namespace brindlow {

class CADNode;
class IOutlinable;

// Everything that is outlined. An outline that the user asked for by hand is not ended by features that
// outline things by themselves, as under a pointer. Main thread.
class ActiveOutlineEffects {
 public:
  // Both tell whether anything changed.
  static bool Add(IOutlinable* outlinable, bool manualRequest, const engine::Color* colour = nullptr);
  static bool Remove(IOutlinable* outlinable, bool manualRequest);
  static bool SetOutlineEffectActive(IOutlinable* outlinable, bool active, bool manualRequest) {
    return active ? Add(outlinable, manualRequest) : Remove(outlinable, manualRequest);
  }
  static bool Contains(const IOutlinable* outlinable);

  // Whether it is outlined or not.
  static void UpdateColor(IOutlinable* outlinable, const engine::Color& colour);
  static void UpdateMode(IOutlinable* outlinable, OutlineMode mode);
  static void UpdateVisuals(IOutlinable* outlinable, const engine::Color& colour, float width, OutlineMode mode);
};

}  // namespace brindlow
