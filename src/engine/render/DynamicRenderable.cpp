/*
 * Keeps generated meshes up to date: enabled renderers are listed in the scene's `dynamic`, and
 * asking for bounds runs UpdateMesh first. The first Draw makes the mesh, later ones replace its
 * data.
 */
#include "engine/render/DynamicRenderable.h"

#include "engine/render/RenderScene.h"

namespace engine {

Bounds DynamicRenderable::LocalBounds() const {
  const_cast<DynamicRenderable*>(this)->UpdateMesh();
  return Renderable::LocalBounds();
}

void DynamicRenderable::OnEnable() {
  RenderScene::Get().dynamic.push_back(this);
  Renderable::OnEnable();
}

void DynamicRenderable::OnDisable() {
  std::erase(RenderScene::Get().dynamic, this);
  Renderable::OnDisable();
}

void DynamicRenderable::Draw(const std::string& name, float margin) {
  MeshData data{.vertices = vertices_, .indices = indices_};
  data.Check();
  // Widened after Check, so that culling allows for vertices which shaders move outwards.
  data.bounds = {data.bounds.min - margin, data.bounds.max + margin};
  Draw(name, std::move(data));
}

void DynamicRenderable::Draw(const std::string& name, MeshData data) {
  if (DrawnMesh()) {
    DrawnMesh()->SetData(std::move(data));
  } else {
    SetDrawnMesh(std::make_shared<engine::Mesh>(name, std::move(data)));
  }
}

}  // namespace engine
