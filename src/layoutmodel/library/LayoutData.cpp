#include "layoutmodel/library/LayoutData.h"

#include "engine/data/Fields.h"
#include "engine/render/Texture.h"

namespace brindlow {

FIELDS(LibrarySprite, FIELD(libName), FIELD(libSprite))
COMPONENT(LayoutData, FIELD(librarySprites), FIELD(fallbackSprite), FIELD(fallbackColour))

std::shared_ptr<engine::Texture> LayoutData::GetSpriteForLibaray(std::string_view libraryName,
                                                                 engine::Color& colour) const {
  for (const LibrarySprite& entry : librarySprites) {
    if (entry.libName != libraryName) continue;
    colour = {};
    return entry.libSprite;
  }
  colour = fallbackColour;
  return fallbackSprite;
}

}  // namespace brindlow
