/*
 * Turns a block of points into a mesh named after its scene object and hands it to the
 * MeshRenderer beside it, with the material.
 */
#include "scenes/pointclouds/PointMesh.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"
#include "engine/render/Mesh.h"

using namespace engine;

namespace brindlow {

COMPONENT(PointMesh)

void PointMesh::OnInstantiate(int index, MeshData block, std::shared_ptr<Material> material) {
  index_ = index;
  Renderer().Show(std::make_shared<Mesh>(Owner().Name(), std::move(block)), std::move(material));
}

MeshRenderer& PointMesh::Renderer() const {
  return *Owner().Get<MeshRenderer>();
}

}  // namespace brindlow
