#include "engine/render/TextureStore.h"

#include <bit>

#include "engine/core/Log.h"
#include "engine/render/RenderScene.h"
#include "engine/render/Texture.h"

namespace engine {

TextureStore::TextureStore(gpu::Device& device, RenderScene& scene) : device_(device), scene_(scene) {
  white_ = device_.CreateTexture({.size = {1, 1}});
  const Color32 color;
  device_.WriteTexture(white_, gpu::PixelFormat::Color, 0, -1, {0, 0}, {1, 1}, &color);
}

TextureStore::~TextureStore() {
  for (Entry& entry : entries_) Delete(entry);
  device_.DeleteTexture(white_);
}

void TextureStore::Delete(Entry& entry) {
  device_.DeleteFramebuffer(entry.framebuffer);
  device_.DeleteTexture(entry.texture);
  entry = {};
}

gpu::Handle TextureStore::Find(uint32_t slot) const {
  return slot < entries_.size() && entries_[slot].texture ? entries_[slot].texture : white_;
}

gpu::Handle TextureStore::FramebufferOf(const Texture& target) {
  Entry& entry = entries_[target.RenderSlot()];
  if (!entry.framebuffer) entry.framebuffer = device_.CreateFramebuffer(entry.texture, 0);
  return entry.framebuffer;
}

void TextureStore::UploadPicture(Entry& entry, const Texture& texture) {
  const auto format = texture.Options().isColor ? gpu::PixelFormat::Color : gpu::PixelFormat::Data;
  const Int2 size = entry.size;
  const std::span<const Color32> pixels = texture.Picture().Pixels();
  flipped_.resize(pixels.size());
  for (int row = 0; row < size.y; ++row)
    std::copy_n(pixels.begin() + static_cast<ptrdiff_t>(size.y - 1 - row) * size.x, size.x,
                flipped_.begin() + static_cast<ptrdiff_t>(row) * size.x);
  device_.WriteTexture(entry.texture, format, 0, -1, {0, 0}, size, flipped_.data());
  if (texture.Options().mipmaps) device_.MakeMipmaps(entry.texture);
  if (flipped_.size() > 1 << 20) flipped_ = {};
}

void TextureStore::Upload(Entry& entry, Texture& texture) {
  Int2 size = texture.Size();
  if (std::max(size.x, size.y) > device_.LargestTexture()) {
    Log::Error("[Render] Texture \"{}\" of {} x {} pixels is larger than this graphics card's {}", texture.Name(),
               size.x, size.y, device_.LargestTexture());
    Delete(entry);
    return;
  }
  const TextureOptions& options = texture.Options();
  if (!entry.texture || entry.size != size) {
    Delete(entry);
    gpu::TextureDescription description{.size = size};
    description.format = texture.IsOneChannel() ? gpu::PixelFormat::OneChannel
                         : options.isColor      ? gpu::PixelFormat::Color
                                                : gpu::PixelFormat::Data;
    description.levels = options.mipmaps ? std::bit_width(static_cast<unsigned>(std::max(size.x, size.y))) : 1;
    description.repeats = options.wrap == TextureWrap::Repeat;
    description.isSmooth = options.filter == TextureFilter::Smooth;
    entry.texture = device_.CreateTexture(description);
    entry.size = size;
    texture.TakeChangedRows();
    if (texture.IsTarget()) {
      device_.BindFramebuffer(FramebufferOf(texture), {0, 0}, size);
      device_.Clear(true, Vec4(0), false);
    } else if (texture.IsOneChannel()) {
      device_.WriteTexture(entry.texture, gpu::PixelFormat::OneChannel, 0, -1, {0, 0}, size, texture.Values().data());
    }
  } else if (texture.IsOneChannel()) {
    const Int2 rows = glm::min(texture.TakeChangedRows(), Int2(size.y));
    if (rows.y > rows.x)
      device_.WriteTexture(entry.texture, gpu::PixelFormat::OneChannel, 0, -1, {0, rows.x}, {size.x, rows.y - rows.x},
                           texture.Values().data() + static_cast<size_t>(rows.x) * size.x);
  }
  if (!texture.IsTarget() && !texture.IsOneChannel()) UploadPicture(entry, texture);
}

void TextureStore::Update() {
  if (!scene_.textures.HasNews()) return;
  if (entries_.size() < scene_.textures.Size()) entries_.resize(scene_.textures.Size() + 16);
  scene_.textures.TakeNews([&](uint32_t slot) { Delete(entries_[slot]); },
                           [&](uint32_t slot, Texture& texture) { Upload(entries_[slot], texture); });
}

}  // namespace engine
