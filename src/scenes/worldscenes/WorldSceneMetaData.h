#pragma once

#include <string>

#include "engine/data/Record.h"
#include "engine/math/Types.h"

namespace brindlow {

// What a world scene's ".qxSceneData" file tells about it. Every element is optional.
struct WorldSceneMetaData {
  RECORD(WorldSceneMetaData);
  std::string DisplayName;
  std::string Size;        // free text, such as an area
  std::string Dimensions;  // "x,y,z"
  engine::Vec3 DimensionsVector{0};

  void Initialise();  // parses Dimensions; zero unless it holds exactly three numbers
};

}  // namespace brindlow
