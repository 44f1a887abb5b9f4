#pragma once

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/math/Types.h"

namespace brindlow {

// Switches between a scene's high-quality lights and plain ambient light, by the rendering quality in use.
class LightingManager : public engine::Component {
  RECORD(LightingManager);

 protected:
  void OnStart() override;

 private:
  engine::Ref<engine::SceneObject> highQualityLights_;
  engine::Color ambientColour_;
  int qualityLevel_ = 0;  // the lowest quality that still uses these lights
};

}  // namespace brindlow
