#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/ui/Fonts.h"

namespace engine {

// A text with its tags read and its glyphs chosen: what doesn't depend on the room there is.
// Tags: <b>, <i>, <color=red|#RRGGBB[AA]>, <size=30|120%>, each with its end, and <br>. Anything else
// in angle brackets is text.
class ShapedText {
 public:
  struct Style {
    float size = 30;
    bool bold = false;
    bool italic = false;
    bool hasTags = true;
    char32_t cover = 0;  // shown in place of every character: for passwords
  };
  ShapedText() = default;
  ShapedText(std::string_view text, const Style& style);

  struct Span {  // of characters that look alike
    float size;
    FontRole role;
    std::optional<Color> color;
  };
  struct Glyph {
    ShapedGlyph shape;
    int span;
  };

  const std::u32string& Characters() const { return characters_; }  // without tags
  const std::vector<Glyph>& Glyphs() const { return glyphs_; }      // by character within each line
  const Span& SpanOf(int character) const { return spans_[spanOf_[character]]; }
  const Span& SpanAt(int span) const { return spans_[span]; }
  float Advance(int character) const { return advances_[character]; }
  float Size() const { return size_; }
  float WidestWord() const;

 private:
  void ReadTags(std::string_view text, const Style& style);
  void Shape();

  float size_ = 30;
  std::u32string characters_;
  std::vector<uint16_t> spanOf_;  // for each character
  std::vector<Span> spans_;
  std::vector<Glyph> glyphs_;
  std::vector<float> advances_;
};

enum class TextOverflow : uint8_t { Show, Ellipsis };
ENUM_NAMES(TextOverflow, Show, Ellipsis)

// The text broken into lines. x from the left of the room, y down from its top.
struct TextLines {
  struct Room {
    float width = 1e9f;
    float height = 1e9f;
    bool wrap = true;
    TextOverflow overflow = TextOverflow::Show;
    float lineSpacing = 1;
  };
  struct Line {
    int first = 0, end = 0;  // characters
    float top = 0, height = 0, baseline = 0, width = 0;
    bool isCut = false;  // "…" follows
  };
  TextLines() = default;
  TextLines(const ShapedText& text, const Room& room);

  std::vector<Line> lines;  // at least one
  Vec2 size{0};
  int LineOf(int character) const;

 private:
  void Cut(const ShapedText& text, const Room& room);
};

// UTF-8 and back; what is no UTF-8 becomes U+FFFD.
std::u32string ToCharacters(std::string_view text);
std::string ToText(std::u32string_view characters);

}  // namespace engine
