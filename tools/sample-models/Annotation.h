#pragma once

#include <string>
#include <vector>

#include "Outline.h"

namespace samples {

using engine::Vec3;

// Draws one dimension, datum or tolerance in a plane, and writes it as an element of "pmi.xml". Millimetres.
class Annotation {
 public:
  struct Plane {
    Vec3 origin, right, up;
  };
  enum class Characteristic { Flatness, Parallelism, Perpendicularity, Position };

  Annotation(Plane plane, int colour) : plane_(plane), colour_(colour) {}

  // Between two points, with the dimension line at that height, or that far to the right.
  Annotation& Horizontal(Vec2 from, Vec2 to, float y, const std::u32string& text);
  Annotation& Vertical(Vec2 from, Vec2 to, float x, const std::u32string& text);
  // An arrow at `tip`, whose line bends at `knee` and runs on below the text.
  Annotation& Leader(Vec2 tip, Vec2 knee, const std::u32string& text);
  Annotation& Datum(Vec2 foot, Vec2 direction, char32_t letter);
  Annotation& ControlFrame(Vec2 tip, Vec2 knee, Characteristic what, const std::vector<std::u32string>& cells);
  Annotation& Note(Vec2 start, const std::u32string& text);

  std::string ToXml(int id, const std::string& type, const std::string& tag) const;

 private:
  void Linear(Vec2 from, Vec2 to, Vec2 start, Vec2 end, const std::u32string& text);
  void Stroke(const Line& points);
  void Box(Vec2 corner, float width);
  void Arrow(Vec2 tip, Vec2 from);
  void Symbol(Characteristic what, Vec2 centre);
  void Text(const std::u32string& text, Vec2 start, Vec2 along = {1, 0});
  void Fill(const std::vector<Outline>& shapes);
  Vec3 InSpace(Vec2 point) const { return plane_.origin + plane_.right * point.x + plane_.up * point.y; }

  Plane plane_;
  int colour_;  // 0xRRGGBB
  std::string graphics_;
};

}  // namespace samples
