/*
 * Holds the readable side of a texture: its pixels or values, its size and its options. Each
 * texture takes a slot in the RenderScene's list when it is made and gives it back at its end.
 * Later changes alter only the memory here and report the slot, from which TextureStore learns
 * what to send to the graphics card.
 */
#include "engine/render/Texture.h"

#include "engine/core/Log.h"
#include "engine/core/Tasks.h"
#include "engine/render/RenderScene.h"
#include "engine/scene/Assets.h"

namespace engine {

ASSET(Texture, [](const std::string& name) { return Texture::Load(Assets::Folder() / name); });

Texture::Texture(std::string name, Kind kind, Int2 size, TextureOptions options)
    : name_(std::move(name)), kind_(kind), size_(glm::max(size, Int2(1))), options_(options) {
  slot_ = RenderScene::Get().textures.Add(this);
}

Texture::Texture(std::string name, Image image, TextureOptions options)
    : Texture(std::move(name), Kind::Color, {image.Width(), image.Height()}, options) {
  // An empty picture becomes a single pixel, which matches the least size that the other
  // constructor allows.
  image_ = image.IsEmpty() ? Image(1, 1) : std::move(image);
}

Texture::~Texture() {
  RenderScene::Get().textures.Remove(slot_);
  // Giving a panorama's memory back to the system takes longer than a frame.
  constexpr int64_t kManyPixels = 8'000'000;
  // A picture of 4096 x 2048 has 8,388,608 pixels and goes to a job; one of 2048 x 2048 is freed
  // right here. So is any picture once jobs are ending.
  if (int64_t{image_.Width()} * image_.Height() < kManyPixels || AreJobsEnding()) return;
  // The shared pointer lets the job be copied without copying the pixels, which are freed inside
  // the job with the local image.
  StartJob([image = std::make_shared<Image>(std::move(image_))] { const Image freed = std::move(*image); });
}

std::shared_ptr<Texture> Texture::OneChannel(std::string name, Int2 size) {
  const TextureOptions options{.isColor = false, .mipmaps = false, .wrap = TextureWrap::Clamp};
  // The constructor is private, which rules out make_shared.
  std::shared_ptr<Texture> texture(new Texture(std::move(name), Kind::OneChannel, size, options));
  // Uses the stored size, which is at least 1 x 1, and not the one asked for.
  texture->values_.resize(static_cast<size_t>(texture->size_.x) * texture->size_.y);
  return texture;
}

std::shared_ptr<Texture> Texture::Target(std::string name, Int2 size) {
  const TextureOptions options{.mipmaps = false, .wrap = TextureWrap::Clamp};
  return std::shared_ptr<Texture>(new Texture(std::move(name), Kind::Target, size, options));
}

std::shared_ptr<Texture> Texture::Load(const std::filesystem::path& file, TextureOptions options) {
  std::string fault;
  Image image = Image::Load(file, &fault);
  if (image.IsEmpty()) {
    Log::Error("[Render] The picture {} can't be shown: {}", file.string(), fault);
    // Works on a copy of the checkerboard, so the texture has its own name and options.
    image = Missing()->Picture();
  }
  return std::make_shared<Texture>(file.stem().string(), std::move(image), options);
}

const std::shared_ptr<Texture>& Texture::Missing() {
  static const auto texture = [] {
    Image image(64, 64);
    for (int y = 0; y < 64; ++y)
      for (int x = 0; x < 64; ++x)
        image.At(x, y) = (x / 8 + y / 8) % 2 ? Color32{255, 0, 150, 255} : Color32{60, 60, 60, 255};
    return std::make_shared<Texture>("Missing", std::move(image), TextureOptions{.filter = TextureFilter::Nearest});
  }();
  return texture;
}

void Texture::SetImage(Image image) {
  assert(kind_ == Kind::Color);
  // An empty image changes nothing, and the former picture stays.
  if (image.IsEmpty()) return;
  // The size must be read before the image is moved away.
  size_ = {image.Width(), image.Height()};
  image_ = std::move(image);
  RenderScene::Get().textures.Changed(slot_);
}

void Texture::SetRegion(Int2 corner, Int2 size, std::span<const uint8_t> values) {
  const bool fits = corner.x >= 0 && corner.y >= 0 && size.x >= 0 && size.y >= 0 && corner.x + size.x <= size_.x &&
                    corner.y + size.y <= size_.y && values.size() >= static_cast<size_t>(size.x) * size.y;
  assert(kind_ == Kind::OneChannel && fits);
  if (!fits) return;
  // Turns the rows over, as values_ starts at the bottom. In a texture 10 high with corner.y = 2,
  // the first row given lands in stored row 7.
  for (int row = 0; row < size.y; ++row)
    std::copy_n(values.begin() + static_cast<size_t>(row) * size.x, size.x,
                values_.begin() + static_cast<size_t>(size_.y - 1 - corner.y - row) * size_.x + corner.x);
  // For that example with 3 rows the range is 5 to 8, the end not included.
  const int first = size_.y - corner.y - size.y;
  // One range covers all changes since the last upload, along with any rows between them.
  changedRows_ = {std::min(changedRows_.x, first), std::max(changedRows_.y, first + size.y)};
  RenderScene::Get().textures.Changed(slot_);
}

void Texture::Resize(Int2 size) {
  assert(kind_ == Kind::Target);
  size_ = glm::max(size, Int2(1));
  RenderScene::Get().textures.Changed(slot_);
}

}  // namespace engine
