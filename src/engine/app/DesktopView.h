#pragma once

#include <optional>

#include "engine/math/Types.h"

namespace engine {

class RectTransform;
class SceneObject;
enum class Hand;

// For features that place things differently in the desktop view, where the window is the user's view, than in a
// headset.
class DesktopView {
 public:
  // Whether the user steers with mouse and keyboard; false with a headset, and while a script plays.
  static bool IsInUse();

  // For a tool that drags a point over the scene, as its trigger is pressed: the ray then stays on what is under the
  // mouse, near or far. Otherwise a press keeps its distance, for carrying. Does nothing in a headset.
  static void TraceUntilRelease();

  // The hand that carries a section plane or sphere. While the mouse moves that hand, it meets parts as if they were
  // whole; otherwise it would follow its own cut ever deeper into the model.
  static inline std::optional<Hand> CuttingHand;

  // Moves `mover`, which carries the rectangle, sideways and up or down until the window shows all of that.
  static void KeepInside(SceneObject& mover, const RectTransform& rectangle);
  // Turns, scales and moves it so that the rectangle stands on the window's lower edge, `height` of the window high.
  static void DockAtBottom(SceneObject& mover, const RectTransform& rectangle, float height);

  // Half the window's width and height, one metre before the camera.
  static Vec2 HalfSize();
};

}  // namespace engine
