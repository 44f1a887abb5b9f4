#pragma once

#include "engine/core/Component.h"
#include "engine/data/Record.h"

namespace brindlow {

// The text on its object tells the program's version.
class VersionNumberTextDisplay : public engine::Component {
  RECORD(VersionNumberTextDisplay);

 protected:
  void OnStart() override;
};

class VersionNumber : public VersionNumberTextDisplay {
  RECORD(VersionNumber);
};

}  // namespace brindlow
