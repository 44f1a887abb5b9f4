#pragma once

#include <deque>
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

  // New large pictures come in slices over several calls, of `budget` bytes each. Until one is there a coarse
  // copy of it, or what the texture showed before, stands in.
  void Update(size_t budget);
  size_t PendingBytes() const;
  gpu::Handle Find(uint32_t slot) const;  // white for none
  // Another one whenever its picture has changed.
  uint64_t VersionOf(uint32_t slot) const { return slot < entries_.size() ? entries_[slot].version : 0; }
  void MarkDrawn(uint32_t slot) { entries_[slot].version = ++lastVersion_; }  // a target's picture has changed
  gpu::Handle White() const { return white_; }
  gpu::Handle FramebufferOf(const Texture& target);  // to draw finished pictures into

 private:
  struct Entry {
    gpu::Handle texture = 0;
    gpu::Handle framebuffer = 0;
    Int2 size{0};
    uint64_t version = 0;
  };
  struct Arrival {  // a picture on its way
    uint32_t slot = UINT32_MAX;
    gpu::Handle texture = 0;
    Int2 size{0};
    int rows = 0;  // that are there
  };
  void Remove(uint32_t slot);
  void Delete(Entry& entry);
  gpu::Handle Create(const Texture& texture, Int2 size);
  void Upload(uint32_t slot, Texture& texture, size_t& budget);
  void UploadTarget(Entry& entry, const Texture& texture);
  void UploadValues(Entry& entry, Texture& texture);
  void UploadPicture(Entry& entry, const Texture& texture);
  void UploadCoarse(Entry& entry, const Texture& texture);
  void WriteRows(gpu::Handle to, const Texture& texture, int first, int count);
  void StartArrival();
  size_t Continue(Arrival& arrival, size_t budget);

  gpu::Device& device_;
  RenderScene& scene_;
  gpu::Handle white_;
  std::vector<Entry> entries_;  // by the texture's slot
  uint64_t lastVersion_ = 0;
  std::deque<uint32_t> waiting_;  // slots of large pictures
  Arrival arrival_;
  std::vector<Color32> flipped_;
};

}  // namespace engine
