#pragma once

#include <string>
#include <vector>

#include "engine/render/Renderable.h"

namespace engine {

// The base of renderers that generate their mesh, such as lines. It is generated anew only when it is drawn or its
// bounds are asked for, however often its points, bones or colours have changed before.
class DynamicRenderable : public Renderable {
 public:
  Bounds LocalBounds() const override;
  virtual void UpdateMesh() {}  // costs next to nothing while nothing has changed

 protected:
  void OnEnable() override;
  void OnDisable() override;
  void Draw(const std::string& name, float margin = 0);  // its own arrays; shaders move them by up to `margin`
  void Draw(const std::string& name, MeshData data);

  std::vector<Vertex> vertices_;  // kept, so that a moving line takes no new memory
  std::vector<uint32_t> indices_;
};

}  // namespace engine
