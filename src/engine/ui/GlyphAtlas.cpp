/*
 * Draws glyphs as distance fields with FreeType in jobs and packs them into texture pages. Find
 * returns an entry at once and queues a glyph it hasn't seen. Update starts jobs for the queue and
 * stores what is complete, while Finish takes the results of all jobs; both then mark the graphics
 * that called Await as changed. Jobs work on copies of the keys and return plain pixels, so the
 * entries and pages are touched only outside them.
 */
#include "engine/ui/GlyphAtlas.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_MODULE_H

#include "engine/core/Log.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/ui/Fonts.h"
#include "engine/ui/UiGraphic.h"

namespace engine {
namespace {

constexpr int kPageSize = 2048;
// The size glyphs are drawn at. Boxes are divided by it, which makes them parts of the font size.
constexpr int kEmPixels = 48;
constexpr int kSpread = 8;         // pixels on each side of an edge that hold its distance
constexpr size_t kGlyphsAJob = 8;  // 2 ms each

uint64_t KeyOf(uint16_t font, uint32_t glyph) {
  // The font is in the upper half and the glyph in the lower: font 2, glyph 5 gives 0x200000005.
  // Draw takes it apart the same way.
  return static_cast<uint64_t>(font) << 32 | glyph;
}

// An empty box, for when there is no font.
GlyphAtlas::Drawn DrawBox(uint64_t key) {
  constexpr Int2 kSize{22, 34};
  constexpr float kLine = 2, kRoom = 3;  // pixels: half the line's width, and what is free around it
  GlyphAtlas::Drawn drawn{.key = key, .size = kSize, .box = {Vec2(0), Vec2(kSize) / static_cast<float>(kEmPixels)}};
  for (int y = 0; y < kSize.y; ++y)
    for (int x = 0; x < kSize.x; ++x) {
      const Vec2 edge = glm::min(Vec2(x, y), Vec2(kSize - 1) - Vec2(x, y)) - kRoom;
      // Positive on the line, which runs 3 pixels inside the border, and 0 at its edge, which is
      // stored as one half. Halfway down, x = 3 gives 1 and the value 143; x = 0 gives -2 and the
      // value 95.
      const float inside = kLine * 0.5f - std::abs(std::min(edge.x, edge.y));
      drawn.values.push_back(static_cast<uint8_t>(glm::clamp(0.5f + inside / (2 * kSpread), 0.0f, 1.0f) * 255));
    }
  return drawn;
}

// FreeType for one worker.
class Drawer {
 public:
  Drawer() {
    FT_Init_FreeType(&library_);
    const int spread = kSpread;
    // "bsdf" is the FreeType renderer that makes distance fields from bitmaps, the way Draw uses.
    // Its spread must equal the one in DrawBox, so that all values mean the same distance.
    FT_Property_Set(library_, "bsdf", "spread", &spread);
  }
  // This closes the faces of the library too.
  ~Drawer() { FT_Done_FreeType(library_); }
  Drawer(const Drawer&) = delete;

  GlyphAtlas::Drawn Draw(uint64_t key) {
    GlyphAtlas::Drawn drawn{.key = key};
    FT_Face face = Face(static_cast<uint16_t>(key >> 32));
    if (!face) return DrawBox(key);
    // FreeType returns nonzero on failure. A result without values is stored as ready but blank,
    // so it isn't asked for again.
    if (FT_Load_Glyph(face, static_cast<uint32_t>(key), FT_LOAD_NO_HINTING)) return drawn;
    FT_GlyphSlot slot = face->glyph;
    // By way of a bitmap: four times faster than from the outline, and right for overlapping contours.
    if (FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL) || slot->bitmap.width == 0 ||
        FT_Render_Glyph(slot, FT_RENDER_MODE_SDF))
      return drawn;
    const FT_Bitmap& bitmap = slot->bitmap;
    drawn.size = {static_cast<int>(bitmap.width), static_cast<int>(bitmap.rows)};
    const Vec2 topLeft(slot->bitmap_left, slot->bitmap_top);
    // The top counts upwards from the baseline: with a top of 36 and 48 rows, the box reaches from
    // -0.25 to 0.75.
    drawn.box = {Vec2(topLeft.x, topLeft.y - static_cast<float>(drawn.size.y)) / static_cast<float>(kEmPixels),
                 Vec2(topLeft.x + static_cast<float>(drawn.size.x), topLeft.y) / static_cast<float>(kEmPixels)};
    drawn.values.resize(static_cast<size_t>(drawn.size.x) * drawn.size.y);
    // Copied row by row, because the pitch of a bitmap may differ from its width.
    for (int y = 0; y < drawn.size.y; ++y)
      std::memcpy(drawn.values.data() + static_cast<size_t>(y) * drawn.size.x, bitmap.buffer + y * bitmap.pitch,
                  static_cast<size_t>(drawn.size.x));
    return drawn;
  }

 private:
  FT_Face Face(uint16_t font) {
    const auto [known, isNew] = faces_.try_emplace(font, nullptr);
    // A font that can't be opened stays null in the map: its glyphs become boxes, and this drawer
    // doesn't try the file again.
    if (isNew && !FT_New_Face(library_, Fonts::FileOf(font).c_str(), 0, &known->second))
      FT_Set_Pixel_Sizes(known->second, 0, kEmPixels);
    return known->second;
  }
  FT_Library library_ = nullptr;
  std::unordered_map<uint16_t, FT_Face> faces_;
};

}  // namespace

