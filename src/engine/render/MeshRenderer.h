#pragma once

#include "engine/render/Renderable.h"

namespace engine {

// Shows a mesh at its owner's place.
class MeshRenderer : public Renderable {
  RECORD(MeshRenderer);
  const std::shared_ptr<engine::Mesh>& Mesh() const { return DrawnMesh(); }
  void SetMesh(std::shared_ptr<engine::Mesh> mesh) { SetDrawnMesh(std::move(mesh)); }
  // Both at once, which is quicker for the many renderers of a model.
  void Show(std::shared_ptr<engine::Mesh> mesh, std::shared_ptr<Material> material);
};

}  // namespace engine
