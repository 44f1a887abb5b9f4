#pragma once

#include "engine/core/Ref.h"
#include "engine/math/Types.h"
#include "engine/ui/Rect.h"

namespace engine {

class Canvas;
class SceneObject;

// One pointer: a controller, a hand or the mouse. Devices hand it to UiInput::SetRay each frame.
struct PointerRay {
  int id = 0;  // 0..62, the same for a pointer as long as it lives
  Ray ray;
  float reach = 100;  // metres
  bool pressed = false;
  Vec2 scroll{0};  // since the last frame, in lines: y up, x right
};

// Where a ray meets the interface.
struct PointerHit {
  Ref<SceneObject> object;  // the topmost thing under the ray that takes pointers
  Ref<Canvas> canvas;
  float distance = 0;  // metres
  Vec3 point{0};
  Vec3 normal{0};  // towards the reader
  Vec2 canvasPoint{0};
  explicit operator bool() const { return object.Get() != nullptr; }
};

}  // namespace engine
