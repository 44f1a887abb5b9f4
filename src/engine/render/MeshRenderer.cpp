/*
 * Registers the mesh renderer with its stored field, and sets mesh and material through the base
 * class.
 */
#include "engine/render/MeshRenderer.h"

#include "engine/data/Fields.h"

namespace engine {

COMPONENT(MeshRenderer, BASE(Renderable), FIELD(mesh_))

void MeshRenderer::Show(std::shared_ptr<engine::Mesh> mesh, std::shared_ptr<Material> material) {
  SetDrawnMesh(std::move(mesh));
  SetSharedMaterial(std::move(material));
}

}  // namespace engine
