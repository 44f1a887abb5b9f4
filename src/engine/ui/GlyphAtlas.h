#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/core/Ref.h"
#include "engine/core/Tasks.h"
#include "engine/ui/Rect.h"

namespace engine {

class Texture;
class UiGraphic;

// Where a glyph's picture lies. Its place is known once it is ready; until then nothing shows.
struct GlyphPicture {
  std::shared_ptr<Texture> texture;
  Rect uv;
  Rect box;  // around the glyph, from its origin on the baseline, in parts of the font size
  bool isReady = false;
};

// Pictures of glyphs as distance fields. They are made on workers when first asked for, and once a
// renderer exists. Main thread.
class GlyphAtlas {
 public:
  static GlyphAtlas& Get();

  // The picture stays where it is for good, and fills when it is ready.
  const GlyphPicture& Find(uint16_t font, uint32_t glyph);
  // Draws the graphic again when glyphs have arrived.
  void Await(UiGraphic& user);
  // Takes in what the workers have made: each frame.
  void Update();
  // Makes everything that is missing now, so that a picture shows all texts.
  void Finish();

  struct Drawn {  // a worker's result
    uint64_t key = 0;
    Int2 size{0};
    Rect box;
    std::vector<uint8_t> values;
  };

 private:
  GlyphAtlas();
  void Preload();
  void StartJobs();
  void Store(const Drawn& drawn);
  void RedrawWaiting();

  struct Page {
    std::shared_ptr<Texture> texture;
    Int2 at{0};  // where the next glyph of the row goes
    int rowHeight = 0;
  };
  std::vector<Page> pages_;
  std::unordered_map<uint64_t, GlyphPicture> glyphs_;
  std::vector<uint64_t> wanted_;
  std::vector<Job<std::vector<Drawn>>> jobs_;
  std::vector<Ref<UiGraphic>> waiting_;
  bool isPreloaded_ = false;
};

}  // namespace engine
