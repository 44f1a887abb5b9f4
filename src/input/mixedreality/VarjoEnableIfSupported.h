#pragma once

#include "engine/core/Component.h"
#include "engine/data/Record.h"

namespace brindlow {

// Marks an object that only the Varjo back-end needs. That one is never selected, so it deactivates the object.
class VarjoEnableIfSupported : public engine::Component {
  RECORD(VarjoEnableIfSupported);

 protected:
  void OnWake() override;
};

}  // namespace brindlow
