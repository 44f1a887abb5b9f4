#pragma once

#include <memory>

#include "engine/core/Object.h"
#include "engine/math/Types.h"

namespace engine {
class Sprite;
}

namespace brindlow {

struct MinimapIconLook {
  std::shared_ptr<engine::Sprite> Icon;
  engine::Color Color{1, 1, 1, 1};
  float ScaleFactor = 1;
  bool UseOutline = true;
  engine::Color OutlineColor{0, 0, 0, 1};
  engine::Color SecondaryColor{0, 0, 0, 0};  // all zero: none
  bool UseSecondaryForOutOfFrameIndicator = false;
};

// The initial appearance of one kind of minimap icon, read from assets/minimap/<name>.xml. In scenes: graphic="Pin".
class MinimapIndicatorGraphic : public engine::Object, public MinimapIconLook {
 public:
  explicit MinimapIndicatorGraphic(MinimapIconLook look = {}) : MinimapIconLook(std::move(look)) {}
};

}  // namespace brindlow
