#pragma once

#include <memory>
#include <string>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class Sprite;
class UiImage;
class UiText;
}  // namespace engine

namespace brindlow {

// A picture of a guide with its title. Its media item shows and places it.
class GuidesImagePanel : public engine::Component {
  RECORD(GuidesImagePanel);

 public:
  void Initialise(const std::shared_ptr<engine::Sprite>& sprite, const std::string& title);
  void Maximise() {}  // a panel in the room has one size

 private:
  engine::Ref<engine::UiImage> image_, secondaryImage_;  // the second only on the small panel
  engine::Ref<engine::UiText> titleText_;
};

}  // namespace brindlow
