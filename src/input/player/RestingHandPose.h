#pragma once

#include "engine/core/Component.h"
#include "engine/data/Record.h"

namespace brindlow {

// Keeps its object where a hand hangs beside the body: below the head, turned with it about the vertical only.
class RestingHandPose : public engine::Component {
  RECORD(RestingHandPose);

 protected:
  void OnLateUpdate() override;
};

}  // namespace brindlow
