#pragma once

#include "ModelWriter.h"

namespace samples {

// Throws when there is no such material.
MaterialDescription FindMaterial(const std::string& name);

}  // namespace samples
