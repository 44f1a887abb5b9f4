#pragma once

#include <string>

#include "engine/data/Record.h"
#include "engine/math/Types.h"

namespace brindlow {

// A pair of colours for the world around the model.
struct SceneColoursDefinition {
  RECORD(SceneColoursDefinition);
  std::string Base, Grid;  // texts of ColorExtensions
  bool IsCustom = false;
  engine::Color BaseColor{0, 0, 0, 1};
  engine::Color GridColor;

  void PrepareForXMLSerialization();      // the colours into the texts
  void InitialiseAfterDeserialization();  // and back
};

}  // namespace brindlow
