#pragma once

#include "engine/core/Component.h"
#include "engine/data/Record.h"

namespace brindlow {

// Shows the program's version in the text on its object.
class VersionNumberTextDisplay : public engine::Component {
  RECORD(VersionNumberTextDisplay);

 protected:
  void OnStart() override;
};

class VersionNumber : public VersionNumberTextDisplay {
  RECORD(VersionNumber);
};

}  // namespace brindlow
