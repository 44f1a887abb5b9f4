#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/core/Object.h"
#include "engine/ui/Fonts.h"
#include "engine/ui/Rect.h"

namespace engine {

class Texture;

// A picture for UiImage: an icon, or a texture or a part of one.
class Sprite : public Object {
 public:
  // By its name in assets/icons/Icons.txt. Takes the colour of what shows it. One for each name.
  static std::shared_ptr<Sprite> Icon(std::string_view name);
  static std::shared_ptr<Sprite> Of(std::shared_ptr<Texture> texture);
  // `part` is a fraction of the texture, from its lower left. The borders, in pixels, keep their size
  // when the sprite is stretched: left, bottom, right, top.
  static std::shared_ptr<Sprite> Of(std::shared_ptr<Texture> texture, const Rect& part, Vec4 borders);
  // "icon:eye", or a picture below assets/. What can't be loaded shows as a checkerboard.
  static std::shared_ptr<Sprite> Named(std::string_view name);

  const std::string& Name() const { return name_; }
  const std::shared_ptr<engine::Texture>& Texture() const { return texture_; }  // none for icons
  const Rect& Part() const { return part_; }
  Vec4 Borders() const { return borders_; }
  Vec2 Size() const;  // pixels; of icons, 1 by 1
  bool IsIcon() const { return !texture_; }
  const ShapedGlyph& Glyph() const { return glyph_; }

 private:
  std::string name_;
  std::shared_ptr<engine::Texture> texture_;
  Rect part_{{0, 0}, {1, 1}};
  Vec4 borders_{0};
  ShapedGlyph glyph_;
};

}  // namespace engine
