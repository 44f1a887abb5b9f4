/*
 * Writes the dimensions, datums, tolerances and notes of a bracket and its bush as one XML text,
 * returned as bytes. Casting and Bush each fill a Drawing, which keeps the annotations in the
 * order of adding, numbers them from 1 and lists the numbers under each view. The casting's
 * elements stand directly in the root and the bush's inside a part element, so the numbers of the
 * two may repeat.
 */
#include "BracketPmi.h"

#include <fmt/format.h>

#include <map>

#include "Annotation.h"

namespace samples {
namespace {

// Each lies just off the face that it describes.
const Annotation::Plane kFront{{0, 0, -36}, {1, 0, 0}, {0, 1, 0}};
// Points on this plane are the model's x and z: (-100, -42) lands at (-100, 18.5, -42).
const Annotation::Plane kTop{{0, 18.5f, 0}, {1, 0, 0}, {0, 0, 1}};
// Here the first number is the model's z and the second its height, so (-32, 132) lands at (56,
// 132, -32).
const Annotation::Plane kSide{{56, 0, 0}, {0, 0, 1}, {0, 1, 0}};

struct Kind {
  const char* type;
  int colour;
};
constexpr Kind kLinear{"Linear dimensions", 0x0A2E8C}, kRound{"Diameters and radii", 0x0A2E8C};
constexpr Kind kDatum{"Datums", 0x101010}, kTolerance{"Geometric tolerances", 0xA3120A}, kNote{"Notes", 0x101010};

class Drawing {
 public:
  // Draw on what it gives.
  Annotation& Add(const char* view, const Annotation::Plane& plane, Kind kind, std::string tag) {
    items_.push_back({view, kind, std::move(tag), Annotation(plane, kind.colour)});
    // The reference holds only until the next Add, which may move the items, so draw on it at
    // once.
    return items_.back().annotation;
  }

  std::string ToXml() const {
    std::string xml;
    // Sorted by name, so the views come out as front, side, top whatever the order of adding.
    std::map<std::string, std::string> views;
    for (int id = 1; const Item& item : items_) {
      views[item.view] += fmt::format("<DimId id=\"{}\"/>", id);
      // The number goes up only here, after the view has noted it, so both places carry the same
      // one.
      xml += item.annotation.ToXml(id++, item.kind.type, item.tag);
    }
    for (const auto& [name, ids] : views) xml += fmt::format("<View3D viewName=\"{}\">{}</View3D>\n", name, ids);
    return xml;
  }

 private:
  struct Item {
    const char* view;
    Kind kind;
    std::string tag;
    Annotation annotation;
  };
  std::vector<Item> items_;
};

Drawing Casting() {
  using enum Annotation::Characteristic;
  Drawing drawing;
  const char *front = "Front view", *top = "Top view", *side = "Side view";
  // The texts are typed, not measured: this line runs from 0.5 to 130, and stays at "130 ±0.05" if
  // the points change.
  drawing.Add(front, kFront, kLinear, "Centre height 130").Vertical({-102, 0.5f}, {0, 130}, -135, U"130 ±0.05");
  drawing.Add(front, kFront, kLinear, "Height 185").Vertical({-102, 0.5f}, {0, 185}, -160, U"(185)");
  drawing.Add(front, kFront, kLinear, "Foot 18").Vertical({102, 0.5f}, {102, 18}, 122, U"18");
  // The tip lies on the circle it names: 27.5 and 47.6 from the centre (0, 130) make a radius of
  // 55. Move it along when a diameter changes.
  drawing.Add(front, kFront, kRound, "Boss Ø110").Leader({27.5f, 177.6f}, {45, 208}, U"Ø110");
  drawing.Add(front, kFront, kRound, "Seat Ø72 H7").Leader({31.2f, 148}, {74, 173}, U"Ø72 H7");
  drawing.Add(front, kFront, kDatum, "Datum A").Datum({-118, 0.5f}, {0, 1}, U'A');
  drawing.Add(front, kFront, kDatum, "Datum B").Datum({36, 130}, {1, 0}, U'B');
  drawing.Add(front, kFront, kTolerance, "Parallelism of the seat")
      .ControlFrame({29.5f, 109.4f}, {66, 84}, Parallelism, {U"0.03", U"A"});
  drawing.Add(front, kFront, kTolerance, "Flatness of the base").ControlFrame({100, 1}, {134, 46}, Flatness, {U"0.05"});
  drawing.Add(front, kFront, kNote, "General tolerances").Note({-160, 246}, U"General tolerances ISO 2768-mK");
  drawing.Add(front, kFront, kNote, "Edges").Note({-160, 230}, U"Break sharp edges");

  drawing.Add(top, kTop, kLinear, "Length 200").Horizontal({-100, -42}, {100, -42}, -120, U"200");
  drawing.Add(top, kTop, kLinear, "Hole pitch 150").Horizontal({-75, -38}, {75, -38}, -92, U"150");
  drawing.Add(top, kTop, kLinear, "Width 120").Vertical({82, -60}, {82, 60}, 165, U"120");
  drawing.Add(top, kTop, kLinear, "Hole pitch 76").Vertical({75, -38}, {75, 38}, 140, U"76");
  // Touches the hole around (-75, -38): 5.6 and 3.3 away from it, which makes 6.5, half of 13.
  drawing.Add(top, kTop, kRound, "Holes 4× Ø13").Leader({-80.6f, -41.3f}, {-122, -66}, U"4× Ø13");
  drawing.Add(top, kTop, kRound, "Corners R20").Leader({-94.1f, 54.1f}, {-115, 75}, U"4× R20");
  drawing.Add(top, kTop, kTolerance, "Position of the holes")
      .ControlFrame({-78.3f, -43.6f}, {-114, -88}, Position, {U"Ø0.4", U"A", U"B"});

  drawing.Add(side, kSide, kLinear, "Boss length 64").Horizontal({-32, 132}, {32, 132}, 200, U"64 ±0.1");
  drawing.Add(side, kSide, kTolerance, "Perpendicularity of the face")
      .ControlFrame({32, 160}, {58, 160}, Perpendicularity, {U"0.05", U"B"});
  return drawing;
}

// Uses the same centre (0, 130) as the casting; the tip is 21.2 from it both ways, so on radius
// 30.
Drawing Bush() {
  Drawing drawing;
  drawing.Add("Bush", kFront, kRound, "Bore Ø60 F7").Leader({-21.2f, 151.2f}, {-68, 198}, U"Ø60 F7");
  drawing.Add("Bush", kSide, kLinear, "Bush length 70").Horizontal({-35, 132}, {35, 132}, 222, U"70");
  return drawing;
}

}  // namespace

std::vector<uint8_t> BracketPmi() {
  const std::string xml = fmt::format(R"(<?xml version="1.0" encoding="utf-8"?>
<File tag="Drawing BR-080">
{}<Part id="2" tag="Bush" transform="1,0,0,0,1,0,0,0,1,0,0,0">
{}</Part>
</File>
)",
                                      Casting().ToXml(), Bush().ToXml());
  return {xml.begin(), xml.end()};
}

}  // namespace samples
