#pragma once

#include <memory>

#include "engine/data/Record.h"
#include "engine/render/MeshRenderer.h"
#include "layoutmodel/paths/Path.h"

namespace brindlow {

// The marker of one sample: a sphere, on a head path with an arrow head that shows the facing. It is a single object,
// as a long recording has thousands.
class PathNodeIndicator : public engine::Component {
  RECORD(PathNodeIndicator);

 public:
  using Requires = engine::Companions<engine::MeshRenderer>;

  void SetLinkedPathNode(const PathNode& node, const Path& path);
  void SetMaterial(std::shared_ptr<engine::Material> material);

 private:
  std::shared_ptr<engine::Mesh> componentMesh_, userMesh_;
  float userHeadPositionScale_ = 1;
  float componentScale_ = 0.5f;
};

}  // namespace brindlow
