#pragma once

#include <memory>

#include "engine/core/SceneObject.h"
#include "engine/render/Material.h"

namespace brindlow {

// Makes the visual copies that ghosts are: the same meshes at the same place, without any behaviour.
class ObjectDuplicator {
 public:
  // Copies the object and what is active below it, as far as they lie on the layers "CADModel" and "Default"; only
  // the first kind gets its mesh. The copy is a sibling named "Duplicate: …", on the default layer throughout, and
  // each of its renderers has one material. None when the object itself lies on another layer.
  static engine::SceneObject* DuplicateObject(const engine::SceneObject& object, bool includeColliders,
                                              const std::shared_ptr<engine::Material>& matOverride = nullptr);
};

}  // namespace brindlow
