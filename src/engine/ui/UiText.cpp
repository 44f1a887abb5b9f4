/*
 * Shapes a string, breaks it into lines, places its characters and draws their glyphs, keeping the
 * result of each stage. Shaped makes the characters, Arrange the lines and the left and right edge
 * of each character, and PlaceGlyphs the list that Draw hands to the painter. Setters that alter
 * the look go through Change, which drops these results; the queries rebuild what they need first,
 * so they may follow a setter directly. Even const queries therefore write to the object.
 */
#include "engine/ui/UiText.h"

#include "engine/data/Fields.h"
#include "engine/ui/GlyphAtlas.h"
#include "engine/ui/UiPainter.h"

namespace engine {

COMPONENT(UiText, BASE(UiGraphic), FIELD(text_), FIELD(kind_), FIELD(fontSize_), FIELD(bold_), FIELD(alignment_),
          FIELD(isJustified_), FIELD(wraps_), FIELD(overflow_), FIELD(lineSpacing_), FIELD(hasTags_), METHOD(SetText))

namespace {

// What each space of a justified line gains. The last line of a paragraph is left as it is.
float SpaceWidening(std::u32string_view text, const TextLines::Line& line, float spare) {
  const size_t lastLetter = line.end > line.first ? text.find_last_not_of(U' ', line.end - 1) : text.npos;
  // The search runs backwards and may end in an earlier line, which means that this one holds only
  // spaces.
  if (lastLetter == text.npos || lastLetter < static_cast<size_t>(line.first) || line.isCut) return 0;
  const size_t next = text.find_first_not_of(U' ', lastLetter + 1);
  // The end of the text or a newline after the trailing spaces marks the last line of a paragraph.
  if (next == text.npos || text[next] == '\n' || text[lastLetter] == '\n') return 0;
  const auto spaces = std::count(text.begin() + line.first, text.begin() + lastLetter, U' ');
  return spaces > 0 ? spare / static_cast<float>(spaces) : 0;
}
// The Unicode ranges of right-to-left scripts such as Hebrew and Arabic, with their presentation
// forms.
bool ReadsLeftwards(char32_t c) {
  return (c >= 0x590 && c < 0x900) || (c >= 0xFB1D && c < 0xFE00) || (c >= 0xFE70 && c < 0xFEFF);
}
// The end of the characters from `begin` on that run in its direction. Spaces and marks between words that
// are read from right to left belong to them.
int EndOfRun(const std::u32string& text, int begin, int lineEnd) {
  const bool leftwards = ReadsLeftwards(text[begin]);
  int end = begin + 1;
  for (int i = end; i < lineEnd; ++i) {
    const char32_t c = text[i];
    if (ReadsLeftwards(c) != leftwards && (!leftwards || c > '@' || (c >= '0' && c <= '9'))) break;
    if (ReadsLeftwards(c) == leftwards) end = i + 1;
  }
  return end;
}

}  // namespace

// The layout is marked as well, since the text may now ask for another size.
void UiText::Change() {
  isShaped_ = isArranged_ = false;
  MarkChanged();
  Layout::Mark(Owner());
}

void UiText::SetText(std::string text) {
  if (text == text_) return;
  text_ = std::move(text);
  Change();
}
std::string UiText::ShownText() const {
  std::string text = ToText(Shaped().Characters());
  std::ranges::replace(text, '\n', ' ');
  return text;
}
void UiText::SetKind(TextKind kind) {
  // The exchange stores the new value and gives back the old one, so setting the same value again
  // costs no new shaping.
  if (std::exchange(kind_, kind) != kind) Change();
}
float UiText::FontSize() const {
  return kind_ == TextKind::Custom ? fontSize_ : Theme::Get().Text(kind_).size;
}
void UiText::SetFontSize(float units) {
  // Must come before the kind changes: until then IsBold answers from the theme, afterwards from
  // bold_ itself. That way the text keeps its weight when it gets a size of its own.
  bold_ = IsBold();
  kind_ = TextKind::Custom;
  fontSize_ = units;
  Change();
}
bool UiText::IsBold() const {
  return kind_ == TextKind::Custom ? bold_ : Theme::Get().Text(kind_).bold;
}
void UiText::SetJustified(bool isJustified) {
  if (std::exchange(isJustified_, isJustified) != isJustified) Change();
}
void UiText::SetAlignment(engine::Align alignment) {
  if (std::exchange(alignment_, alignment) != alignment) Change();
}
void UiText::SetWraps(bool wraps) {
  if (std::exchange(wraps_, wraps) != wraps) Change();
}
void UiText::SetOverflow(TextOverflow overflow) {
  if (std::exchange(overflow_, overflow) != overflow) Change();
}
void UiText::SetHasTags(bool has) {
  if (std::exchange(hasTags_, has) != has) Change();
}
void UiText::SetCover(char32_t character) {
  if (std::exchange(cover_, character) != character) Change();
}

const ShapedText& UiText::Shaped() const {
  if (!isShaped_) {
    shaped_ = ShapedText(text_, {.size = FontSize(), .bold = IsBold(), .hasTags = hasTags_, .cover = cover_});
    isShaped_ = true;
    // Lines and places are indexed by the old characters, so they go too. The -1 below is a width
    // no rectangle has, which makes SizeAlong measure the wrapped height anew.
    isArranged_ = false;
    natural_ = glm::ceil(TextLines(shaped_, {.wrap = false, .lineSpacing = lineSpacing_}).size);
    wrappedAt_ = -1;
  }
  return shaped_;
}

void UiText::Arrange() const {
  const Rect room = Rectangle().LocalRect();
  // Has to run before the check below, because shaping resets isArranged_. If just the rectangle
  // has changed, the shaped text is reused.
  const ShapedText& text = Shaped();
  if (isArranged_ && room == arrangedIn_) return;
  isArranged_ = true;
  arrangedIn_ = room;
  lines_ = TextLines(text, {room.Width(), room.Height(), wraps_, overflow_, lineSpacing_});
  const float fraction = FractionOf(alignment_, Axis::Horizontal);
  // Heights count upwards. With a room of 100, lines of 40 and a fraction of 0.5, the top lies 30
  // below the upper edge.
  top_ = room.max.y - (room.Height() - lines_.size.y) * FractionOf(alignment_, Axis::Vertical);
  places_.assign(text.Characters().size(), {});
  for (const TextLines::Line& line : lines_.lines) {
    const float spare = room.Width() - line.width;
    const float widening = isJustified_ && spare > 0 ? SpaceWidening(text.Characters(), line, spare) : 0;
    // A widened line fills the room and starts at its left edge. Otherwise a line of 150 in a room
    // of 200 starts 25 in when centred.
    float x = room.min.x + (widening > 0 ? 0 : spare * fraction);
    for (int begin = line.first; begin < line.end;) {
      const bool leftwards = ReadsLeftwards(text.Characters()[begin]);
      const int end = EndOfRun(text.Characters(), begin, line.end);
      for (int i = 0; i < end - begin; ++i) {
        // Places are stored by the order of the text but handed out from left to right. In a
        // leftward run of characters 3 to 6, number 6 gets the leftmost place and 3 the rightmost.
        const int character = leftwards ? end - 1 - i : begin + i;
        const float advance = text.Advance(character) + (text.Characters()[character] == ' ' ? widening : 0);
        places_[character] = {x, x + advance};
        x += advance;
      }
      begin = end;
    }
  }
  PlaceGlyphs();
}

int UiText::CharacterCount() const {
  return static_cast<int>(Shaped().Characters().size());
}

float UiText::CharacterLeft(int character) const {
  Arrange();
  return places_.at(character).left;
}
float UiText::CharacterRight(int character) const {
  Arrange();
  return places_.at(character).right;
}

int UiText::LineCount() const {
  Arrange();
  return static_cast<int>(lines_.lines.size());
}
UiText::LinePlace UiText::Line(int line) const {
  Arrange();
  const TextLines::Line& found = lines_.lines.at(line);
  return {top_ - found.top - found.height, top_ - found.top, found.first, found.end};
}
int UiText::LineOf(int character) const {
  Arrange();
  return lines_.LineOf(character);
}

float UiText::CaretX(int character) const {
  Arrange();
  const TextLines::Line& line = lines_.lines[lines_.LineOf(character)];
  const Rect room = arrangedIn_;
  // An empty line has no character to lean on, so the caret stands where the alignment would put
  // one.
  if (line.first == line.end) return room.min.x + room.Width() * FractionOf(alignment_, Axis::Horizontal);
  if (character <= line.first) return places_[line.first].left;
  if (character >= line.end) return places_[line.end - 1].right;
  return (places_[character - 1].right + places_[character].left) * 0.5f;
}

int UiText::CaretAt(Vec2 point) const {
  Arrange();
  // Goes down until a line's bottom is no longer above the point. Points over the text give the
  // first line, points under it the last.
  size_t at = 0;
  while (at + 1 < lines_.lines.size() && point.y < top_ - lines_.lines[at].top - lines_.lines[at].height) ++at;
  const TextLines::Line& line = lines_.lines[at];
  int end = line.end;
  // A caret behind the newline would belong to the next line, so this line's last gap is the one
  // before it.
  if (end > line.first && shaped_.Characters()[end - 1] == '\n') --end;
  if (at + 1 < lines_.lines.size() && end == line.end && end > line.first) --end;  // else it stands on the next line
  for (int i = line.first; i < end; ++i)
    if (point.x < (places_[i].left + places_[i].right) * 0.5f) return i;
  return end;
}

Vec2 UiText::PreferredSize(float width) const {
  return TextLines(Shaped(), {.width = width, .wrap = wraps_, .lineSpacing = lineSpacing_}).size;
}

// The height depends on the width the rectangle has at the moment, so that width must be settled
// before the vertical size is asked for. With an ellipsis the text can be cut, so the first value
// is 0 rather than its widest word.
LayoutSize UiText::SizeAlong(Axis axis) const {
  const ShapedText& text = Shaped();
  if (axis == Axis::Horizontal) {
    if (overflow_ == TextOverflow::Ellipsis) return {0, natural_.x, -1};
    return {wraps_ ? std::ceil(text.WidestWord()) : natural_.x, natural_.x, -1};
  }
  const float width = Rectangle().Size().x;
  // Text that fits without wrapping needs no second measuring.
  if (!wraps_ || natural_.x <= width) return {0, natural_.y, -1};
  // Breaking the lines again is the costly part, so the height is kept for the last width asked
  // for.
  if (width != wrappedAt_) {
    wrappedAt_ = width;
    wrappedHeight_ = std::ceil(PreferredSize(width).y);
  }
  return {0, wrappedHeight_, -1};
}

// Arrange must have set lines, places and top. `next` only moves forward, so this relies on glyphs
// that come in the order of their characters. The list keeps pointers to the atlas's pictures,
// which therefore have to stay where they are.
void UiText::PlaceGlyphs() const {
  auto place = [this](const ShapedGlyph& shape, const ShapedText::Span& span, Vec2 at) {
    const GlyphPicture& picture = GlyphAtlas::Get().Find(shape.font, shape.glyph);
    glyphs_.push_back({&picture, at + shape.offset * span.size, span.size, span.color});
  };
  glyphs_.clear();
  size_t next = 0;
  const std::vector<ShapedText::Glyph>& glyphs = shaped_.Glyphs();
  for (const TextLines::Line& line : lines_.lines) {
    const float baseline = top_ - line.baseline;
    float pen = 0;  // several glyphs can stand for one character
    int character = -1;
    while (next < glyphs.size() && glyphs[next].shape.character < line.first) ++next;
    for (; next < glyphs.size() && glyphs[next].shape.character < line.end; ++next) {
      const ShapedText::Glyph& glyph = glyphs[next];
      // The pen counts from the character's left edge. If its first glyph advances 0.5 at size 30,
      // the second starts 15 further right.
      if (glyph.shape.character != character) pen = 0;
      character = glyph.shape.character;
      const ShapedText::Span& span = shaped_.SpanAt(glyph.span);
      if (shaped_.Characters()[character] != ' ') place(glyph.shape, span, {places_[character].left + pen, baseline});
      pen += glyph.shape.advance * span.size;
    }
    if (line.isCut) {
      std::vector<ShapedGlyph> dots;
      // The dots take the look of the line's first character. They follow the last one that is
      // left, or start at the aligned edge when none is.
      const ShapedText::Span& span = shaped_.SpanOf(line.first);
      Fonts::Get().Shape(U"…", span.role, dots);
      const float left =
          arrangedIn_.min.x + (arrangedIn_.Width() - line.width) * FractionOf(alignment_, Axis::Horizontal);
      const float x = line.end > line.first ? places_[line.end - 1].right : left;
      for (const ShapedGlyph& dot : dots) place(dot, span, {x, baseline});
    }
  }
}

// The rectangle passed in is not used, since Arrange reads the component's own.
void UiText::Draw(UiPainter& painter, const Rect&) {
  Arrange();
  const engine::Color color = Color();
  bool isWhole = true;
  for (const PlacedGlyph& glyph : glyphs_) {
    const GlyphPicture& picture = *glyph.picture;
    // Box, texture and readiness are read from the atlas's picture at each draw, so one that is
    // completed later shows without arranging the text again.
    isWhole = isWhole && picture.isReady;
    // A tag sets the colour, but the text's own alpha still applies, so tagged words fade along
    // with the rest.
    const engine::Color own =
        glyph.color ? engine::Color{glyph.color->r, glyph.color->g, glyph.color->b, glyph.color->a * color.a} : color;
    painter.Glyph({glyph.origin + picture.box.min * glyph.size, glyph.origin + picture.box.max * glyph.size},
                  picture.uv, own, picture.texture);
  }
  if (!isWhole) GlyphAtlas::Get().Await(*this);
}

}  // namespace engine
