#pragma once

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/devices/XrDevice.h"

namespace engine {

class LineRenderer;

// A simple player rig, a head and two hands, for programs without one of their own. Both hands point at panels and
// press with the trigger; the left thumbstick walks, the right one turns. Its owner is the tracking space.
class PlainRig : public Component {
 public:
  static PlainRig& Make();

 protected:
  void OnWake() override;
  void OnUpdate() override;
  void OnBeforeRender() override;
  void OnDisable() override;

 private:
  struct Pointer {
    Ref<SceneObject> object;
    Ref<SceneObject> dot;
    Ref<LineRenderer> beam;
  };

  Pointer MakePointer(Hand hand);
  void PointAtPanels();
  void Walk();
  void Turn();

  Ref<SceneObject> head_;
  Pointer pointers_[2];
  bool hasTurned_ = false;  // with this push of the thumbstick
};

}  // namespace engine
