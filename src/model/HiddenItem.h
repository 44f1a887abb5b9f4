#pragma once

#include "model/MeshVisibility.h"

namespace brindlow {

// A view of MeshVisibility: the user has hidden the part of this mesh.
struct HiddenItem {
  static bool IsOn(const engine::SceneObject& mesh) { return MeshVisibility::IsHidden(mesh, MeshVisibility::Person); }
};

}  // namespace brindlow
