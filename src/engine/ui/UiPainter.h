#pragma once

#include <memory>
#include <span>
#include <unordered_map>
#include <vector>

#include "engine/render/UiDrawList.h"
#include "engine/ui/Rect.h"

namespace engine {

class Texture;

struct BoxLook {
  Color fill;
  float radius = 0;
  float border = 0;  // width, inwards
  Color borderColor{0, 0, 0, 0};
  float softness = 0;  // for shadows
};

// Collects the shapes of a canvas. Graphics draw in their own rectangle's units.
class UiPainter {
 public:
  // Where the next shapes go: their place on the canvas and what their colours are multiplied with.
  void SetPlace(const Mat4& toCanvas, const Color& tint);
  void SetColumnWidth(float width) { columnWidth_ = width; }  // on a bent canvas; 0 when flat

  // The next shapes show only this part, clockwise from the top; 1 shows all.
  void SetWedge(float part) { wedge_ = part; }

  void Box(const Rect& rect, const BoxLook& look);
  // Without a texture, plain colour.
  void Picture(const Rect& rect, const Rect& uv, const Color& color, std::shared_ptr<Texture> texture);
  // Colours of the lower left, upper left, upper right and lower right corner, blended between.
  void Gradient(const Rect& rect, const Color (&corners)[4]);
  // A distance field, grown by `weight` field values.
  void Glyph(const Rect& rect, const Rect& uv, const Color& color, const std::shared_ptr<Texture>& texture,
             float weight = 0);

  struct Run {  // shapes that share a texture
    std::shared_ptr<Texture> texture;
    uint32_t firstIndex = 0;
    uint32_t indexCount = 0;
    int area = 0;
    Rect bounds;  // on the canvas
  };

  void Clear();
  void BeginArea(int area) { area_ = area; }
  std::span<const UiVertex> Vertices() const { return vertices_; }
  std::span<const uint32_t> Indices() const { return indices_; }
  std::span<const UiStyle> Styles() const { return styles_; }
  std::span<const Run> Runs() const { return runs_; }

  // What is drawn between these two calls replaces a range of vertices drawn earlier with `texture`. False, and nothing
  // has changed, if it needs another number of vertices or another texture.
  void BeginPatch(std::shared_ptr<Texture> texture);
  bool EndPatch(uint32_t firstVertex, uint32_t vertexCount, uint32_t firstIndex, uint32_t indexCount, Rect& bounds);

 private:
  uint32_t Style(const UiStyle& style);
  void Quad(const Rect& rect, const Rect& uv, const Color32 (&corners)[4], uint32_t style,
            const std::shared_ptr<Texture>& texture);
  void Columns(const Rect& rect, const Rect& uv, const Color32 (&corners)[4], uint32_t style,
               const std::shared_ptr<Texture>& texture);
  void Wedge(const Rect& rect, const Rect& uv, Color32 color, uint32_t style, const std::shared_ptr<Texture>& texture);
  Color32 Tinted(const Color& color) const;
  void Extend(const std::shared_ptr<Texture>& texture, uint32_t indexCount, const Rect& bounds);

  Mat4 toCanvas_{1};
  bool isMovedOnly_ = true;  // neither turned nor scaled
  Color tint_;
  float columnWidth_ = 0;
  float wedge_ = 1;
  int area_ = 0;
  std::vector<UiVertex> vertices_;
  std::vector<uint32_t> indices_;
  std::vector<UiStyle> styles_;
  std::unordered_multimap<uint64_t, uint32_t> styleIndex_;
  uint32_t lastStyle_ = 0;
  std::vector<Run> runs_;
  bool patching_ = false;
  bool patchFits_ = false;
  std::shared_ptr<Texture> patchTexture_;
  size_t patchVertex_ = 0, patchIndex_ = 0;
};

}  // namespace engine
