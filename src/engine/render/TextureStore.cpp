/*
 * Keeps the graphics card's textures in step with the scene's, within a budget of bytes for each
 * update. Update first handles removed and changed textures: small pictures, targets and single
 * channels go up at once, while a large picture usually joins a queue. The budget that is left
 * then feeds the queue, one picture at a time and a few rows after another, into a separate
 * texture that replaces the shown one when complete. Entries are indexed by render slot.
 */
#include "engine/render/TextureStore.h"

#include <bit>

#include "engine/core/Log.h"
#include "engine/render/RenderScene.h"
#include "engine/render/Texture.h"

namespace engine {

namespace {

constexpr size_t kSmall = 1 << 20;  // bytes of a picture that goes up at once
constexpr int kCoarseSide = 128;
constexpr int kPixelsInBatch = 1 << 16;  // a buffer for more would cost more in page faults than it saves

gpu::PixelFormat FormatOf(const Texture& texture) {
  if (texture.IsOneChannel()) return gpu::PixelFormat::OneChannel;
  return texture.Options().isColor ? gpu::PixelFormat::Color : gpu::PixelFormat::Data;
}

size_t BytesOf(const Texture& texture) {
  return texture.Picture().Pixels().size_bytes();
}

}  // namespace

TextureStore::TextureStore(gpu::Device& device, RenderScene& scene) : device_(device), scene_(scene) {
  white_ = device_.CreateTexture({.size = {1, 1}});
  const Color32 color;
  device_.WriteTexture(white_, gpu::PixelFormat::Color, 0, -1, {0, 0}, {1, 1}, &color);
}

TextureStore::~TextureStore() {
  for (Entry& entry : entries_) Delete(entry);
  device_.DeleteTexture(arrival_.texture);
  device_.DeleteTexture(white_);
}

// A slot can be in three places: shown, waiting and arriving. It has to leave them all, since
// StartArrival and Continue use the slot's texture without checking that it exists.
void TextureStore::Remove(uint32_t slot) {
  Delete(entries_[slot]);
  std::erase(waiting_, slot);
  if (arrival_.slot != slot) return;
  device_.DeleteTexture(arrival_.texture);
  arrival_ = {};
}

// Resets the entry too, so that no handle outlives what it named and the next use starts afresh.
void TextureStore::Delete(Entry& entry) {
  device_.DeleteFramebuffer(entry.framebuffer);
  device_.DeleteTexture(entry.texture);
  entry = {};
}

gpu::Handle TextureStore::Find(uint32_t slot) const {
  // White stands in for a slot that is beyond the table or has no texture on the card.
  return slot < entries_.size() && entries_[slot].texture ? entries_[slot].texture : white_;
}

gpu::Handle TextureStore::FramebufferOf(const Texture& target) {
  Entry& entry = entries_[target.RenderSlot()];
  // Made at first use, so the entry's texture must exist by then. Delete drops both together, and
  // a resized target gets a new one.
  if (!entry.framebuffer) entry.framebuffer = device_.CreateFramebuffer(entry.texture, 0);
  return entry.framebuffer;
}

gpu::Handle TextureStore::Create(const Texture& texture, Int2 size) {
  const TextureOptions& options = texture.Options();
  gpu::TextureDescription description{.size = size, .format = FormatOf(texture)};
  // Enough levels to halve the longer side down to 1: a picture of 1000 x 600 gets 10.
  description.levels = options.mipmaps ? std::bit_width(static_cast<unsigned>(std::max(size.x, size.y))) : 1;
  description.repeats = options.wrap == TextureWrap::Repeat;
  description.isSmooth = options.filter == TextureFilter::Smooth;
  return device_.CreateTexture(description);
}

void TextureStore::UploadTarget(Entry& entry, const Texture& texture) {
  // At an unchanged size the texture is kept, along with what was drawn into it.
  if (entry.texture && entry.size == texture.Size()) return;
  Delete(entry);
  entry.size = texture.Size();
  entry.texture = Create(texture, entry.size);
  // FramebufferOf looks the entry up again by slot, so its texture has to be set before this. The
  // clearing gives the new target a defined content.
  device_.BindFramebuffer(FramebufferOf(texture), {0, 0}, entry.size);
  device_.Clear(true, Vec4(0), false);
}

void TextureStore::UploadValues(Entry& entry, Texture& texture) {
  const Int2 size = texture.Size();
  // Limits the range to the height. The initial range becomes all rows, and the one left after a
  // take becomes {height, 0}, which is empty and sends nothing.
  Int2 rows = glm::min(texture.TakeChangedRows(), Int2(size.y));
  if (!entry.texture) {
    entry.texture = Create(texture, entry.size = size);
    // A new texture needs every row, whatever has changed.
    rows = {0, size.y};
  }
  if (rows.y > rows.x)
    device_.WriteTexture(entry.texture, gpu::PixelFormat::OneChannel, 0, -1, {0, rows.x}, {size.x, rows.y - rows.x},
                         texture.Values().data() + static_cast<size_t>(rows.x) * size.x);
}

// Pictures ---------------------------------------------------------------------------------------

// Rows from the bottom up, as the card has them.
void TextureStore::WriteRows(gpu::Handle to, const Texture& texture, int first, int count) {
  const Int2 size = texture.Size();
  const std::span<const Color32> pixels = texture.Picture().Pixels();
  // A width of 4096 gives batches of 16 rows; a picture wider than a batch still goes up row by
  // row.
  const int batch = std::max(kPixelsInBatch / size.x, 1);
  for (const int end = first + count; first < end; first += batch) {
    const int rows = std::min(batch, end - first);
    flipped_.resize(static_cast<size_t>(size.x) * rows);
    // The picture starts at the top: in one 100 high, row 0 on the card comes from row 99.
    for (int row = 0; row < rows; ++row)
      std::copy_n(pixels.begin() + static_cast<ptrdiff_t>(size.y - 1 - first - row) * size.x, size.x,
                  flipped_.begin() + static_cast<ptrdiff_t>(row) * size.x);
    device_.WriteTexture(to, FormatOf(texture), 0, -1, {0, first}, {size.x, rows}, flipped_.data());
  }
}

void TextureStore::UploadPicture(Entry& entry, const Texture& texture) {
  if (!entry.texture || entry.size != texture.Size()) {
    Delete(entry);
    entry.texture = Create(texture, entry.size = texture.Size());
  }
  WriteRows(entry.texture, texture, 0, entry.size.y);
  // One counter serves the whole store, so new content gets a higher version than any before it.
  entry.version = ++lastVersion_;
  if (texture.Options().mipmaps) device_.MakeMipmaps(entry.texture);
}

void TextureStore::UploadCoarse(Entry& entry, const Texture& texture) {
  const Int2 size = texture.Size();
  // A picture of 4096 x 2048 gets a step of 32 and becomes 128 x 64. A very thin one keeps at
  // least one pixel across.
  const int step = std::max(std::max(size.x, size.y) / kCoarseSide, 1);
  const Int2 coarse = glm::max(size / step, Int2(1));
  std::vector<Color32> pixels;
  // Goes from the last row to the first, as this write bypasses WriteRows and its turning over.
  for (int y = coarse.y - 1; y >= 0; --y)
    for (int x = 0; x < coarse.x; ++x) pixels.push_back(texture.Picture().At(x * step, y * step));
  // The entry keeps the coarse size, by which Upload can tell that the full picture isn't shown
  // yet.
  entry.texture = Create(texture, entry.size = coarse);
  entry.version = ++lastVersion_;
  device_.WriteTexture(entry.texture, FormatOf(texture), 0, -1, {0, 0}, coarse, pixels.data());
  if (texture.Options().mipmaps) device_.MakeMipmaps(entry.texture);
}

void TextureStore::Upload(uint32_t slot, Texture& texture, size_t& budget) {
  Entry& entry = entries_[slot];
  const Int2 size = texture.Size();
  if (std::max(size.x, size.y) > device_.LargestTexture()) {
    Log::Error("[Render] Texture \"{}\" of {} x {} pixels is larger than this graphics card's {}", texture.Name(),
               size.x, size.y, device_.LargestTexture());
    // Takes away an earlier, smaller version as well, so Find falls back to white.
    return Remove(slot);
  }
  if (texture.IsTarget()) return UploadTarget(entry, texture);
  if (texture.IsOneChannel()) return UploadValues(entry, texture);
  const size_t bytes = BytesOf(texture);
  // True if the picture is on the card at its full size and isn't arriving just now.
  const bool isShown = entry.texture && entry.size == size && arrival_.slot != slot;
  if (bytes <= kSmall || (isShown && bytes <= budget)) {
    UploadPicture(entry, texture);
    // Stops at zero, as an unsigned budget would wrap round to a huge one. Small pictures go up
    // even when nothing is left.
    budget -= std::min(budget, bytes);
    return;
  }
  // A texture already on the card stays visible until the new picture is complete.
  if (!entry.texture) UploadCoarse(entry, texture);
  // Several changes need only one place in the queue. A picture that changes while arriving queues
  // again, since the rows already sent may be outdated.
  if (std::find(waiting_.begin(), waiting_.end(), slot) == waiting_.end()) waiting_.push_back(slot);
}

// Large pictures ---------------------------------------------------------------------------------

void TextureStore::StartArrival() {
  arrival_ = {.slot = waiting_.front()};
  waiting_.pop_front();
  const Texture& texture = *scene_.textures[arrival_.slot];
  // The size is noted so that Continue can notice if the picture changes it on the way.
  arrival_.texture = Create(texture, arrival_.size = texture.Size());
}

// The number of bytes that went up.
size_t TextureStore::Continue(Arrival& arrival, size_t budget) {
  const Texture& texture = *scene_.textures[arrival.slot];
  if (texture.Size() != arrival.size) {  // changed meanwhile, and waits again
    device_.DeleteTexture(arrival.texture);
    arrival = {};
    return 0;
  }
  const size_t rowBytes = arrival.size.x * sizeof(Color32), rowsLeft = arrival.size.y - arrival.rows;
  // At least one row goes up, however small the budget, so a wide picture still gets ahead. At
  // 4096 pixels a row takes 16,384 bytes, and a budget of 1,000,000 allows 61 rows.
  const auto count = static_cast<int>(std::min(rowsLeft, std::max<size_t>(budget / rowBytes, 1)));
  WriteRows(arrival.texture, texture, arrival.rows, count);
  arrival.rows += count;
  if (arrival.rows == arrival.size.y) {
    if (texture.Options().mipmaps) device_.MakeMipmaps(arrival.texture);
    Entry& entry = entries_[arrival.slot];
    // The former texture goes only now that its successor is whole. The entry then takes over the
    // arrival's handle, which is why the arrival is reset without deleting it.
    Delete(entry);
    entry = {.texture = arrival.texture, .size = arrival.size, .version = ++lastVersion_};
    arrival = {};
  }
  return rowBytes * count;
}

void TextureStore::Update(size_t budget) {
  // Has to come before the news, as Remove and Upload index the entries without a check. The 16
  // spare ones save growing for each new texture.
  if (entries_.size() < scene_.textures.Size()) entries_.resize(scene_.textures.Size() + 16);
  scene_.textures.TakeNews([&](uint32_t slot) { Remove(slot); },
                           [&](uint32_t slot, Texture& texture) { Upload(slot, texture, budget); });
  // Finishing one picture lets the next start in the same update, as long as budget remains.
  while (budget > 0 && (arrival_.texture || !waiting_.empty())) {
    if (!arrival_.texture) StartArrival();
    budget -= std::min(budget, Continue(arrival_, budget));
  }
}

size_t TextureStore::PendingBytes() const {
  size_t bytes = 0;
  for (uint32_t slot : waiting_)
    if (const Texture* texture = scene_.textures[slot]) bytes += BytesOf(*texture);
  // Of the arriving picture only the rows still to come count.
  if (arrival_.texture) bytes += sizeof(Color32) * arrival_.size.x * (arrival_.size.y - arrival_.rows);
  return bytes;
}

}  // namespace engine
