/*
 * Declares the component that carries the index of a block and puts its points on the MeshRenderer
 * it requires; until OnInstantiate the index is 0.
 */
#pragma once

#include "engine/core/Component.h"
#include "engine/data/Record.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"

namespace brindlow {

// Shows one block of a point cloud.
class PointMesh : public engine::Component {
  RECORD(PointMesh);

 public:
  using Requires = engine::Companions<engine::MeshRenderer>;

  void OnInstantiate(int index, engine::MeshData block, std::shared_ptr<engine::Material> material);
  int Index() const { return index_; }
  engine::MeshRenderer& Renderer() const;

 private:
  int index_ = 0;
};

}  // namespace brindlow
