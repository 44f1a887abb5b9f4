#pragma once

#include "engine/core/Component.h"
#include "engine/data/Record.h"

namespace brindlow {

// On an object that only the Varjo back-end needs. As that back-end is never selected, it deactivates the object.
// In no scene yet.
class VarjoEnableIfSupported : public engine::Component {
  RECORD(VarjoEnableIfSupported);

 protected:
  void OnWake() override;
};

}  // namespace brindlow
