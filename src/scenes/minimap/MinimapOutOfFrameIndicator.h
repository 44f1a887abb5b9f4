#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class RectTransform;
class UiImage;
}  // namespace engine

namespace brindlow {

class MinimapElementIndicator;

// An arrow at the minimap's edge that points towards an icon beyond it.
class MinimapOutOfFrameIndicator : public engine::Component {
  RECORD(MinimapOutOfFrameIndicator);

 public:
  // Takes its colour from the icon, once.
  void SetTargetElementIndicator(MinimapElementIndicator& target, engine::RectTransform& mapRect);
  void SetColor(engine::Color color);
  void EvaluateActiveState();
  void UpdatePosition();

 private:
  engine::Ref<engine::UiImage> image_;  // points up when unturned
  float mapEdgePadding_ = 10;
  float elementAlpha_ = 0.75f;
  engine::Ref<MinimapElementIndicator> target_;
  engine::Ref<engine::RectTransform> mapRect_;
};

}  // namespace brindlow
