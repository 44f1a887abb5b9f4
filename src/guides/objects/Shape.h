#pragma once

#include <memory>
#include <string>

#include "guides/objects/ShapeType.h"

namespace engine {
class Sprite;
class Template;
}  // namespace engine

namespace brindlow {

// An entry of the shape library.
struct Shape {
  RECORD(Shape);
  std::string Name;  // unique; guides store it
  ShapeType Type = ShapeType::Arrow;
  std::shared_ptr<engine::Template> Template;  // carries a GuideShape of that type
  std::shared_ptr<engine::Sprite> Sprite;
};

}  // namespace brindlow
