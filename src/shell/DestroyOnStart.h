#pragma once

#include "engine/core/Component.h"
#include "engine/data/Record.h"

namespace brindlow {

// Destroys its object when the scene starts: for objects that only help with authoring.
// In no scene yet.
class DestroyOnStart : public engine::Component {
  RECORD(DestroyOnStart);

 protected:
  void OnStart() override;
};

}  // namespace brindlow
