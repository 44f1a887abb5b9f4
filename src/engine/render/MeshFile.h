#pragma once

#include <string>

#include "engine/render/Mesh.h"

namespace engine {

// The text of an OBJ file; each of its groups becomes a part. Any thread. Throws DataError.
MeshData ReadObj(const std::string& text);

}  // namespace engine
