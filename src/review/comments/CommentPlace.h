#pragma once

#include <optional>
#include <string>

#include "engine/data/Guid.h"
#include "engine/math/Types.h"

namespace brindlow {

// What a comment is about, and where its author stood: as its record says it, in the model's units and in degrees.
struct CommentPlace {
  engine::Guid ModelId;
  std::string ExperienceName, PlacementType;
  std::optional<engine::Vec3> UserPosition, UserRotation, ModelPosition, DisplayOffset;
  // The path of the part, the name of the mesh that a label is pinned to, and the two joined.
  std::string ComponentName, ComponentPathExtension, ComponentInstance;
};

}  // namespace brindlow
