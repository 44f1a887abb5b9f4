#pragma once

#include <string>
#include <vector>

#include "engine/render/Renderable.h"

namespace engine {

// What shows a mesh that it makes itself. It is made anew when somebody looks at it or asks for its box,
// however often its points, bones or colours changed before.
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
