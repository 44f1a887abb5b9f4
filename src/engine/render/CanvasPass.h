#pragma once

#include <vector>

#include "engine/render/BufferPool.h"
#include "engine/render/gl/Device.h"

namespace engine {

class ProgramStore;
class RenderScene;
class TextureStore;
class UiDrawList;
struct ViewVolume;

// What one picture shows of the canvases.
class CanvasPlan {
 private:
  friend class CanvasPass;
  struct Run {
    gpu::Handle texture;
    bool isOnTop;
    uint32_t first, count;
  };
  struct Shown {
    const UiDrawList* canvas;
    float distance;
  };
  std::vector<Shown> shown_;
  std::vector<Run> runs_;
  gpu::Stream canvasData_, commandData_, commands_, instances_;
  size_t canvasBytes_ = 0, commandBytes_ = 0;
};

// Draws the canvases. Their shapes stay on the graphics card until they change.
class CanvasPass {
 public:
  CanvasPass(gpu::Device& device, RenderScene& scene, ProgramStore& programs, TextureStore& textures);

  void Update();  // takes new shapes
  void Prepare(CanvasPlan& plan, const ViewVolume& view);
  void Draw(const CanvasPlan& plan);

 private:
  struct Place {
    BufferPool::Range vertices, indices, styles;
  };
  void Release(Place& place);
  void Upload(Place& place, const UiDrawList& canvas);

  gpu::Device& device_;
  RenderScene& scene_;
  ProgramStore& programs_;
  TextureStore& textures_;
  BufferPool vertices_, indices_, styles_;
  std::vector<Place> places_;  // by the canvas's slot
};

}  // namespace engine
