#pragma once

#include <memory>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class Sprite;
class UiImage;
}  // namespace engine

namespace brindlow {

// Shows the icon of the gesture that the thumbstick is running.
class GestureModeViewModel : public engine::Component {
  RECORD(GestureModeViewModel);

 protected:
  void OnUpdate() override;

 private:
  std::shared_ptr<engine::Sprite> SpriteOfGesture() const;

  engine::Ref<engine::SceneObject> badge_;  // hidden without such a gesture
  engine::Ref<engine::UiImage> icon_;
  std::shared_ptr<engine::Sprite> followSprite_, revolveSprite_, rotateSprite_, zoomSprite_;
};

}  // namespace brindlow
