/*
 * Describes one world scene package by its path, size and place, and reads the picture and
 * metadata files that share its name. The constructor only works out the paths and asks for the
 * file's size. The companions are read by separate calls, the metadata at once and the thumbnail
 * on a worker, so a scene can be listed before its picture is there.
 */
#include "scenes/worldscenes/WorldSceneDefinition.h"

#include "engine/core/Log.h"
#include "engine/data/Xml.h"
#include "engine/render/ShrinkImage.h"
#include "engine/render/Texture.h"
#include "engine/ui/Sprite.h"

namespace brindlow {
namespace {

namespace fs = std::filesystem;

// Appends: scene names may contain dots.
fs::path WithEnding(fs::path path, std::string_view ending) {
  // With ".png", "Loft.v2" becomes "Loft.v2.png"; replace_extension would give "Loft.png".
  return path += ending;
}

// Companions are read while the viewer opens, which a huge one would hold up.
bool IsCompanion(const fs::path& path, uintmax_t mostBytes) {
  std::error_code error;
  // A missing companion is normal and isn't logged.
  if (!fs::is_regular_file(path, error)) return false;
  // On failure file_size returns the largest uintmax_t, so an unreadable size is refused as well.
  const bool isSmall = fs::file_size(path, error) <= mostBytes && !error;
  if (!isSmall) engine::Log::Warning("{} is too large to be read", path.string());
  return isSmall;
}

// Any thread.
engine::Image ReadThumbnail(const fs::path& scenePath) {
  // 32 << 20 is 33,554,432 bytes, or 32 MiB.
  constexpr uintmax_t kMostBytes = 32 << 20;
  constexpr int kLongestSide = 512;  // of a tile
  // The first usable ending wins. A PNG above the limit is passed over, and a JPEG beside it is
  // still tried.
  for (const std::string_view ending : {".png", ".jpg", ".jpeg"}) {
    const fs::path file = WithEnding(scenePath, ending);
    if (IsCompanion(file, kMostBytes)) return engine::ShrinkImage(engine::Image::Load(file), kLongestSide);
  }
  return {};
}

}  // namespace

WorldSceneDefinition::WorldSceneDefinition(fs::path containingFolder, const fs::path& fileName,
                                           WorldSceneFileLocation location)
    : SceneDefinition{fileName.stem().string()},
      ContainingFolderPath(std::move(containingFolder)),
      ScenePathNoExtension(ContainingFolderPath / Name),
      LocationType(location) {
  // The error code keeps file_size from throwing; a file whose size can't be read keeps FileSize
  // at 0.
  std::error_code error;
  const auto size = fs::file_size(SceneFilePath(), error);
  if (!error) FileSize = static_cast<int64_t>(size);
}

fs::path WorldSceneDefinition::SceneFilePath() const {
  return WithEnding(ScenePathNoExtension, WORLD_SCENE_FILE_EXTENSION);
}

const std::string& WorldSceneDefinition::GetDisplayName() const {
  // An empty DisplayName counts as none, so the tile falls back to the file's name.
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

engine::Task<> WorldSceneDefinition::FindLinkedThumbnail() {
  // The job gets its own copy of the path and so doesn't touch this definition from the worker.
  const auto read = [path = ScenePathNoExtension] { return ReadThumbnail(path); };
  engine::Image picture = co_await engine::StartJob(read);
  // Drops an earlier sprite even when no picture is found now, so HasImage tells the result of the
  // latest search.
  ImageSprite = nullptr;
  if (picture.IsEmpty()) co_return;
  ImageSprite = engine::Sprite::Of(std::make_shared<engine::Texture>(
      Name, std::move(picture), engine::TextureOptions{.wrap = engine::TextureWrap::Clamp}));
}

void WorldSceneDefinition::GetLinkedMetaData() {
  // 64 << 10 is 65,536 bytes, or 64 KiB.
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
