/*
 * Draws annotations as XML text, from points in the two axes of a plane. The public methods lay
 * out one figure each from a few shared steps, which end in Stroke for lines and Fill for areas;
 * both lift the points into space and append to the same string. Text takes its shapes from a font
 * file through FreeType, already scaled, and sends them through Fill. The drawing methods return
 * the annotation itself, so calls can be chained, and ToXml wraps whatever has been gathered by
 * then.
 */
#include "Annotation.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include <fmt/format.h>

namespace samples {
namespace {

constexpr float kFontSize = 11, kCapitalHeight = 8, kFrameHeight = 16, kGap = 2.5f;

struct Lettering {
  std::vector<Outline> shapes;
  float width = 0;
};

FT_Face Font() {
  // Runs on the first call only, and the face then stays open for the rest of the program. If it
  // throws, the static stays unset and the next call tries again.
  static const FT_Face font = [] {
    const char* file = "/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf";
    FT_Library library = nullptr;
    FT_Face face = nullptr;
    if (FT_Init_FreeType(&library) || FT_New_Face(library, file, 0, &face))
      throw std::runtime_error(std::string("Could not read the font ") + file);
    return face;
  }();
  return font;
}

// Of the glyph that was loaded last, in font units. TrueType has quadratic curves only.
std::vector<Line> Contours() {
  using Lines = std::vector<Line>;
  // The braces leave cubic_to null, which holds only for a font without cubic curves, and shift
  // and delta zero, so points arrive as the font stores them.
  FT_Outline_Funcs steps{};
  // Starts a new contour, to whose back the other two steps append. Returning 0 lets FreeType go
  // on; another value would end the walk.
  steps.move_to = [](const FT_Vector* to, void* lines) {
    static_cast<Lines*>(lines)->push_back({Vec2(to->x, to->y)});
    return 0;
  };
  steps.line_to = [](const FT_Vector* to, void* lines) {
    static_cast<Lines*>(lines)->back().emplace_back(to->x, to->y);
    return 0;
  };
  // Replaces the curve by two straight pieces, through its point at half way. From (0, 0) with
  // control (10, 0) to (10, 10), that point is (7.5, 2.5).
  steps.conic_to = [](const FT_Vector* control, const FT_Vector* to, void* lines) {
    Line& line = static_cast<Lines*>(lines)->back();
    const Vec2 a = line.back(), b(control->x, control->y), c(to->x, to->y);
    line.insert(line.end(), {(a + 2.0f * b + c) / 4.0f, c});
    return 0;
  };
  Lines lines;
  FT_Outline_Decompose(&Font()->glyph->outline, &steps, &lines);
  for (Line& line : lines) line.pop_back();  // the first point again
  return lines;
}

// Sets the letters side by side on the baseline y = 0; the width so far is the pen position.
// Unscaled loading gives font units for both points and advance: with 2048 units to the em, an
// advance of 1024 becomes 5.5.
Lettering Letters(const std::u32string& text) {
  const float scale = kFontSize / Font()->units_per_EM;
  Lettering lettering;
  for (const char32_t letter : text) {
    if (FT_Load_Char(Font(), letter, FT_LOAD_NO_SCALE)) throw std::runtime_error("The font lacks a letter");
    // Kept until the whole letter is read, because a hole may come before the outline around it.
    std::vector<Line> holes;
    for (Line& line : Contours()) {
      for (Vec2& point : line) point = point * scale + Vec2(lettering.width, 0);
      // TrueType outlines run clockwise around ink and the other way around holes, so the sign of
      // the area tells them apart.
      if (Area(line) < 0)
        lettering.shapes.push_back({line});
      else
        holes.push_back(line);
    }
    if (!holes.empty()) lettering.shapes.back().holes = holes;  // our letters with holes are of one piece
    lettering.width += static_cast<float>(Font()->glyph->advance.x) * scale;
  }
  return lettering;
}

// A quarter turn counterclockwise that keeps the length: (1, 0) gives (0, 1).
Vec2 LeftOf(Vec2 direction) {
  return {-direction.y, direction.x};
}

}  // namespace

Annotation& Annotation::Horizontal(Vec2 from, Vec2 to, float y, const std::u32string& text) {
  Linear(from, to, {from.x, y}, {to.x, y}, text);
  return *this;
}

Annotation& Annotation::Vertical(Vec2 from, Vec2 to, float x, const std::u32string& text) {
  Linear(from, to, {x, from.y}, {x, to.y}, text);
  return *this;
}

// Each extension line runs from its measured point to kGap beyond the dimension line. A point must
// not lie on the dimension line's end itself, as there would be no direction to normalise.
void Annotation::Linear(Vec2 from, Vec2 to, Vec2 start, Vec2 end, const std::u32string& text) {
  Stroke({from, start + glm::normalize(start - from) * kGap});
  Stroke({to, end + glm::normalize(end - to) * kGap});
  Stroke({start, end});
  Arrow(start, end);
  Arrow(end, start);
  const Vec2 along = glm::normalize(end - start);
  // Centres the text and lifts it off the line. For a line from (0, 50) to (100, 50) and a text 20
  // wide, it starts at (40, 52.5).
  Text(text, (start + end - along * Letters(text).width) / 2.0f + LeftOf(along) * kGap, along);
}

// The level part leads away from the tip and is one gap longer than the text at either end.
Annotation& Annotation::Leader(Vec2 tip, Vec2 knee, const std::u32string& text) {
  const float length = Letters(text).width + 2 * kGap;
  const Vec2 end = knee + Vec2(knee.x < tip.x ? -length : length, 0);
  Stroke({tip, knee, end});
  Arrow(tip, knee);
  // The smaller x is the left end whichever way the line runs, so the text still reads from left
  // to right.
  Text(text, glm::min(knee, end) + kGap);
  return *this;
}

// The direction must be a unit vector along one of the axes: the frame is not turned with it, and
// its middle at 24 + 8 puts its edge at the end of the stem.
Annotation& Annotation::Datum(Vec2 foot, Vec2 direction, char32_t letter) {
  constexpr float kStem = 24, kTriangle = 4;
  const Vec2 side = LeftOf(direction) * kTriangle, centre = foot + direction * (kStem + kFrameHeight / 2);
  Fill({{{foot - side, foot + direction * kTriangle * 1.7f, foot + side}}});
  Stroke({foot, foot + direction * kStem});
  Box(centre - kFrameHeight / 2, kFrameHeight);
  Text({letter}, centre - Vec2(Letters({letter}).width, kCapitalHeight) / 2.0f);
  return *this;
}

Annotation& Annotation::ControlFrame(Vec2 tip, Vec2 knee, Characteristic what,
                                     const std::vector<std::u32string>& cells) {
  constexpr float kShoulder = 8, kMargin = 4;
  float width = kFrameHeight;
  // The full width is needed before drawing, because a frame on the left has to end where the
  // shoulder does.
  for (const std::u32string& cell : cells) width += Letters(cell).width + 2 * kMargin;
  const bool isLeft = knee.x < tip.x;
  Stroke({tip, knee, knee + Vec2(isLeft ? -kShoulder : kShoulder, 0)});
  Arrow(tip, knee);
  Vec2 corner = knee + Vec2(isLeft ? -kShoulder - width : kShoulder, -kFrameHeight / 2);
  Box(corner, kFrameHeight);
  Symbol(what, corner + kFrameHeight / 2);
  corner.x += kFrameHeight;
  for (const std::u32string& cell : cells) {
    const float cellWidth = Letters(cell).width + 2 * kMargin;
    Box(corner, cellWidth);
    Text(cell, corner + Vec2(kMargin, (kFrameHeight - kCapitalHeight) / 2));
    corner.x += cellWidth;
  }
  return *this;
}

Annotation& Annotation::Note(Vec2 start, const std::u32string& text) {
  Text(text, start);
  return *this;
}

// The strokes reach at most 6 from the middle, which leaves 2 to the edge of a frame 16 high.
void Annotation::Symbol(Characteristic what, Vec2 centre) {
  std::vector<Line> strokes;
  switch (what) {
    case Characteristic::Flatness:
      strokes = {{{-6, -3}, {3, -3}, {6, 3}, {-3, 3}, {-6, -3}}};
      break;
    case Characteristic::Parallelism:
      strokes = {{{-5, -5}, {0, 5}}, {{0, -5}, {5, 5}}};
      break;
    case Characteristic::Perpendicularity:
      strokes = {{{-5, -5}, {5, -5}}, {{0, -5}, {0, 5}}};
      break;
    case Characteristic::Position:
      strokes = {{{-6, 0}, {6, 0}}, {{0, -6}, {0, 6}}, Arc(Vec2(0), 3.5f, 0, 360, 20)};
      break;
  }
  for (const Line& stroke : strokes) Stroke(Moved(stroke, centre));
}

void Annotation::Box(Vec2 corner, float width) {
  Stroke(Moved({{0, 0}, {width, 0}, {width, kFrameHeight}, {0, kFrameHeight}, {0, 0}}, corner));
}

void Annotation::Arrow(Vec2 tip, Vec2 from) {
  constexpr float kLength = 7, kHalfWidth = 1.4f;
  const Vec2 back = glm::normalize(from - tip), side = LeftOf(back) * kHalfWidth;
  Fill({{{tip, tip + back * kLength - side, tip + back * kLength + side}}});
}

// Letter x runs along the baseline and letter y to its left, so an upward direction gives text
// that reads upwards.
void Annotation::Text(const std::u32string& text, Vec2 start, Vec2 along) {
  const auto place = [&](Line& line) {
    for (Vec2& point : line) point = start + along * point.x + LeftOf(along) * point.y;
  };
  std::vector<Outline> shapes = Letters(text).shapes;
  for (Outline& shape : shapes) {
    place(shape.outer);
    for (Line& hole : shape.holes) place(hole);
  }
  Fill(shapes);
}

void Annotation::Stroke(const Line& points) {
  for (size_t i = 1; i < points.size(); ++i) {
    const Vec3 a = InSpace(points[i - 1]), b = InSpace(points[i]);
    // Shifting binds tighter than the mask, so 0x0A2E8C gives 10, 46 and 140.
    graphics_ += fmt::format(R"(<Line start="{:g} {:g} {:g}" end="{:g} {:g} {:g}" col_r="{}" col_g="{}" col_b="{}"/>)",
                             a.x, a.y, a.z, b.x, b.y, b.z, colour_ >> 16, colour_ >> 8 & 255, colour_ & 255);
    graphics_ += '\n';
  }
}

void Annotation::Fill(const std::vector<Outline>& shapes) {
  // Points against right × up: for right (1, 0, 0) and up (0, 1, 0) it is (0, 0, -1).
  const Vec3 normal = glm::cross(plane_.up, plane_.right);
  graphics_ += fmt::format("<Fsol col=\"{}\">\n", colour_);
  // Vertices are numbered from 1 through the whole element, while the indices of each shape start
  // at 0. After a first shape of four points, the second begins at 5.
  uint32_t first = 1;
  for (const Outline& shape : shapes) {
    const auto [lines, indices] = Triangulate(shape);
    // The last two corners change places, which turns the triangle over to suit the reversed
    // normal.
    for (size_t i = 0; i < indices.size(); i += 3)
      graphics_ += fmt::format("<f p1=\"{}\" p2=\"{}\" p3=\"{}\"/>\n", first + indices[i], first + indices[i + 2],
                               first + indices[i + 1]);
    for (const Line& line : lines) {
      for (const Vec2 point : line) {
        const Vec3 v = InSpace(point);
        graphics_ += fmt::format("<v x=\"{:g}\" y=\"{:g}\" z=\"{:g}\"/><vn x=\"{:g}\" y=\"{:g}\" z=\"{:g}\"/>\n", v.x,
                                 v.y, v.z, normal.x, normal.y, normal.z);
        ++first;
      }
    }
  }
  graphics_ += "</Fsol>\n";
}

// Type and tag are written as they stand, so they must be free of characters that XML reserves.
std::string Annotation::ToXml(int id, const std::string& type, const std::string& tag) const {
  return fmt::format("<Dimension id=\"{}\" type=\"{}\" tag=\"{}\">\n{}</Dimension>\n", id, type, tag, graphics_);
}

}  // namespace samples
