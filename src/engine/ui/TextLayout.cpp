/*
 * Turns marked-up UTF-8 into positioned lines in two stages. ShapedText reads the tags into
 * characters and spans, then shapes these into glyphs and one advance for each character.
 * TextLines uses the advances to break the text for a given room and, with Ellipsis overflow, cuts
 * what doesn't fit. Both stages refer to characters by their index in the text without tags, so
 * spans, advances, glyphs and lines fit together.
 */
#include "engine/ui/TextLayout.h"

#include "engine/data/HexColor.h"
#include "engine/data/Text.h"

namespace engine {
namespace {

constexpr float kEllipsisWidth = 0.85f;  // of the font size: room enough in every font

std::optional<Color> ParseColor(std::string_view text) {
  if (const std::optional<Color> color = ParseHexColor(text)) return color;
  static constexpr std::pair<std::string_view, Color> kNames[] = {
      {"red", {1, 0.25f, 0.25f, 1}},    {"green", {0.3f, 0.85f, 0.4f, 1}}, {"blue", {0.35f, 0.6f, 1, 1}},
      {"yellow", {1, 0.9f, 0.2f, 1}},   {"orange", {1, 0.6f, 0.2f, 1}},    {"purple", {0.75f, 0.45f, 1, 1}},
      {"cyan", {0.3f, 0.9f, 0.95f, 1}}, {"magenta", {1, 0.4f, 0.9f, 1}},   {"white", {1, 1, 1, 1}},
      {"black", {0, 0, 0, 1}},          {"grey", {0.6f, 0.6f, 0.6f, 1}},   {"gray", {0.6f, 0.6f, 0.6f, 1}},
  };
  for (const auto& [name, color] : kNames)
    if (name == text) return color;
  return std::nullopt;
}

// Scripts that break between any two characters.
bool IsWide(char32_t c) {
  // Takes in kana, CJK ideographs and Hangul syllables.
  return c >= 0x2E80 && c < 0xFB00;
}

// Whether a line may end after character i. A wide character also allows a break before itself,
// hence the look at the next one. 0x200B is the zero width space.
bool BreaksAfter(const std::u32string& text, int i) {
  const char32_t c = text[i];
  return c == ' ' || c == '\t' || c == '-' || c == '/' || c == '\\' || c == 0x200B || c == U'–' || c == U'—' ||
         IsWide(c) || (i + 1 < static_cast<int>(text.size()) && IsWide(text[i + 1]));
}

// For a size, the number is either absolute or, with isPart, a factor: "120%" is kept as 1.2.
struct Tag {
  enum Kind { Break, Bold, Italic, Color, Size } kind;
  bool ends = false;
  engine::Color color;
  float size = 0;
  bool isPart = false;  // of the size around it
};

// None for what is no tag of ours: it shows as text.
std::optional<Tag> ParseTag(std::string_view text) {
  if (text == "br" || text == "br/") return Tag{Tag::Break};
  const bool ends = text.starts_with('/');
  if (ends) text.remove_prefix(1);
  if (text == "b") return Tag{Tag::Bold, ends};
  if (text == "i") return Tag{Tag::Italic, ends};
  // End tags carry no value, so "/color" is one and "/color=red" shows as text.
  if (ends) {
    if (text == "color") return Tag{Tag::Color, true};
    if (text == "size") return Tag{Tag::Size, true};
    return std::nullopt;
  }
  const size_t equals = text.find('=');
  if (equals == text.npos) return std::nullopt;
  const std::string_view name = text.substr(0, equals);
  std::string_view value = text.substr(equals + 1);
  // The quotes have to match, and a lone quote is left as it is.
  if (value.size() > 1 && (value.front() == '"' || value.front() == '\'') && value.back() == value.front())
    value = value.substr(1, value.size() - 2);
  if (name == "color") {
    const std::optional<engine::Color> color = ParseColor(value);
    return color ? std::optional(Tag{.kind = Tag::Color, .color = *color}) : std::nullopt;
  }
  if (name != "size") return std::nullopt;
  const bool isPart = value.ends_with('%');
  const std::optional<float> size = ParseFloat(isPart ? value.substr(0, value.size() - 1) : value);
  // Written as !(x > 0) so that NaN is refused too.
  if (!size || !(*size > 0) || *size > 10000) return std::nullopt;
  return Tag{.kind = Tag::Size, .size = isPart ? *size / 100 : *size, .isPart = isPart};
}

}  // namespace

std::u32string ToCharacters(std::string_view text) {
  std::u32string characters;
  characters.reserve(text.size());
  for (size_t i = 0; i < text.size();) {
    const auto lead = static_cast<uint8_t>(text[i]);
    // 0x80 to 0xC1 can't begin a valid sequence, and from 0xF5 on the result would lie beyond
    // U+10FFFF; both get length 0.
    const int length = lead < 0x80 ? 1 : lead < 0xC2 ? 0 : lead < 0xE0 ? 2 : lead < 0xF0 ? 3 : lead < 0xF5 ? 4 : 0;
    // The shift leaves the payload bits of the lead: for C3 A9 the mask is 0x1F, which gives 3,
    // and 3 << 6 | 0x29 is U+00E9.
    char32_t c = length == 1 ? lead : lead & (0x7F >> length);
    bool good = length > 0 && i + static_cast<size_t>(length) <= text.size();
    for (int k = 1; good && k < length; ++k) {
      const auto next = static_cast<uint8_t>(text[i + static_cast<size_t>(k)]);
      good = (next & 0xC0) == 0x80;
      c = c << 6 | (next & 0x3F);
    }
    characters += good && (c < 0xD800 || c > 0xDFFF) && c <= 0x10FFFF ? c : U'\uFFFD';
    // A broken sequence costs one byte only, so what follows isn't swallowed: C3 41 gives U+FFFD
    // and then "A".
    i += good ? static_cast<size_t>(length) : 1;
  }
  return characters;
}

std::string ToText(std::u32string_view characters) {
  std::string text;
  text.reserve(characters.size());
  for (char32_t c : characters) {
    if (c < 0x80) {
      text += static_cast<char>(c);
      continue;
    }
    // The number of bytes after the lead. U+20AC needs two and becomes E2 82 AC.
    const int more = c < 0x800 ? 1 : c < 0x10000 ? 2 : 3;
    static constexpr uint8_t kLead[] = {0, 0xC0, 0xE0, 0xF0};
    text += static_cast<char>(kLead[more] | c >> (6 * more));
    for (int k = more - 1; k >= 0; --k) text += static_cast<char>(0x80 | (c >> (6 * k) & 0x3F));
  }
  return text;
}

// Tags and glyphs --------------------------------------------------------------------------------

ShapedText::ShapedText(std::string_view text, const Style& style) : size_(style.size) {
  // Fills the characters and spans that Shape() works from, so it has to run first.
  ReadTags(text, style);
  Shape();
}

void ShapedText::ReadTags(std::string_view text, const Style& style) {
  // Counters, not flags, so that in <b><b>x</b>y</b> the y is still bold.
  int bold = style.bold, italic = style.italic;
  // The first entry of each stack is the style's own and is never popped, so back() is valid even
  // after stray end tags.
  std::vector<float> sizes{style.size};
  std::vector<std::optional<Color>> colors{std::nullopt};
  bool isNewSpan = true;
  auto add = [&](std::string_view plain) {
    if (plain.empty()) return;
    // A span is opened only when characters follow, so a row of tags leaves no empty spans.
    if (std::exchange(isNewSpan, false)) {
      // The cast needs FontRole to count bold as 1 and italic as 2, with 3 for both.
      const int role = (bold > 0 ? 1 : 0) + (italic > 0 ? 2 : 0);
      spans_.push_back({sizes.back(), static_cast<FontRole>(role), colors.back()});
    }
    for (char32_t c : ToCharacters(plain)) {
      if (c == '\r') continue;
      // Line breaks aren't covered, or the text would lose its lines.
      characters_ += style.cover && c != '\n' ? style.cover : c;
      spanOf_.push_back(static_cast<uint16_t>(spans_.size() - 1));
    }
  };
  auto apply = [&](const Tag& tag) {
    isNewSpan = true;
    switch (tag.kind) {
      case Tag::Break:
        return add("\n");
      case Tag::Bold:
        bold = std::max(0, bold + (tag.ends ? -1 : 1));
        return;
      case Tag::Italic:
        italic = std::max(0, italic + (tag.ends ? -1 : 1));
        return;
      case Tag::Color:
        if (!tag.ends) colors.push_back(tag.color);
        if (tag.ends && colors.size() > 1) colors.pop_back();
        return;
      case Tag::Size:
        // A percentage applies to the size around it: 120% within 30 is 36, and 50% within that is
        // 18.
        if (!tag.ends) sizes.push_back(tag.isPart ? sizes.back() * tag.size : tag.size);
        if (tag.ends && sizes.size() > 1) sizes.pop_back();
        return;
    }
  };

  size_t plain = 0;
  // plain is where text not yet added begins. When the brackets hold no tag, the search goes on
  // just after the "<", so in "a < b <b>c" the first stays text and the second is still found.
  for (size_t open = style.hasTags ? text.find('<') : text.npos; open != text.npos; open = text.find('<', open + 1)) {
    const size_t close = text.find('>', open);
    if (close == text.npos) break;
    const std::optional<Tag> tag = ParseTag(text.substr(open + 1, close - open - 1));
    if (!tag) continue;
    add(text.substr(plain, open - plain));
    apply(*tag);
    plain = close + 1;
    open = close;
  }
  add(text.substr(plain));
  // Even an empty text has a span 0 to ask for.
  if (spans_.empty()) spans_.push_back({style.size, FontRole::Regular, std::nullopt});
}

// Shapes one run at a time, ending it where the span changes or at a line break. Line breaks
// aren't shaped and keep an advance of 0.
void ShapedText::Shape() {
  const int count = static_cast<int>(characters_.size());
  advances_.assign(characters_.size(), 0);
  std::vector<ShapedGlyph> shaped;
  for (int begin = 0; begin < count;) {
    int end = begin;
    while (end < count && spanOf_[end] == spanOf_[begin] && characters_[end] != '\n') ++end;
    const int span = spanOf_[begin];
    shaped.clear();
    Fonts::Get().Shape(std::u32string_view(characters_).substr(begin, end - begin), spans_[span].role, shaped);
    for (ShapedGlyph& glyph : shaped) {
      // The shaper counts from the start of the run; from here on the index is that of the whole
      // text.
      glyph.character += begin;
      // Added up, since several glyphs can belong to one character.
      advances_[glyph.character] += glyph.advance * spans_[span].size;
      glyphs_.push_back({glyph, span});
    }
    // At a line break the run is empty and end equals begin; the extra step prevents an endless
    // loop.
    begin = std::max(end, begin + 1);
  }
  // Puts the glyphs in character order whatever order the shaper gave; stable, so that glyphs of
  // one character keep theirs.
  std::stable_sort(glyphs_.begin(), glyphs_.end(),
                   [](const Glyph& a, const Glyph& b) { return a.shape.character < b.shape.character; });
}

float ShapedText::WidestWord() const {
  float widest = 0, width = 0;
  for (int i = 0; i < static_cast<int>(characters_.size()); ++i) {
    const bool isSpace = characters_[i] == ' ' || characters_[i] == '\n';
    width = isSpace ? 0 : width + advances_[i];
    widest = std::max(widest, width);
    // The character before the break still counts: "well-known" is measured as "well-" and
    // "known".
    if (BreaksAfter(characters_, i)) width = 0;
  }
  return widest;
}

// Lines ------------------------------------------------------------------------------------------

TextLines::TextLines(const ShapedText& text, const Room& room) {
  const std::u32string& characters = text.Characters();
  const int count = static_cast<int>(characters.size());
  auto add = [&](int first, int end) {
    Line line{.first = first, .end = end};
    // An empty line takes its height from the character at its start or, at the end of the text,
    // from the text's own size.
    float largest = first < end ? 0 : first < count ? text.SpanOf(first).size : text.Size();
    for (int i = first; i < end; ++i) largest = std::max(largest, text.SpanOf(i).size);
    int last = end;  // spaces at the end hang over
    while (last > first && (characters[last - 1] == ' ' || characters[last - 1] == '\n')) --last;
    for (int i = first; i < last; ++i) line.width += text.Advance(i);
    // The spacing moves the next line but doesn't make this one taller: with a height of 40 and a
    // spacing of 1.5, the second line starts at 60.
    line.top = lines.empty() ? 0 : lines.back().top + lines.back().height * room.lineSpacing;
    line.height = largest * Fonts::kLineHeight;
    line.baseline = line.top + largest * Fonts::kAscent;
    lines.push_back(line);
  };

  // first is where the current line starts, breakAt the place after its last possible break; if
  // they are equal there is none yet.
  int first = 0, breakAt = 0;
  float width = 0;
  for (int i = 0; i < count; ++i) {
    if (characters[i] == '\n') {
      // The line break belongs to the line it ends, so a text that ends in one gets an empty last
      // line.
      add(first, i + 1);
      first = breakAt = i + 1;
      width = 0;
      continue;
    }
    width += text.Advance(i);
    // A space never wraps, as it may hang over. i > first keeps at least one character on each
    // wrapped line, however narrow the room.
    if (room.wrap && width > room.width + 0.1f && characters[i] != ' ' && i > first) {
      const int end = breakAt > first ? breakAt : i;  // a word wider than the room is cut
      add(first, end);
      first = breakAt = end;
      width = 0;
      // Characters between the break and i have moved down, so the new line's width is measured
      // afresh.
      for (int k = first; k <= i; ++k) width += text.Advance(k);
    }
    // Comes after the wrapping, so a break after i serves later characters only. With advances of
    // 1 and a width of 4, "ab cd" overflows at the "d" and splits after the space.
    if (BreaksAfter(characters, i)) breakAt = i + 1;
  }
  add(first, count);

  // Before the size is taken, so that dropped lines don't count in it.
  if (room.overflow == TextOverflow::Ellipsis) Cut(text, room);
  for (const Line& line : lines) size = {std::max(size.x, line.width), line.top + line.height};
}

// Drops lines from the bottom until the rest fits the height, though never the first, then
// shortens those that are too wide.
void TextLines::Cut(const ShapedText& text, const Room& room) {
  size_t shown = lines.size();
  while (shown > 1 && lines[shown - 1].top + lines[shown - 1].height > room.height + 0.5f) --shown;
  const bool isShort = shown < lines.size();
  lines.resize(shown);
  for (size_t i = 0; i < lines.size(); ++i) {
    Line& line = lines[i];
    // The last line left is cut even if it fits, to show that more text followed.
    if (line.width <= room.width + 0.5f && !(isShort && i + 1 == lines.size())) continue;
    const float dots = text.SpanOf(line.first).size * kEllipsisWidth;
    line.isCut = true;
    line.width = 0;
    int end = line.first;
    // Room for the dots is kept free: at size 30 they take 25.5, so a width of 100 leaves 74.5 for
    // characters.
    while (end < line.end && text.Characters()[end] != '\n' && line.width + text.Advance(end) + dots <= room.width)
      line.width += text.Advance(end++);
    line.end = end;
    line.width += dots;
  }
}

// Finds the last line that starts at or before the character. Characters that were cut off belong
// to the line before them, and those past the end to the last line.
int TextLines::LineOf(int character) const {
  int line = 0;
  while (line + 1 < static_cast<int>(lines.size()) && character >= lines[line + 1].first) ++line;
  return line;
}

}  // namespace engine
