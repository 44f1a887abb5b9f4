#pragma once

#include <memory>

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/ui/PointerEvent.h"
#include "engine/ui/Theme.h"

namespace engine {
class Sprite;
class UiImage;
}  // namespace engine

namespace brindlow {

// An icon that reveals its explanation, and may change its picture, while a ray rests on it.
class ModelButtonIconTooltip : public engine::Component,
                               public engine::IPointerEnterHandler,
                               public engine::IPointerExitHandler {
  RECORD(ModelButtonIconTooltip);

 public:
  void SetSprites(std::shared_ptr<engine::Sprite> defaultSprite, std::shared_ptr<engine::Sprite> hoveredSprite,
                  engine::Tone defaultTone);

  void OnPointerEnter(const engine::PointerEvent&) override { SetHovered(true); }
  void OnPointerExit(const engine::PointerEvent&) override { SetHovered(false); }

 protected:
  void OnWake() override { UpdateAppearance(); }
  void OnDisable() override { SetHovered(false); }

 private:
  void SetHovered(bool isHovered);
  void UpdateAppearance();

  engine::Ref<engine::SceneObject> explanation_;
  engine::Ref<engine::UiImage> iconImage_;  // only for icons that change
  std::shared_ptr<engine::Sprite> defaultSprite_, alternateSprite_;
  engine::Tone defaultTone_ = engine::Tone::Text;
  bool isHovered_ = false;
};

}  // namespace brindlow
