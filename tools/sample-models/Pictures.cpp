/*
 * Paints textures pixel by pixel and returns them as PNG bytes. Nameplate lays down a striped
 * ground, then a band, then the lettering; the order counts, since later paint covers or blends
 * into what is there. ConcreteFloor mixes two greys by the sum of three repeating noises, whose
 * fixed seeds give the same floor on each run. Mix does the blending for both.
 */
#include "Pictures.h"

#include <ft2build.h>
#include FT_FREETYPE_H

#include <random>

#include "engine/render/Image.h"

namespace samples {
namespace {

using engine::Color32;
using engine::Image;

const char* const kBoldFont = "/usr/share/fonts/truetype/dejavu/DejaVuSans-Bold.ttf";
const char* const kFont = "/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf";

Color32 Mix(Color32 a, Color32 b, float part) {
  auto mix = [&](uint8_t from, uint8_t to) { return static_cast<uint8_t>(std::lround(from + (to - from) * part)); };
  return {mix(a.r, b.r), mix(a.g, b.g), mix(a.b, b.b), 255};
}

void Fill(Image& image, int x, int y, int width, int height, Color32 colour) {
  for (int row = y; row < y + height; row++) {
    for (int column = x; column < x + width; column++) image.At(column, row) = colour;
  }
}

class Lettering {
 public:
  explicit Lettering(const char* font) {
    if (FT_Init_FreeType(&library_) || FT_New_Face(library_, font, 0, &face_)) {
      throw std::runtime_error(std::string("Could not read the font ") + font);
    }
  }
  // Closing the library also closes the face that was opened with it.
  ~Lettering() { FT_Done_FreeType(library_); }
  Lettering(const Lettering&) = delete;
  Lettering& operator=(const Lettering&) = delete;

  // From the left end of the base line.
  void Draw(Image& image, int x, int y, int height, std::string_view text, Color32 colour) {
    FT_Set_Pixel_Sizes(face_, 0, static_cast<FT_UInt>(height));
    for (char letter : text) {
      // Without the cast a byte above 127 could become a negative code. A letter that can't be
      // loaded is left out and takes no room.
      if (FT_Load_Char(face_, static_cast<unsigned char>(letter), FT_LOAD_RENDER)) continue;
      const FT_GlyphSlot glyph = face_->glyph;
      for (int row = 0; row < static_cast<int>(glyph->bitmap.rows); row++) {
        for (int column = 0; column < static_cast<int>(glyph->bitmap.width); column++) {
          // bitmap_top counts upwards from the base line, rows count downwards.
          Color32& pixel = image.At(x + glyph->bitmap_left + column, y - glyph->bitmap_top + row);
          pixel = Mix(pixel, colour, glyph->bitmap.buffer[row * glyph->bitmap.pitch + column] / 255.0f);
        }
      }
      // The advance is in 64ths of a pixel.
      x += static_cast<int>(glyph->advance.x >> 6);
    }
  }

 private:
  FT_Library library_ = nullptr;
  FT_Face face_ = nullptr;
};

// Values in 0..1 at the corners of a grid that repeats, smooth in between.
class RepeatingNoise {
 public:
  RepeatingNoise(int cells, uint32_t seed) : cells_(cells), corners_(static_cast<size_t>(cells * cells)) {
    std::mt19937 random(seed);
    for (float& corner : corners_) corner = static_cast<float>(random() % 1000) / 999;
  }
  // Takes 0 up to 1 across the picture. With 5 cells, x = 0.95 is 4.75: it lies between corners 4
  // and 5, and Corner turns 5 back into 0, so the right edge meets the left.
  float At(float x, float y) const {
    x *= static_cast<float>(cells_);
    y *= static_cast<float>(cells_);
    int column = static_cast<int>(x), row = static_cast<int>(y);
    float u = glm::smoothstep(0.0f, 1.0f, x - std::floor(x)), v = glm::smoothstep(0.0f, 1.0f, y - std::floor(y));
    return glm::mix(glm::mix(Corner(column, row), Corner(column + 1, row), u),
                    glm::mix(Corner(column, row + 1), Corner(column + 1, row + 1), u), v);
  }

 private:
  float Corner(int column, int row) const {
    return corners_[static_cast<size_t>((row % cells_) * cells_ + column % cells_)];
  }
  int cells_;
  std::vector<float> corners_;
};

}  // namespace

std::vector<uint8_t> Nameplate() {
  constexpr int kWidth = 1024, kHeight = 640;
  const Color32 plate{214, 216, 218}, ink{24, 28, 34}, band{18, 66, 110}, white{255, 255, 255};
  Image image(kWidth, kHeight, plate);
  for (int y = 0; y < kHeight; y++) {  // brushed along its length
    // A shade from 0 to 12 + 6 = 18 that jumps from row to row, so a row goes at most 30 % of the
    // way to the darker grey.
    uint8_t shade = static_cast<uint8_t>((y * 7919 % 13) + (y * 104729 % 7));
    Fill(image, 0, y, kWidth, 1, Mix(plate, {150, 152, 155}, shade / 60.0f));
  }
  Fill(image, 0, 0, kWidth, 130, band);

  Lettering bold(kBoldFont), plain(kFont);
  bold.Draw(image, 50, 88, 64, "GEAR UNIT  ZG 2-180", white);
  const std::pair<const char*, const char*> lines[] = {{"Power", "18.5 kW"},    {"Speed", "1480 / 149 rpm"},
                                                       {"Ratio", "9.95"},       {"Torque", "1190 Nm"},
                                                       {"Oil", "VG 220, 14 l"}, {"Mass", "212 kg"}};
  for (int i = 0; i < 6; i++) {
    // Two columns, three rows: i = 3 gives x = 540 and y = 355.
    int x = 50 + i % 2 * 490, y = 225 + i / 2 * 130;
    plain.Draw(image, x, y, 30, lines[i].first, {70, 76, 84});
    bold.Draw(image, x, y + 48, 44, lines[i].second, ink);
    Fill(image, x, y + 64, 430, 3, {120, 124, 130});
  }
  return image.EncodePng();
}

std::vector<uint8_t> ConcreteFloor() {
  constexpr int kSize = 512;
  const RepeatingNoise clouds(5, 1), patches(17, 2), grain(256, 3);
  Image image(kSize, kSize);
  for (int y = 0; y < kSize; y++) {
    for (int x = 0; x < kSize; x++) {
      float u = static_cast<float>(x) / kSize, v = static_cast<float>(y) / kSize;
      // The weights add up to 1, so the shade stays within 0..1 as the noises do.
      float shade = 0.5f * clouds.At(u, v) + 0.3f * patches.At(u, v) + 0.2f * grain.At(u, v);
      image.At(x, y) = Mix({138, 141, 142}, {172, 174, 173}, shade);
    }
  }
  for (int i = 0; i < kSize; i++) {  // the joint between two slabs
    // Two pixels along the top and left edges; when the picture is laid side by side there is one
    // joint between neighbours.
    for (int j : {0, 1}) image.At(i, j) = image.At(j, i) = {104, 106, 107, 255};
  }
  return image.EncodePng();
}

}  // namespace samples
