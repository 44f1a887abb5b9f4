#pragma once

#include <functional>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/render/MeshRenderer.h"
#include "layout/alignment/AlignableSurfaceSide.h"
#include "shell/PointerInterfaces.h"

namespace brindlow {

// A face of a model's box that the user can pick for face alignment. Its forward axis points into the box.
class AlignableSurface : public engine::Component, public ISelectionHandler {
  RECORD(AlignableSurface);

 public:
  void EstablishCallback(std::function<void()> action, AlignableSurfaceSide side);
  void OnSelect(IGazeRay*) override { Selected(); }
  void Selected();

  AlignableSurfaceSide GetAlignableSurfaceSide() const { return side_; }
  engine::MeshRenderer& GetSurfaceRenderer() const { return *meshRenderer_; }

 private:
  engine::Ref<engine::MeshRenderer> meshRenderer_;  // on a child
  std::function<void()> selectionAction_;
  AlignableSurfaceSide side_ = AlignableSurfaceSide::PosX;
};

}  // namespace brindlow
