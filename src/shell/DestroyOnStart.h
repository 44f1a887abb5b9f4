#pragma once

#include "engine/core/Component.h"
#include "engine/data/Record.h"

namespace brindlow {

// Removes what only the authored scene needs.
class DestroyOnStart : public engine::Component {
  RECORD(DestroyOnStart);

 protected:
  void OnStart() override;
};

}  // namespace brindlow
