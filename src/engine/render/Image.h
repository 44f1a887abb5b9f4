#pragma once

#include <cstdint>
#include <filesystem>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Types.h"
#include "engine/render/Color32.h"

namespace engine {

// A picture in memory, rows from the top down. Any thread.
class Image {
 public:
  Image() = default;
  Image(int width, int height, Color32 fill = {0, 0, 0, 0});
  Image(int width, int height, std::vector<Color32> pixels);

  // PNG, JPEG, BMP or TGA. An empty image when it can't be read; `fault` then says why.
  static Image Load(const std::filesystem::path& file, std::string* fault = nullptr);
  static Image Decode(std::span<const uint8_t> bytes, std::string* fault = nullptr);

  bool SavePng(const std::filesystem::path& file) const;  // false when it can't be written
  std::vector<uint8_t> EncodePng() const;
  std::vector<uint8_t> EncodeJpeg(int quality = 90) const;

  int Width() const { return width_; }
  int Height() const { return height_; }
  bool IsEmpty() const { return pixels_.empty(); }
  std::span<const Color32> Pixels() const { return pixels_; }
  std::span<Color32> Pixels() { return pixels_; }
  Color32& At(int x, int y) { return pixels_[static_cast<size_t>(y) * width_ + x]; }
  Color32 At(int x, int y) const { return pixels_[static_cast<size_t>(y) * width_ + x]; }

 private:
  int width_ = 0;
  int height_ = 0;
  std::vector<Color32> pixels_;
};

}  // namespace engine
