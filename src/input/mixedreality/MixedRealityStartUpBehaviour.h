#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/data/Record.h"

namespace brindlow {

// Raises the event for the present mixed-reality state when it starts, and again at every change.
class MixedRealityStartUpBehaviour : public engine::Component {
  RECORD(MixedRealityStartUpBehaviour);

 public:
  engine::Event<> MixedRealityEnabled, MixedRealityDisabled;

 protected:
  void OnStart() override;

 private:
  void OnMixedRealityModeChanged(bool isOn);
};

}  // namespace brindlow
