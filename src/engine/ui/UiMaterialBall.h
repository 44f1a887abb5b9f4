#pragma once

#include <memory>

#include "engine/ui/UiGraphic.h"

namespace engine {

class Material;
class Texture;

// A ball of a material, for swatches and previews: colour, metallic, smoothness and emission, each with its map. It is
// shaded once, under a light of its own, into a picture: so it is clipped and faded with its panel, and looks the same
// in any surroundings.
class UiMaterialBall : public UiGraphic {
  RECORD(UiMaterialBall);

 public:
  const std::shared_ptr<engine::Material>& Material() const { return material_; }
  void SetMaterial(std::shared_ptr<engine::Material> material);  // again after changing it; none draws nothing

  void Draw(UiPainter& painter, const Rect& rect) override;

 private:
  int resolution_ = 80;  // pixels across
  std::shared_ptr<engine::Material> material_;
  std::shared_ptr<Texture> picture_;  // none until it is drawn
};

}  // namespace engine
