#pragma once

#include "engine/core/Component.h"
#include "engine/data/Record.h"

namespace brindlow {

// Deactivates its object on waking unless mixed reality is possible.
class EnableIfMixedRealitySupported : public engine::Component {
  RECORD(EnableIfMixedRealitySupported);

 protected:
  void OnWake() override;
};

}  // namespace brindlow
