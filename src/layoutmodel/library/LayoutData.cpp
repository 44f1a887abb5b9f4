/*
 * Loads a picture for each listed library and looks them up by library name. OnWake creates blank
 * textures at once and starts a routine for each, which decodes on a worker and then fills the
 * texture that callers may already hold.
 */
#include "layoutmodel/library/LayoutData.h"

#include "engine/core/Log.h"
#include "engine/core/Tasks.h"
#include "engine/data/Fields.h"
#include "engine/render/Texture.h"
#include "engine/scene/Assets.h"

namespace brindlow {

FIELDS(LibrarySprite, FIELD(libName), FIELD(libSprite))
COMPONENT(LayoutData, FIELD(librarySprites), FIELD(fallbackSprite), FIELD(fallbackColour))

namespace {

// Both parameters are taken by value, since the routine outlives the call that starts it.
engine::Routine Fill(std::shared_ptr<engine::Texture> picture, std::filesystem::path file) {
  const auto decode = [file] {
    std::string fault;
    engine::Image image = engine::Image::Load(file, &fault);
    if (image.IsEmpty()) engine::Log::Error("The library picture {} can't be shown: {}", file.string(), fault);
    return image;
  };
  engine::Image image = co_await engine::StartJob(decode);
  if (!image.IsEmpty()) picture->SetImage(std::move(image));
}

}  // namespace

void LayoutData::OnWake() {
  Instance = this;
  for (const LibrarySprite& entry : librarySprites) {
    // Added even if decoding fails later, so that indices match librarySprites; a failed picture
    // stays blank.
    pictures_.push_back(std::make_shared<engine::Texture>(entry.libName, engine::Image(1, 1)));
    StartRoutine(Fill(pictures_.back(), engine::Assets::Folder() / entry.libSprite));
  }
}

std::shared_ptr<engine::Texture> LayoutData::GetSpriteForLibaray(std::string_view libraryName,
                                                                 engine::Color& colour) const {
  for (size_t i = 0; i < pictures_.size(); ++i) {
    // The first entry wins if a name occurs twice.
    if (librarySprites[i].libName != libraryName) continue;
    colour = {};
    return pictures_[i];
  }
  colour = fallbackColour;
  return fallbackSprite;
}

}  // namespace brindlow
