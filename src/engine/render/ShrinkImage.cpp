/*
 * Shrinks a picture by averaging square blocks of its pixels, one block for each pixel of the
 * result.
 */
#include "engine/render/ShrinkImage.h"

#include <algorithm>

namespace engine {

namespace {

Color32 AverageOf(const Image& picture, int left, int top, int right, int bottom) {
  glm::ivec4 sum(0);
  for (int y = top; y < bottom; ++y)
    for (int x = left; x < right; ++x) {
      const Color32 pixel = picture.At(x, y);
      sum += glm::ivec4(pixel.r, pixel.g, pixel.b, pixel.a);
    }
  // Whole-number division rounds down: 254 and 255 average to 254.
  sum /= (right - left) * (bottom - top);
  return {static_cast<uint8_t>(sum.r), static_cast<uint8_t>(sum.g), static_cast<uint8_t>(sum.b),
          static_cast<uint8_t>(sum.a)};
}

}  // namespace

Image ShrinkImage(Image picture, int longestSide) {
  // Rounded up, so that the longer side fits: 1000 with a limit of 256 gives (1000 + 255) / 256 =
  // 4, hence 250 pixels. longestSide must be above 0.
  const int factor = (std::max(picture.Width(), picture.Height()) + longestSide - 1) / longestSide;
  if (factor <= 1) return picture;
  // A side shorter than the factor still keeps one pixel; its block is then cut at the picture's
  // edge.
  Image small(std::max(picture.Width() / factor, 1), std::max(picture.Height() / factor, 1));
  for (int y = 0; y < small.Height(); ++y)
    for (int x = 0; x < small.Width(); ++x)
      small.At(x, y) = AverageOf(picture, x * factor, y * factor, std::min((x + 1) * factor, picture.Width()),
                                 std::min((y + 1) * factor, picture.Height()));
  return small;
}

}  // namespace engine
