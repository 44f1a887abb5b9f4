#pragma once

#include <vector>

#include "engine/render/GeometryStore.h"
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
  ~CanvasPass();

  void Update();  // takes new shapes
  void Prepare(CanvasPlan& plan, const ViewVolume& view);
  void Draw(const CanvasPlan& plan);

 private:
  struct Place {
    uint32_t firstVertex = 0, vertexCount = 0;
    uint32_t firstIndex = 0, indexCount = 0;
    uint32_t firstStyle = 0, styleCount = 0;
  };
  struct Pool {
    gpu::Handle buffer = 0;
    uint32_t elementBytes;
    uint32_t capacity = 0;
    RangeAllocator ranges;
  };
  void Release(Place& place);
  void Fit(Pool& pool, uint32_t& first, uint32_t& count, size_t needed);
  void Upload(Place& place, const UiDrawList& canvas);

  gpu::Device& device_;
  RenderScene& scene_;
  ProgramStore& programs_;
  TextureStore& textures_;
  Pool vertices_{.elementBytes = 28};
  Pool indices_{.elementBytes = 4};
  Pool styles_{.elementBytes = 32};
  std::vector<Place> places_;  // by the canvas's slot
};

}  // namespace engine
