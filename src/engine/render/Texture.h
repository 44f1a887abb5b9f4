#pragma once

#include <filesystem>
#include <memory>
#include <span>
#include <string>

#include "engine/core/Object.h"
#include "engine/render/Image.h"

namespace engine {

enum class TextureWrap : uint8_t { Repeat, Clamp };
enum class TextureFilter : uint8_t { Smooth, Nearest };

struct TextureOptions {
  bool isColor = true;  // false for values that are no colours: normals, roughness, masks
  bool mipmaps = true;
  TextureWrap wrap = TextureWrap::Repeat;
  TextureFilter filter = TextureFilter::Smooth;
};

// A picture for materials and the interface. Its pixels stay readable here.
class Texture : public Object {
 public:
  Texture(std::string name, Image image, TextureOptions options = {});
  // One channel, e.g. distance fields; all zero at first. Without mipmaps.
  static std::shared_ptr<Texture> OneChannel(std::string name, Int2 size);
  // A picture that cameras draw into. Reads black and transparent until then.
  static std::shared_ptr<Texture> Target(std::string name, Int2 size);
  // A file that can't be read is logged, and gives a checkerboard.
  static std::shared_ptr<Texture> Load(const std::filesystem::path& file, TextureOptions options = {});
  static const std::shared_ptr<Texture>& Missing();  // that checkerboard
  ~Texture() override;

  const std::string& Name() const { return name_; }
  void SetName(std::string name) { name_ = std::move(name); }
  Int2 Size() const { return size_; }
  const TextureOptions& Options() const { return options_; }
  bool IsTarget() const { return kind_ == Kind::Target; }
  bool IsOneChannel() const { return kind_ == Kind::OneChannel; }

  const Image& Picture() const { return image_; }              // empty for one channel and targets
  std::span<const uint8_t> Values() const { return values_; }  // of one channel, rows from the bottom up
  void SetImage(Image image);                                  // also of another size
  // Replaces a part; rows from the top down, one byte a pixel. Only for one channel.
  void SetRegion(Int2 corner, Int2 size, std::span<const uint8_t> values);
  void Resize(Int2 size);  // only for targets; the content is lost

  uint32_t RenderSlot() const { return slot_; }  // the renderer's number for it
  // Rows of one channel that changed since the last call: the first, and one past the last.
  Int2 TakeChangedRows() { return std::exchange(changedRows_, Int2(INT32_MAX, 0)); }

 private:
  enum class Kind : uint8_t { Color, OneChannel, Target };
  Texture(std::string name, Kind kind, Int2 size, TextureOptions options);

  std::string name_;
  Kind kind_;
  Int2 size_{0};
  TextureOptions options_;
  Image image_;
  std::vector<uint8_t> values_;
  Int2 changedRows_{0, INT32_MAX};
  uint32_t slot_;
};

}  // namespace engine
