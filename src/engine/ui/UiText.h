#pragma once

#include <string>

#include "engine/ui/Layout.h"
#include "engine/ui/TextLayout.h"
#include "engine/ui/UiGraphic.h"

namespace engine {

struct GlyphPicture;

// A text in its rectangle. Everything that is asked about its lines and characters is right at once.
class UiText : public UiGraphic, public ILayoutElement {
  RECORD(UiText);

 public:
  UiText() : UiGraphic(Tone::Text) { takesPointer_ = false; }

  const std::string& Text() const { return text_; }  // UTF-8, see ShapedText for the tags
  void SetText(std::string text);
  // As it is read, on one line: without tags, and covered where it is a password.
  std::string ShownText() const;
  TextKind Kind() const { return kind_; }  // gives size and weight, by the theme
  void SetKind(TextKind kind);
  float FontSize() const;
  void SetFontSize(float units);  // ends the kind
  bool IsBold() const;
  void SetAlignment(engine::Align alignment);
  void SetJustified(bool isJustified);  // widens the spaces of wrapped lines to fill the width
  void SetWraps(bool wraps);
  void SetOverflow(TextOverflow overflow);
  void SetHasTags(bool has);          // else tags are shown as text
  void SetCover(char32_t character);  // shown in place of every character; 0 for none

  // Characters are those that show, without tags. Places are in the rectangle's own units.
  int CharacterCount() const;
  float CharacterLeft(int character) const;
  float CharacterRight(int character) const;
  struct LinePlace {
    float bottom, top;
    int first, end;  // characters
  };
  int LineCount() const;
  LinePlace Line(int line) const;
  int LineOf(int character) const;
  int CaretAt(Vec2 point) const;          // the gap between characters that is nearest, 0..CharacterCount()
  float CaretX(int character) const;      // the middle of the gap before the character
  Vec2 PreferredSize(float width) const;  // with this much room

  void Draw(UiPainter& painter, const Rect& rect) override;
  LayoutSize SizeAlong(Axis axis) const override;

 private:
  struct Place {
    float left = 0, right = 0;
  };
  void Change();
  void Arrange() const;
  void PlaceGlyphs() const;
  const ShapedText& Shaped() const;

  std::string text_;
  TextKind kind_ = TextKind::Body;
  float fontSize_ = 30;
  bool bold_ = false;
  engine::Align alignment_ = engine::Align::Left;
  bool isJustified_ = false;
  bool wraps_ = true;
  TextOverflow overflow_ = TextOverflow::Show;
  float lineSpacing_ = 1;
  bool hasTags_ = true;
  char32_t cover_ = 0;

  mutable bool isShaped_ = false;
  mutable bool isArranged_ = false;
  mutable Rect arrangedIn_;
  mutable Vec2 natural_{0};       // its size without wrapping
  mutable float wrappedAt_ = -1;  // the width that the next one was found for
  mutable float wrappedHeight_ = 0;
  mutable ShapedText shaped_;
  mutable TextLines lines_;
  mutable std::vector<Place> places_;  // of each character
  struct PlacedGlyph {
    const GlyphPicture* picture;
    Vec2 origin;
    float size;
    std::optional<engine::Color> color;  // by a tag
  };
  mutable std::vector<PlacedGlyph> glyphs_;
  mutable float top_ = 0;  // of the first line
};

}  // namespace engine
