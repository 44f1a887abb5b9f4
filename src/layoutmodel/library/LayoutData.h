#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"
#include "engine/math/Types.h"

namespace engine {
class Texture;
}

namespace brindlow {

struct LibrarySprite {
  RECORD(LibrarySprite);
  std::string libName;
  std::string libSprite;  // a picture's file below assets/
};

// The pictures that the browser shows on the tiles of component libraries.
class LayoutData : public engine::Component {
  RECORD(LayoutData);
  static inline engine::Ref<LayoutData> Instance;

  std::vector<LibrarySprite> librarySprites;
  std::shared_ptr<engine::Texture> fallbackSprite;
  engine::Color fallbackColour;

  // The library's own picture and white, or the fallback picture and its tint.
  std::shared_ptr<engine::Texture> GetSpriteForLibaray(std::string_view libraryName, engine::Color& colour) const;

 protected:
  void OnWake() override;

 private:
  // In the order of librarySprites. A worker decodes them, so that opening the layout doesn't stall; until then they
  // are blank.
  std::vector<std::shared_ptr<engine::Texture>> pictures_;
};

}  // namespace brindlow
