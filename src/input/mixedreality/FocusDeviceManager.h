#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

// A mixed-reality back-end that only shows the passthrough image. It detects no planes.
class FocusDeviceManager : public engine::Component {
  RECORD(FocusDeviceManager);

 public:
  void SetMixedRealityState(bool isOn);

 private:
  engine::Ref<engine::SceneObject> passthrough_;
};

}  // namespace brindlow
