#pragma once

#include <string>

#include "engine/render/Image.h"

namespace engine {

// Compares with tests/engine/render/pictures/<name>.png, allowing for small differences between graphics
// drivers. On failure the picture and the difference are saved in the build folder's "pictures".
// With UPDATE_PICTURES=1 in the environment the picture becomes the expected one: look at it first.
void ExpectPicture(const Image& picture, const std::string& name);

}  // namespace engine
