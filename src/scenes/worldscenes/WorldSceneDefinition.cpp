#include "scenes/worldscenes/WorldSceneDefinition.h"

#include "engine/core/Log.h"
#include "engine/data/Xml.h"
#include "engine/ui/Sprite.h"
#include "shell/ZipUtilities.h"

namespace brindlow {
namespace {

namespace fs = std::filesystem;

// Appends: scene names may contain dots.
fs::path WithEnding(fs::path path, std::string_view ending) {
  return path += ending;
}

// Companions are read while the viewer opens, which a huge one would hold up.
bool IsCompanion(const fs::path& path, uintmax_t mostBytes) {
  std::error_code error;
  if (!fs::is_regular_file(path, error)) return false;
  const bool isSmall = fs::file_size(path, error) <= mostBytes && !error;
  if (!isSmall) engine::Log::Warning("{} is too large to be read", path.string());
  return isSmall;
}

}  // namespace

WorldSceneDefinition::WorldSceneDefinition(fs::path containingFolder, const fs::path& fileName,
                                           WorldSceneFileLocation location)
    : SceneDefinition{fileName.stem().string()},
      ContainingFolderPath(std::move(containingFolder)),
      ScenePathNoExtension(ContainingFolderPath / Name),
      LocationType(location) {
  std::error_code error;
  const auto size = fs::file_size(SceneFilePath(), error);
  if (!error) FileSize = static_cast<int64_t>(size);
}

fs::path WorldSceneDefinition::SceneFilePath() const {
  return WithEnding(ScenePathNoExtension, WORLD_SCENE_FILE_EXTENSION);
}

const std::string& WorldSceneDefinition::GetDisplayName() const {
  return MetaData && !MetaData->DisplayName.empty() ? MetaData->DisplayName : Name;
}

std::string_view WorldSceneDefinition::GetLocationTypeString() const {
  switch (LocationType) {
    case WorldSceneFileLocation::BuildAdjacent:
      return "App Data Folder";
    case WorldSceneFileLocation::EnvVar:
      return "Environment Variable Folder";
    case WorldSceneFileLocation::PlatformSpecific:
      return "Platform Specific Folder";
    case WorldSceneFileLocation::XRCommon:
      return "XR Common Folder";
  }
  return "Unknown Location";
}

void WorldSceneDefinition::FindLinkedThumbnail() {
  constexpr uintmax_t kMostBytes = 32 << 20;
  ImageSprite = nullptr;
  for (const std::string_view ending : {".png", ".jpg", ".jpeg"}) {
    const fs::path file = WithEnding(ScenePathNoExtension, ending);
    if (!IsCompanion(file, kMostBytes)) continue;
    if (auto picture = VantorHelpers::GetSpriteFromImageFile(file))
      ImageSprite = engine::Sprite::Of(std::move(picture));
    return;
  }
}

void WorldSceneDefinition::GetLinkedMetaData() {
  constexpr uintmax_t kMostBytes = 64 << 10;
  const fs::path file = WithEnding(ScenePathNoExtension, WORLD_SCENE_METADATA_FILE_EXTENSION);
  if (!IsCompanion(file, kMostBytes)) return;
  try {
    MetaData = engine::ReadXmlFile<WorldSceneMetaData>(file);
    MetaData->Initialise();
  } catch (const engine::DataError& error) {
    engine::Log::Warning("The metadata of World Scene {} can't be read: {}", Name, error.what());
  }
}

}  // namespace brindlow
