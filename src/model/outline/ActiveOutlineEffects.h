#pragma once

#include "engine/core/Event.h"
#include "engine/math/Types.h"
#include "model/outline/OutlineExt.h"

namespace brindlow {

class CADNode;
class IOutlinable;

// The registry of everything that is outlined. Outlines that the user switched on are "manual": automatic ones, such as
// that under a pointer, don't end them. Features hold an automatic outline in a ScopedOutline. Main thread.
class ActiveOutlineEffects {
 public:
  // Both return whether anything changed.
  static bool Add(IOutlinable* outlinable, bool manualRequest, const engine::Color* colour = nullptr);
  static bool Remove(IOutlinable* outlinable, bool manualRequest);
  static bool SetOutlineEffectActive(IOutlinable* outlinable, bool active, bool manualRequest) {
    return active ? Add(outlinable, manualRequest) : Remove(outlinable, manualRequest);
  }
  static bool Contains(const IOutlinable* outlinable);
  static bool IsManual(const IOutlinable* outlinable);  // outlined, and by the user's request

  // Whether it is outlined or not.
  static void UpdateColor(IOutlinable* outlinable, const engine::Color& colour);
  static void UpdateMode(IOutlinable* outlinable, OutlineMode mode);
  static void UpdateVisuals(IOutlinable* outlinable, const engine::Color& colour, float width, OutlineMode mode);

  // Each change of the manipulation state switches all outlines off, and on again after 100 ms.
  // They count as outlined meanwhile.
  static void MonitorManipulationChanges(bool monitor, engine::Event<bool>& manipulationStateChanged);
  static void OnManipulationStateChange(bool);

  // No caller yet.
  static bool NodeIsHighlighted(const CADNode* node);
  // Switches off every outline at and below a fresh copy; the registry stays as it is.
  static void KillOutlinesOnObject(const engine::SceneObject& object);
};

}  // namespace brindlow
