#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/Tasks.h"
#include "scenes/worldscenes/WorldSceneMetaData.h"

namespace engine {
class Sprite;
}

namespace brindlow {

enum class WorldSceneFileLocation { BuildAdjacent, EnvVar, PlatformSpecific, XRCommon };

struct SceneDefinition {
  std::string Name;  // the file's name without its extension; identifies the scene
};

// A world scene's package on this computer, with the thumbnail and metadata that lie beside it.
struct WorldSceneDefinition : SceneDefinition {
  static constexpr std::string_view WORLD_SCENE_FILE_EXTENSION = ".qxScene";
  static constexpr std::string_view WORLD_SCENE_METADATA_FILE_EXTENSION = ".qxSceneData";

  WorldSceneDefinition(std::filesystem::path containingFolder, const std::filesystem::path& fileName,
                       WorldSceneFileLocation location);

  std::filesystem::path SceneFilePath() const;
  bool HasImage() const { return ImageSprite != nullptr; }
  const std::string& GetDisplayName() const;
  std::string_view GetLocationTypeString() const;

  // A companion file that can't be read is logged and counts as missing. The thumbnail may be a photograph of many
  // megapixels: a worker decodes it and shrinks it to a tile's size.
  engine::Task<> FindLinkedThumbnail();
  void GetLinkedMetaData();

  std::filesystem::path ContainingFolderPath;
  std::filesystem::path ScenePathNoExtension;
  int64_t FileSize = 0;
  WorldSceneFileLocation LocationType;
  std::optional<WorldSceneMetaData> MetaData;
  std::shared_ptr<engine::Sprite> ImageSprite;
};

}  // namespace brindlow
