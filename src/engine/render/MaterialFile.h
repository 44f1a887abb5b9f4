#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/render/Material.h"

namespace engine {

using FindTexture = std::function<std::shared_ptr<Texture>(const std::string& file)>;

// The text of a material file. Throws DataError.
std::shared_ptr<Material> ReadMaterial(const std::string& name, std::string_view text, const FindTexture& findTexture);

}  // namespace engine
