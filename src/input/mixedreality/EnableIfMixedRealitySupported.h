#pragma once

#include "engine/core/Component.h"
#include "engine/data/Record.h"

namespace brindlow {

// Shows its object only while mixed reality is possible with the device in use.
class EnableIfMixedRealitySupported : public engine::Component {
  RECORD(EnableIfMixedRealitySupported);

 protected:
  void OnWake() override;

 private:
  void ShowIfPossible();
};

}  // namespace brindlow
