#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "engine/math/Types.h"
#include "engine/render/Color32.h"

namespace engine {

class Texture;

// A corner of an interface shape. Canvas units: x right, y up, z away from the reader, from the
// canvas's pivot.
struct UiVertex {
  Vec3 position{0};
  Vec2 uv{0};          // Image, Text: place in the texture, v = 0 at its bottom. Box: place from the box's centre.
  Color32 color;       // times the texture, or the box's filling
  uint32_t style = 0;  // index of a UiStyle
};
static_assert(sizeof(UiVertex) == 28);

enum class UiShape : uint32_t {
  Image,  // the command's texture, or plain colour without one
  Text,   // a one-channel distance field, 0.5 on the glyph's edge and more inside
  Box,    // a rectangle with round corners and a border, drawn smoothly at any size
};

// How a shape is filled. Shapes that look alike share one; a list holds a few of them, not one for
// each shape, except for boxes, which need one for each size.
struct UiStyle {
  UiShape shape = UiShape::Image;
  Color32 edgeColor;   // of the outline or border
  float edge = 0;      // width, inwards: Text in field values (0..0.5), Box in canvas units
  float softness = 0;  // a wider, blurred edge: Text in field values, Box in canvas units (for shadows)
  Vec2 halfSize{0};    // Box
  float radius = 0;    // Box: of the corners
  float weight = 0;    // Text: field values by which glyphs grow (bold is about 0.08)
                       // Box: 0..1, how much more transparent the filling is than the border
};
static_assert(sizeof(UiStyle) == 32);

// A run of indices that share a texture and a clip rectangle, drawn in order.
struct UiCommand {
  std::shared_ptr<Texture> texture;
  uint32_t firstIndex = 0;
  uint32_t indexCount = 0;
  Vec2 clipMin{-1e9f};  // canvas units
  Vec2 clipMax{1e9f};
  float clipRadius = 0;  // round corners of the clip rectangle
  Vec2 offset{0};        // moves the shapes but not the clip rectangle: scrolling changes nothing else
  float opacity = 1;
};

// What a canvas shows, kept until it is changed: costs the program nothing while nothing changes.
// Drawn after transparent parts by ascending order, then by distance, far ones first, then as they were
// shown; hidden by what stands in front of it. Main thread; may exist without a renderer.
class UiDrawList {
 public:
  UiDrawList();
  ~UiDrawList();
  UiDrawList(const UiDrawList&) = delete;
  UiDrawList& operator=(const UiDrawList&) = delete;

  // From canvas units to the world, the scale of 0.001 included.
  void SetWorld(const Mat4& canvasToWorld);
  void SetVisible(bool visible);
  void BringToFront();  // of those at the same distance, as being shown does
  void SetOrder(int order);
  void SetLayer(int layer);   // 0..31, as for scene objects: cameras choose by it
  void SetOnTop(bool onTop);  // drawn over the scene, even where something stands in front
  void SetOpacity(float opacity);
  // Bends the canvas about an upright axis at this distance in front of it, towards the reader;
  // 0 is flat. Wide shapes need columns of vertices to follow the bend.
  void SetBendRadius(float canvasUnits);

  // Copies the arrays. Indices give triangles of either winding; one out of range drops the change with an error.
  void SetShapes(std::span<const UiVertex> vertices, std::span<const uint32_t> indices,
                 std::span<const UiStyle> styles);
  // Replaces some vertices where they are: what changes colour or moves costs only itself.
  void ChangeVertices(uint32_t first, std::span<const UiVertex> vertices);
  void SetCommands(std::vector<UiCommand> commands);

  struct Content;
  const Content& GetContent() const { return *content_; }

 private:
  std::unique_ptr<Content> content_;
};

}  // namespace engine
