#pragma once

#include <memory>
#include <string>

#include "engine/data/Record.h"

namespace engine {
class Material;
class Sprite;
}  // namespace engine

namespace brindlow {

// A sky that the user can put around the grid room.
struct SceneSkyboxDefinition {
  RECORD(SceneSkyboxDefinition);
  std::string Name;
  std::shared_ptr<engine::Material> SkyboxMaterial;
  std::shared_ptr<engine::Sprite> Thumbnail;
};

}  // namespace brindlow
