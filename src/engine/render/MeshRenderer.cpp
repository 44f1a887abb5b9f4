#include "engine/render/MeshRenderer.h"

namespace engine {

void MeshRenderer::Show(std::shared_ptr<engine::Mesh> mesh, std::shared_ptr<Material> material) {
  SetDrawnMesh(std::move(mesh));
  SetSharedMaterial(std::move(material));
}

}  // namespace engine