GlyphAtlas& GlyphAtlas::Get() {
  static auto& atlas = *new GlyphAtlas;  // outlives the renderer
  return atlas;
}

GlyphAtlas::GlyphAtlas() {
  // Find gives this page's texture to glyphs that aren't drawn yet, so one page must exist from
  // the start.
  pages_.push_back({Texture::OneChannel("Glyphs", Int2(kPageSize))});
}

const GlyphPicture& GlyphAtlas::Find(uint16_t font, uint32_t glyph) {
  const uint64_t key = KeyOf(font, glyph);
  const auto [known, isNew] = glyphs_.try_emplace(key);
  if (isNew) {
    known->second.texture = pages_.front().texture;
    wanted_.push_back(key);
  }
  return known->second;
}

void GlyphAtlas::Await(UiGraphic& user) {
  waiting_.push_back(&user);
}

void GlyphAtlas::Preload() {
  isPreloaded_ = true;
  std::u32string common;
  for (char32_t c = ' '; c < 0x7F; ++c) common += c;
  common += U"…–—·×°äöüßéèàçñ•";
  for (FontRole role : {FontRole::Regular, FontRole::Bold}) {
    std::vector<ShapedGlyph> glyphs;
    // Shaping tells which font serves a character and what its glyph is called there; Find needs
    // both.
    Fonts::Get().Shape(common, role, glyphs);
    for (const ShapedGlyph& glyph : glyphs) Find(glyph.font, glyph.glyph);
  }
}

void GlyphAtlas::StartJobs() {
  for (size_t begin = 0; begin < wanted_.size(); begin += kGlyphsAJob) {
    const size_t end = std::min(begin + kGlyphsAJob, wanted_.size());
    // A copy, since wanted_ is cleared while the jobs still run. Twenty glyphs make jobs of 8, 8
    // and 4.
    const std::vector<uint64_t> keys(wanted_.begin() + begin, wanted_.begin() + end);
    jobs_.push_back(StartJob([keys] {
      // One for each worker, kept between jobs, so that fonts are opened once per thread. A
      // FreeType library must not be used by two threads at the same time.
      thread_local Drawer drawer;
      std::vector<Drawn> drawn;
      for (uint64_t key : keys) drawn.push_back(drawer.Draw(key));
      return drawn;
    }));
  }
  wanted_.clear();
}

void GlyphAtlas::Store(const Drawn& drawn) {
  GlyphPicture& picture = glyphs_[drawn.key];
  picture.isReady = true;
  if (drawn.values.empty()) return;  // a space
  Page* page = &pages_.back();
  // Glyphs fill rows from left to right, one pixel apart so that they don't bleed into each other.
  // At x = 2030 a glyph 30 wide would end at 2060, beyond 2048, so it starts a new row below the
  // tallest glyph of this one.
  if (page->at.x + drawn.size.x > kPageSize) {
    page->at = {0, page->at.y + page->rowHeight + 1};
    page->rowHeight = 0;
  }
  // Only the last page is filled; room left on earlier ones stays empty.
  if (page->at.y + drawn.size.y > kPageSize) {
    pages_.push_back({Texture::OneChannel(fmt::format("Glyphs {}", pages_.size() + 1), Int2(kPageSize))});
    page = &pages_.back();
  }
  page->texture->SetRegion(page->at, drawn.size, drawn.values);
  const Vec2 corner = Vec2(page->at) / static_cast<float>(kPageSize);
  const Vec2 size = Vec2(drawn.size) / static_cast<float>(kPageSize);
  picture.texture = page->texture;
  // Places on the page count from the top, but v from the bottom: a glyph 512 high in the first
  // row lies between 0.75 and 1.
  picture.uv = {{corner.x, 1 - corner.y - size.y}, {corner.x + size.x, 1 - corner.y}};
  picture.box = drawn.box;
  page->at.x += drawn.size.x + 1;
  page->rowHeight = std::max(page->rowHeight, drawn.size.y);
}

void GlyphAtlas::Update() {
  if (!Renderer::Get()) return;
  if (!isPreloaded_) Preload();
  if (!wanted_.empty()) StartJobs();
  if (jobs_.empty()) return;
  const size_t before = jobs_.size();
  // Jobs may complete in any order; the others stay for a later call.
  std::erase_if(jobs_, [this](Job<std::vector<Drawn>>& job) {
    if (!job.IsComplete()) return false;
    for (const Drawn& drawn : job.Result()) Store(drawn);
    return true;
  });
  if (jobs_.size() != before) RedrawWaiting();
}

void GlyphAtlas::Finish() {
  StartJobs();
  for (Job<std::vector<Drawn>>& job : std::exchange(jobs_, {}))
    for (const Drawn& drawn : job.Result()) Store(drawn);
  RedrawWaiting();
}

void GlyphAtlas::RedrawWaiting() {
  // The list is emptied first, so a graphic that still lacks glyphs when redrawn can call Await
  // again. Graphics destroyed in the meantime are skipped.
  for (const Ref<UiGraphic>& user : std::exchange(waiting_, {}))
    if (user) user->MarkChanged();
}

}  // namespace engine
