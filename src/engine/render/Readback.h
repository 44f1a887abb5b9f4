#pragma once

#include <memory>
#include <mutex>
#include <vector>

#include "engine/core/Clock.h"
#include "engine/core/Tasks.h"
#include "engine/render/gl/Device.h"
#include "engine/render/Image.h"

namespace engine {

// A picture on its way from the graphics card. Let go of it soon: its memory is used for the next one.
class Readback {
 public:
  bool IsReady();  // main thread
  // Any thread, once it is ready. Opaque; empty when the renderer has ended meanwhile.
  Image ToImage() const;

 private:
  friend class ReadbackPool;
  void Release();

  gpu::Device* device_ = nullptr;
  gpu::Handle buffer_ = 0;
  gpu::Fence fence_ = nullptr;
  Int2 size_{0};
  Stopwatch sinceUse_;
  mutable std::mutex mutex_;  // keeps the pixels mapped while they are copied
  std::byte* pixels_ = nullptr;
};

// The renderer's buffers for Readbacks. Main thread.
class ReadbackPool {
 public:
  explicit ReadbackPool(gpu::Device& device) : device_(device) {}
  ~ReadbackPool();

  std::shared_ptr<Readback> Start(gpu::Handle framebuffer, Int2 size);
  Job<void> Reserve(Int2 size, int count);  // see Renderer::ReserveReadbacks
  void Trim();                              // frees those that have not been needed for a while

 private:
  std::shared_ptr<Readback> FindOrMake(Int2 size);

  gpu::Device& device_;
  std::vector<std::shared_ptr<Readback>> all_;  // free while nobody else holds them
};

}  // namespace engine
