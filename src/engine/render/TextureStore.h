#pragma once

#include <vector>

#include "engine/render/Color32.h"
#include "engine/render/gl/Device.h"

namespace engine {

class RenderScene;
class Texture;

// The graphics card's copies of all textures.
class TextureStore {
 public:
  TextureStore(gpu::Device& device, RenderScene& scene);
  ~TextureStore();

  void Update();
  gpu::Handle Find(uint32_t slot) const;  // white for none
  gpu::Handle White() const { return white_; }
  gpu::Handle FramebufferOf(const Texture& target);  // to draw finished pictures into

 private:
  struct Entry {
    gpu::Handle texture = 0;
    gpu::Handle framebuffer = 0;
    Int2 size{0};
  };
  void Delete(Entry& entry);
  void Upload(Entry& entry, Texture& texture);
  void UploadPicture(Entry& entry, const Texture& texture);

  gpu::Device& device_;
  RenderScene& scene_;
  gpu::Handle white_;
  std::vector<Entry> entries_;  // by the texture's slot
  std::vector<Color32> flipped_;
};

}  // namespace engine
