#pragma once

#include <map>
#include <memory>
#include <string>

#include "experiences/snapshots/SnapshotData.h"
#include "model/MaterialOverride.h"

namespace brindlow {

// The override materials of a sequence, each made once. Renderers get their own materials back when this is destroyed.
class SnapshotMaterials {
 public:
  // For an instance that names a material. None, with a warning, when its colours can't be read.
  MaterialOverride* OverrideFor(const SnapshotInstance& instance);

 private:
  using Overrides = std::map<std::string, std::unique_ptr<MaterialOverride>>;
  Overrides named_;         // the first definition of a name holds for the whole sequence
  Overrides blockColours_;  // those without a specular colour, by name and colour
};

}  // namespace brindlow
