#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Record.h"
#include "engine/math/Types.h"

namespace engine {

enum class FontRole : uint8_t { Regular, Bold, Italic, BoldItalic, Icons };
ENUM_NAMES(FontRole, Regular, Bold, Italic, BoldItalic, Icons)

struct FontFile {
  RECORD(FontFile, "Font");
  FontRole role = FontRole::Regular;
  std::string file;
  bool optional = false;  // for scripts that few need: not missed in the log
};

// A glyph in its place; lengths in parts of the font size.
struct ShapedGlyph {
  uint16_t font = 0;
  uint32_t glyph = 0;
  int character = 0;  // the first one it stands for
  float advance = 0;
  Vec2 offset{0};
};

// The fonts of assets/fonts/Fonts.xml: for each role the first file that has a character is used.
// Files that are missing are named in the log once, and the next one stands in. Main thread.
class Fonts {
 public:
  static Fonts& Get();
  ~Fonts();

  // All on one line; glyphs come from left to right.
  void Shape(std::u32string_view text, FontRole role, std::vector<ShapedGlyph>& glyphs);
  // The icon's glyph by name, see assets/icons/Icons.txt; a box with a question mark for unknown ones.
  ShapedGlyph Icon(std::string_view name);
  bool HasIcon(std::string_view name) const;

  static constexpr float kAscent = 0.95f;      // from the baseline to the top of a line
  static constexpr float kLineHeight = 1.25f;  // for all fonts, so that lines keep their distance

  // Empty when there is none. Any thread.
  static std::string FileOf(uint16_t font);

 private:
  Fonts();
  struct Font;
  int FontFor(char32_t character, FontRole role);
  Font* Load(size_t font);
  std::vector<std::unique_ptr<Font>> fonts_;
  std::map<std::string, char32_t, std::less<>> icons_;
};

}  // namespace engine
