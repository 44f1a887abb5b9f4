#pragma once

#include "guides/objects/GuideShape.h"

namespace brindlow {

// A transparent volume in a colour of its own.
class AreaShape : public GuideShape {
  RECORD(AreaShape);

 public:
  void InitialiseFromData(const std::string& name, int shapeInstanceIndex) override;
  void InitialiseAsNew(const std::string& name, const Shape& shape) override;

  const engine::Color& AreaShapeColor() const { return areaShapeColor_; }
  void SetColor(const engine::Color& color);

 private:
  engine::Color areaShapeColor_;
};

}  // namespace brindlow
