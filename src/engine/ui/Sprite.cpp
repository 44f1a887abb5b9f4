/*
 * Makes sprites from icons and textures. Named sends names with the "icon:" prefix to Icon, which
 * shares one sprite for each name, and loads others as textures, with a new sprite at each call.
 */
#include "engine/ui/Sprite.h"

#include "engine/render/Texture.h"
#include "engine/scene/Assets.h"

namespace engine {

ASSET(
    Sprite, [](const std::string& name) { return Sprite::Named(name); },
    [](const std::string& name) {
      // Other names are checked as textures, since Named loads them as such.
      if (!name.starts_with("icon:")) return Assets::Fault(typeid(Texture), name);
      return Fonts::Get().HasIcon(name.substr(5)) ? std::string()
                                                  : fmt::format("there is no icon '{}'", name.substr(5));
    });

std::shared_ptr<Sprite> Sprite::Icon(std::string_view name) {
  // Never freed, so icons stay valid until the program ends. std::less<> lets find take the
  // string_view without making a string.
  static auto& icons = *new std::map<std::string, std::shared_ptr<Sprite>, std::less<>>;
  const auto known = icons.find(name);
  if (known != icons.end()) return known->second;
  auto sprite = std::make_shared<Sprite>();
  sprite->name_ = fmt::format("icon:{}", name);
  sprite->glyph_ = Fonts::Get().Icon(name);
  icons.emplace(name, sprite);
  return sprite;
}

std::shared_ptr<Sprite> Sprite::Of(std::shared_ptr<engine::Texture> texture) {
  return Of(std::move(texture), {{0, 0}, {1, 1}}, Vec4(0));
}

std::shared_ptr<Sprite> Sprite::Of(std::shared_ptr<engine::Texture> texture, const Rect& part, Vec4 borders) {
  auto sprite = std::make_shared<Sprite>();
  // texture_ is therefore set on this path, which matters because IsIcon() takes a sprite without
  // a texture for an icon.
  sprite->texture_ = texture ? std::move(texture) : engine::Texture::Missing();
  sprite->name_ = sprite->texture_->Name();
  sprite->part_ = part;
  sprite->borders_ = borders;
  return sprite;
}

std::shared_ptr<Sprite> Sprite::Named(std::string_view name) {
  if (name.empty()) return nullptr;
  if (name.starts_with("icon:")) return Icon(name.substr(5));
  auto sprite = Of(engine::Texture::Load(Assets::Folder() / name, {.wrap = TextureWrap::Clamp}));
  // Replaces the texture's name that Of has put there, so that the sprite keeps the name it was
  // asked for by.
  sprite->name_ = name;
  return sprite;
}

Vec2 Sprite::Size() const {
  // Half the width of a 256 by 128 texture is 128 by 128.
  return texture_ ? Vec2(texture_->Size()) * part_.Size() : Vec2(1);
}

}  // namespace engine
