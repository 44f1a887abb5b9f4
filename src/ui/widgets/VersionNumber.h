#pragma once

#include "engine/core/Component.h"
#include "engine/data/Record.h"

namespace brindlow {

// Shows the program's version in the text on its object.
class VersionNumber : public engine::Component {
  RECORD(VersionNumber);

 protected:
  void OnStart() override;
};

using VersionNumberTextDisplay = VersionNumber;

}  // namespace brindlow
