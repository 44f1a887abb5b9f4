#pragma once

#include <vector>

#include "engine/render/Material.h"
#include "engine/render/Texture.h"
#include "model/file/ObjectDetails.h"

namespace brindlow {

// A picture of a material, decoded, with the property it is for.
struct MaterialMap {
  const char* property;
  bool isColor;
  std::string filename;
  engine::Image image;
};

// Decodes the material's pictures; those that can't be read are left out. The red of a "TextureAlpha"
// becomes the opacity of the "Texture". Any thread.
std::vector<MaterialMap> DecodeMaps(const MaterialDefinition& definition);

// Gives the material the pictures that its shader has a use for. Main thread.
void ApplyMaps(std::vector<MaterialMap> maps, engine::Material& material);

}  // namespace brindlow
